#include "characters/player/player_character.h"

#include "characters/player/player_input_controller.h"
#include "characters/status/character_ability.h"
#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/texts.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/sprite.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "hud/controls/keep_old_shotcut.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "npcs/character/npc_character.h"
#include "skills/skill_manager.h"
#include "world/farming/peting_object.h"
#include "world/fishing/fishing_area_active.h"
#include "world/interaction/interactive_trigger.h"
#include "world/vehicles/bike.h"

DESCRIBE(PlayerCharacter, CharacterSystem) {
  FIELDS(Input, MaxMoney, HappynessMin, HappynessMax, HappynessPlusMax, RainInfected, DelayMaxSickSound, TiredSound,
         SoundOfSicks, SleepFX, Foam, MoveSpeedMultMax, AttackSpeedMultMax, ReloadSign, AuraDamageObject, MagicSFX,
         MeleeAttackSoundFx, MeleeHitSoundFx, MagicEffect, BoxingHands, SnapScale, KnifeHavest, SeedSpawn, DirtHole,
         HavestDelay, NormalPickSFX, PlantSound, SellingProps, WeaponSprite, FXMaxLevel, SitLegs, Foots)
  METHODS(AttackNow, OnEquiped, DoSkill, startDriving, OnEatItem, ApplyLikeItem, ApplyEXP, ApplyEXPPercent, ApplyJobEXP,
          ApplyJobEXPPercent, OnNextDay, ApplyInfected, KilledMe, NoPermaDeath, Havest, PlaySoundHavesting, PickingUp,
          DoPicking, StopInteractiveObject, Selling, StopSelling, OnRemoveItem, SitRest, GetSleep, WakeUp, Reload)
  METHODS(HavestGore, ReceiveItemPack, FightFish, FillWater, filldata, AddFood, SpawnThing, Building, GetInteractive,
          doInteractive, CallAllNPC, ReleaseAllNPC)
  METHOD(Rest)
  METHOD(Rest, int)
}

void PlayerCharacter::created() {
  Inventory = Get<CharacterInventory>();
  Status.Inventory = Inventory;
  IsDisabled = false;
  Crafter = Get<CharacterCrafter>();
  Ability = Get<CharacterAbility>();
  if (Quorvel.HUD) Quorvel.HUD->object().SendUpward("OnStart");
  IsAlive = IsPlayer = IsPlayerTeam = true;
  CharacterSystem::created();
}

void PlayerCharacter::enabled() {
  updateDelay = 0;
  cooldownSell = 3;
  ApplyRenderer();
}

void PlayerCharacter::started() {
  IsMoving = false;
  latestPosition = object().Position();
  if (!Input) Input = Get<PlayerInputController>();
  CharacterSystem::started();
  BonusSellingShop = 0;
}

// The sprites that camouflage makes faint: all but marks on the ground and meat in the hand.
static std::vector<Ref<Sprite>> partsOf(const Object& player) {
  std::vector<Ref<Sprite>> parts = player.GetAllBelow<Sprite>();
  std::erase_if(parts, [](const Ref<Sprite>& sprite) {
    return sprite->object().HasTag("Indicator") || sprite->object().HasTag("Meat");
  });
  return parts;
}

void PlayerCharacter::ApplyRenderer() {
  camouflage(false);
  MyElementsRenderer = partsOf(object());
}

void PlayerCharacter::SetupFirstValue() {
  Log::Info("A new character plays for the first time");
  if (Quorvel.playerManager) Quorvel.playerManager->Evented.clear();
  if (const Ref<KeepOldShotcut> memory = KeepOldShotcut::OfHUD()) memory->ClearUsedTo();
  Status.Energy = 100;
  Status.Food = 50;
  HealthPoint = HealthPointMax;  // which the points spent have raised
}

bool PlayerCharacter::HasItem(const std::string& itemKey) const { return Inventory && Inventory->IsHasItem(itemKey); }

bool PlayerCharacter::IsMoved() {
  if (Distance(latestPosition, object().Position()) < 1e-5f) return false;
  latestPosition = object().Position();
  return true;
}

// --- zones

void PlayerCharacter::enterZone(const Touch& touch) {
  if (touch.OtherObject->HasTag("Blocker")) CanSpawn = false;
  if (!touch.OtherObject->HasTag("SkillBlocker")) return;
  CanSkill = false;
  if (const Ref<SkillManager> skills = SkillManager::OfGame()) skills->CancelSkills();
}

void PlayerCharacter::touchEnded(const Touch& touch) {
  if (!touch.OtherObject) return;
  if (touch.OtherObject->HasTag("Blocker")) CanSpawn = true;
  if (touch.OtherObject->HasTag("SkillBlocker")) CanSkill = true;
}

// --- every frame. Many of these read what another wrote in the frame before; the order is part of the rules.

void PlayerCharacter::frame() {
  float time = Clock::FrameTime();
  markNextSpot();
  Ref<ItemData> held = heldItem();
  if (animator) animator->SetFloat("ToolWeight", held ? held->Mod.Weight : 0);
  BonusSellingShop = std::max(BonusSellingShop, 0.0f);
  showEquipment();
  sitOnRide();
  calmDown();
  watchHarvest();
  waitForCustomers();
  IsRested = Status.RestLevel > 0;
  if (timeShootReload > 0) timeShootReload -= time;
  countReload();
  readPose();
  feelSpot();
  if (updateDelay <= 3) updateDelay += time;
  Show(FXMaxLevel, Status.Level >= Quorvel.MaxLevel);
  if (Inventory) takeFromInventory();
  if (!IsAlive) Rest(2);
  if (tired) {
    tmpTired += time;
    if (tmpTired > 3) {
      tired = false;
      tmpTired = 0;
    }
  }
  Status.StatusUpdate(this);
  if (AttackDelayRate > 0) DPS = Damage / AttackDelayRate;
  if (DPS <= 10) DPS = Damage;
  workOutRealSpeed();
  showLegs();
  CharacterSystem::frame();
}

void PlayerCharacter::turnToWay() {
  if (flipAfterAttackDelay > 0) flipAfterAttackDelay -= Clock::FrameTime();
  pullToGrid();
  if (moveDir.x != 0 && flipAfterAttackDelay <= 0) FaceDir = moveDir.x > 0 ? 1 : -1;
}

// With a hoe or a seed in hand the player is drawn to the squares of the field, but not while walking: in water the
// pull would be stronger than the steps.
void PlayerCharacter::pullToGrid() {
  if (moveDir.x != 0) return;
  if (!Quorvel.SceneConfig || !Quorvel.SceneConfig->CanPlant || !Quorvel.SnapPlant || !Inventory || MoveByRig) return;
  Ref<ItemEquip> held = Inventory->GetCurrentlyEquip();
  Ref<ItemData> item = held ? held->Item() : nullptr;
  if (!item || item->SnapScale <= 0) return;
  Vec3 place = object().Position();
  place.x = Lerp(place.x, SnapMove(place.x, item->SnapScale), 0.1f);
  object().SetPosition(place);
}

void PlayerCharacter::lateFrame() {
  Quorvel.StopPickings = false;
  if (Quorvel.IsPlayerAction) {
    attackDelayTmp -= GameFrameTime();
    if (attackDelayTmp <= 0) Quorvel.IsPlayerAction = false;
  }
  CharacterSystem::lateFrame();
}

Ref<ItemData> PlayerCharacter::heldItem() const {
  Ref<ItemEquip> hand = Inventory ? Inventory->GetCurrentlyEquip() : nullptr;
  return hand ? hand->Item() : nullptr;
}

// With something to plant in hand, a mark lies on the ground where it would go.
void PlayerCharacter::markNextSpot() {
  Ref<ItemData> held = heldItem();
  if (!held || held->SnapScale <= 0 || !Quorvel.SceneConfig || !Quorvel.SceneConfig->CanPlant) {
    if (SnappedDigSpawned) SnappedDigSpawned->Destroy();
    SnappedDigSpawned = {};
    return;
  }
  Vec3 place = object().Position() - Vec3(0.95f * object().Scale().x, 0);
  if (!SnappedDigSpawned) SnappedDigSpawned = SpawnEffect(SnapIndDigicator, place);
  if (!SnappedDigSpawned) return;
  Vec2 ground = Facade::GetGroundTouch(place.xy() + Vec2(0, 10));
  SnappedDigSpawned->SetPosition(ground);
  SnappedDigSpawned->SetUp(Facade::GetGroundTouchNormal(ground + Vec2(0, 10)));
}

void PlayerCharacter::showEquipment() {
  IsWWEnabled = false;
  if (Inventory) {
    if (Ref<Particles> wind = Inventory->Skill_MoveSpeed) {
      bool fast = RealMoveSpeed * 10 > 50 && !object().Parent() && IsGround;
      wind->object().Show(fast);
      if (fast && !wind->IsPlaying()) wind->Play();
    }
    for (const Ref<ItemEquip>& slot : Inventory->ItemEquipment)
      if (slot && slot->Item() && slot->Item()->Mod.Camo > 0) IsWWEnabled = true;
  }
  const bool dressedAnew = camouflaged_ && !IsWildWalked && partsOf(object()) != MyElementsRenderer;
  if (dressedAnew) ApplyRenderer();
  camouflage(IsWWEnabled);
}

void PlayerCharacter::camouflage(bool on) {
  if (camouflaged_ == on) return;
  camouflaged_ = on;
  for (const Ref<Sprite>& sprite : MyElementsRenderer)
    if (sprite) sprite->Tint.a *= on ? kCamouflaged : 1 / kCamouflaged;
}

void PlayerCharacter::sitOnRide() {
  Ref<Object> ride = object().Parent();
  if (!ride)
    myRide = {};
  else if (!myRide)
    myRide = ride->Get<Bike>();
  if (ride) Show(WeaponSprite, heldItem() && heldItem()->Mod.CanUseOnRide);
}

// Great joy passes; the rest of the mood stays.
void PlayerCharacter::calmDown() {
  if (Quorvel.TimeScale > 0 && Happyness > 1) Happyness -= 0.005f * Clock::FrameTime();
  Happyness = std::clamp(Happyness, HappynessMin, HappynessMax);
  SecondPassed += static_cast<double>(Clock::FrameTime());
}

void PlayerCharacter::watchHarvest() {
  if (!ObjectHavesting) return;
  timeObjectHavestTmp += Clock::FrameTime();
  if (timeObjectHavestTmp > 3.5f) {
    ObjectHavesting = {};
    timeObjectHavestTmp = 0;
  } else if (Distance(ObjectHavesting->Position(), object().Position()) > 3) {
    GoIdle();
    ObjectHavesting = {};
  }
}

void PlayerCharacter::countReload() {
  if (IsReloading && ReloadSign && !ReloadSign->IsShown() && animator) {
    animator->ResetTrigger("Action");
    animator->SetBool("Reloading", true);
  }
  Show(ReloadSign, IsReloading);
  if (!IsReloading) return;
  if (timeReloadTmp > 0)
    timeReloadTmp -= Clock::FrameTime();
  else
    Reloaded();
}

// While it jumps or swings nothing is picked up by a tap, and after a harvest it takes a moment for the next one.
void PlayerCharacter::readPose() {
  if (!animator) return;
  if (Texts::Contains(animator->ClipName(), "jump") || animator->StateTag() == "action") Quorvel.NotPick = true;
  if (animator->StateTag() == "pick") {
    ReadyState = false;
    timeCooldownBackReady = 0;
  } else {
    timeCooldownBackReady += Clock::FrameTime();
    if (timeCooldownBackReady >= HavestDelay) ReadyState = true;
  }
}

// Nothing can be placed against a wall or into a forbidden zone.
void PlayerCharacter::feelSpot() {
  CanSpawn = true;
  Vec2 above = object().Position().xy() + Vec2(-object().Scale().x, 2);
  if (Quorvel.ShowDebugObj) DebugGUI::DrawPoint(above, Colors::Yellow, 0.1f);
  for (const RayHit& hit : Physics::RayAll(above, {0, -1}, 1))
    if (hit.HitObject->Layer() == kGroundLayer || hit.HitObject->HasTag("Blocker")) CanSpawn = false;
}

void PlayerCharacter::showLegs() {
  IsDriving = bool(object().Parent());
  if (animator) {
    animator->SetBool("IsDriving", IsDriving);
    animator->SetBool("Dead", !IsAlive);
    animator->SetBool("Hooked", FishedArea && FishedArea->isFightingFish);
    animator->SetBool("IsFishing", IsFishing);
    animator->SetFloat("Rise", riggidBody ? riggidBody->Velocity().y : 0);
  }
  bool sits = Status.RestLevel > 0;
  Show(SitLegs, (IsDriving && IsShowLeg) || sits);
  ShowAll(Foots, !IsDriving && !(SitLegs && sits));
}
