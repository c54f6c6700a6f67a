#include "npcs/character/npc_character.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/behaviours/looks.h"
#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/trade/shops.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_marker.h"
#include "quests/story/last_boss_manager.h"
#include "skills/skill_manager.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(NPCCharacter, CharacterSystem) {
  FIELDS(QuestList, AI, IconRandomer, IsPet, IsBoss, IsProp, CanBuyBike, MaxRelationShip, PositivePoint, NegativePoint,
         CanSaveData, SavedData)
  FIELDS(CanFarm, FoodTag, EatingNum, FoodUsed, IsCanHungry, IsCanSick, HungryCountMax, HungryEatMax, IsSicked,
         HealItem, CanSpawn, AutomaticSpawn, DeadAfterSpawn, SpawnCountMax, Result, ResultNum, OffsetSpawning,
         SpawnSound, NormalPickSFX, HavestAndCooldown, CoolDownAfterHavest, NewAge, NewAgeTimeMax)
  FIELDS(CanTakeAura, TrapFight, AttackForce, HitForceMult, HitPauseRate, DamageType, ObjectProjectile, MuzzleEffect,
         ShellFX, ShootCount, NumProjectile, ThrowForce, AttackOffset, ShellOffset, CanPlayAttackSound, HasWeaponSound,
         DelayAttackSound, EQPower, EQDistance, EQSounds, EXPGive, JobEXPGive, EXPGivePercent, JobEXPGivePercent,
         DropAddition, BuffEffect)
  FIELDS(SceneTeleport, WebsiteURL, CanWarps, FreeHealFX, HearthEffect, HealSound, SoundBuba, weddingDelay, CreateAim,
         AimOffset, EmotionOffset, OwnerGameObject, SpecialPoseIndex, SpecialPoseTime, SpecialPoseChance, IsReadyFight,
         ShowDebug, ShowEmotion, CanFollow, MainFoodTagIndex, AngularForce, Pivot, ShellEffect)
  METHODS(LoadNPCData, ShowBuffEffect, SpecialPose, NPCReCheck, OnSave, applyData, PaeKilled, ToUsing, ToIdle)
  METHODS(KillForMeat, WarpThis, RemoveHelm, PopShell, EqGround, EqAttack, JustDead)
  METHODS(AddSoldierJob, AddhunterJob, AddMerchatJob, AddShamanJob, AddFarmerJob, AddFishermanJob, AddBoxerJob,
          AddChefJob, AddSoldierJobUpgrade, AddHunterJobUpgrade, AddMerchantJobUpgrade, AddWizardJobUpgrade,
          AddFarmerJobUpgrade, AddFishermanJobUpgrade, AddBoxerJobUpgrade, AddChefJobUpgrade, NextJobLevel)
  METHODS(FreeHeal, Heal, Teleport, Warp, ApplyWarp, NPCOpenWeb, NPCOpenInventory, NPCCloseAll, SetRelationship,
          NPCSetLevel, NPCNegative, AddCanCraft, AddCraftTent, Bubabuba, Bubabuba2)
  METHOD(AddRelationship, int32_t)
  METHOD(AddRelationship)
  METHODS(Havest, SpawnResult, SetLeader, PlaySoundHavesting, WeddingAskJay, WeddingAskChin)
}

namespace {
constexpr int kSpecialPose = 9;
constexpr float kBuffSeconds = 3;
}  // namespace

// --- coming to life

void NPCCharacter::created() {
  if (!QuestList) QuestList = Get<NPCQuestList>();
  // The registry asks for these two right after it has made a figure.
  AI = Get<AIController>();
  HasNext = NewAge && NewAge->Get<NPCCharacter>();
  placeSignsByHeight();
  CharacterSystem::created();
}

// Where numbers, effects, marks and bars are seen about a creature follows from where it can be hit, unless its data
// tells.
void NPCCharacter::placeSignsByHeight() {
  const Ref<BoxCollider> box = Get<BoxCollider>();
  if (!box || SelfFXOffset != Vec3()) return;
  const float height = (box->Offset.y + box->Size.y / 2) * object().Scale().y;
  OffsetCharacter = FXOffset = Vec3(0, height / 2);
  SelfFXOffset = Vec3(0, height);
  AimOffset = OptionOffset = Vec3(0, height + 0.4f);
  HPbarOffset = Vec3(0, height - 1.1f);
}

void NPCCharacter::enabled() {
  listDrops();
  if (!OwnerGameObject) OwnerGameObject = object();
  if (!std::exchange(isScaled_, true)) scaleDamage();
  if (!hideHelm && Helm) Helm->Show(Chance::Whole(0, 100) > 50);
  createMarker();
}

void NPCCharacter::listDrops() {
  const Ref<CharacterInventory> carried = Get<CharacterInventory>();
  if (!carried) return;
  DropAddition.clear();
  for (const ItemStack& stack : carried->Items)
    if (stack && stack->Item) DropAddition.push_back(stack->Item->ItemKey);
}

void NPCCharacter::scaleDamage() {
  if (Quorvel.GameMode > 0 && !IsPlayerTeam && Quorvel.gameData) {
    Damage += static_cast<float>(Quorvel.GameMode) * Damage * Quorvel.gameData->DamagePermaRate;
    if (Quorvel.GameMode >= 3) {
      EXPGive *= 3;
      JobEXPGive *= 3;
    }
  }
  Damage += DamageAdditive;
}

void NPCCharacter::createMarker() {
  if (aimMe || !CreateAim) return;
  if (!Templates::Exists("GUI/Aim")) {
    Log::Info("<color=red>Aim is null</color>");
    return;
  }
  aimMe = Object::Copy(Templates::Load("GUI/Aim"), object().Position() + AimOffset);
  if (!aimMe) return;
  aimMe->SetName("Aim_" + object().Name());
  aimMe->Hide();
  aimMe->Need<Aim>()->Follow(OwnerGameObject);
}

void NPCCharacter::started() {
  scaleHealth();
  AI = Get<AIController>();
  if (Ref<ShopLoad> shop = Quorvel.gameData ? Quorvel.gameData->Get<ShopLoad>() : nullptr; shop && Quorvel.LoadFromWeb)
    shop->LoadShopID(NPCKey);
  Tigger = Get<InteractiveTrigger>();
  if (IconRandomer && !IconRandomer->SpriteObject.empty() && IconRandomer->SpriteObject[0])
    Icon = IconRandomer->SpriteObject[0]->Image;
  CharacterSystem::started();
}

void NPCCharacter::scaleHealth() {
  if (Quorvel.GameMode <= 0 || !Quorvel.gameData) {
    HealthPoint = std::min(HealthPoint, HealthPointMax);
    return;
  }
  HealthPointMax *= Quorvel.gameData->HealthPermaRate * static_cast<float>(Quorvel.GameMode);
  HealthPoint = HealthPointMax;
}

void NPCCharacter::OnLoad(const NPCFollower& record) {
  UID = record.UID;
  SceneStay = record.SceneStay;
  SceneUID = record.SceneKey;
  Name = record.Name;
  IsSicked = record.IsSicked;
  if (Ref<PlayerCharacter> player = Quorvel.Player(); player && record.IsFollowing()) SetLeader(player->object());
}

NPCFollower* NPCCharacter::Record() const {
  return Quorvel.npcManger ? Quorvel.npcManger->FindFollowNPCByUID(UID) : nullptr;
}

// The markers stand beside it in the world, so they don't go by themselves.
void NPCCharacter::disabled() {
  Show(aimMe, false);
  CharacterSystem::disabled();
}

void NPCCharacter::destroyed() {
  for (const Ref<Object>& marker : {btObj, aimMe})
    if (marker) marker->Destroy();
  if (BountyAdded && HealthPoint <= 0) Bounted();
}

// --- every frame

void NPCCharacter::frame() {
  useSkillAgain();
  takeChefBonus();
  poseNowAndThen();
  placeMarkers();
  runOutBuff();
  coolDownAfterHarvest();
  showNeeds();
  showHungerToDevelopers();
  climbOutOfGround();
  throwBurst();
  CharacterSystem::frame();
}

// Those whom a chef feeds work and fight better.
void NPCCharacter::takeChefBonus() {
  const CharacterStatus* player = IsPlayerTeam ? Played::Status() : nullptr;
  if (!player || player->JobIndex != static_cast<int>(JobsName::Chef)) return;
  if (Ref<SkillManager> skills = SkillManager::OfGame())
    if (const SkilledValuesData* bonus = skills->GetSkillValue("IRONCHEF7"))
      PerformanceAdditive = bonus->SkilledPointPlus;
}

void NPCCharacter::Pose(int actionType) {
  if (!animator) return;
  animator->SetInt("ActionType", actionType);
  animator->SetTrigger("Action");
}

void NPCCharacter::SpecialPose() {
  if (SpecialPoseIndex == kNoSpecialPose) return;
  if (animator) SpecialPoseIndex = kSpecialPose;
  Pose(kSpecialPose);
  specialPoseTmp = 0;
  specialPose = true;
}

void NPCCharacter::poseNowAndThen() {
  if (SpecialPoseIndex != kNoSpecialPose && !specialPose && Chance::Real() <= SpecialPoseChance) {
    SpecialPose();
    SpecialPoseTime = static_cast<float>(Chance::Whole(1, 5));
  }
  if (!specialPose) return;
  specialPoseTmp += Clock::FrameTime();
  if (specialPoseTmp < SpecialPoseTime) return;
  specialPose = false;
  SpecialPoseIndex = 0;
  specialPoseTmp = 0;
  if (!animator) return;
  animator->ResetTrigger("Action");
  animator->SetInt("ActionType", 0);
}

void NPCCharacter::placeMarkers() {
  const Vec3 place = object().Position() + AimOffset;
  if (btObj) btObj->SetPosition(place + Vec3(0, 0.2f));
  if (!aimMe) return;
  const bool isWanted = isWantedByQuest();
  aimMe->Show(isWanted);
  if (isWanted) aimMe->SetPosition(place);
}

// A quest giver has a sign of its own, and takes the arrow only for goods, or while that sign is down.
bool NPCCharacter::isWantedByQuest() const {
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  if (!quests || quests->InCompleteQuest.empty()) return false;
  const Ref<Object> sign = QuestList ? QuestList->MyNotiObj : nullptr;
  if (!(sign && QuestList->object().IsActive()) && quests->IsTargetNeeded(Get<NPCCharacter>())) return true;
  if (quests->IsItemKeysNeeded(DropAddition) || Quorvel.ItemInShopNeeded(DropAddition) < 0) return true;
  return sign && !sign->IsActive() && quests->IsNPCNeeded(NPCKey);
}

void NPCCharacter::ShowBuffEffect() {
  Show(BuffEffect);
  buffDelay = 0;
}

void NPCCharacter::ApplyBuff(float attackSpeed, float moveSpeed, float damage) {
  ShowBuffEffect();
  if (!unbuffed_) unbuffed_ = {AttackRate, Damage};
  if (attackSpeed > 0) AttackRate = unbuffed_->AttackRate / attackSpeed;
  ApplyMoveSpeed(moveSpeed);
  Damage = damage + unbuffed_->Damage;
}

void NPCCharacter::runOutBuff() {
  if (!IsShown(BuffEffect) && !unbuffed_) return;
  buffDelay += GameFrameTime();
  if (buffDelay < kBuffSeconds) return;
  buffDelay = 0;
  Show(BuffEffect, false);
  ApplyMoveSpeed(static_cast<float>(Chance::Whole(8, 13)) / 10);
  if (!unbuffed_) return;
  AttackRate = unbuffed_->AttackRate;
  Damage = unbuffed_->Damage;
  unbuffed_.reset();
}

void NPCCharacter::showNeeds() {
  const NPCFollower* record = IsPet ? Record() : nullptr;
  if (!record || !Quorvel.emotion) return;
  const bool isSick = record->IsSicked > 0, isHungry = record->IsHungry && IsCanHungry;
  Quorvel.emotion->Emotioning("Hungry", emotionHungry, isHungry && !isSick, object(), EmotionOffset, false);
  Quorvel.emotion->Emotioning("Sick", emotionSicked, isSick, object(), EmotionOffset, false);
}

void NPCCharacter::showHungerToDevelopers() {
  if (const NPCFollower* record = Quorvel.ShowDebugObj ? Record() : nullptr)
    DebugGUI::DrawText(
        Str(record->HungryEat, " / ", record->HungryEatMax, " : ", record->HungryCount, "/", record->HungryCountMax),
        object());
}

void NPCCharacter::climbOutOfGround() {
  if (existTime <= 2) {
    existTime += Clock::FrameTime();
    return;
  }
  if (!GroundChecker) return;
  const Vec2 point = object().Position().xy() + OffsetGroundChecker;
  for (const Ref<Collider>& ground : Physics::At(point, kGround)) {
    if (ground->object().HasTag("Blocker")) continue;
    object().SetPosition(object().Position() + Vec3(0, 0.2f));
    Jump();
    Log::Info("<color=#3dfc03>", object().Name(), "</color> is under <color=yellow>", ground->object().Name(),
              "</color> <color=green>Must Jump!!!</color>");
    if (!Quorvel.ShowDebugObj) continue;
    DebugGUI::DrawLine(object().Position(), point, Colors::Green, 0.05f, 100);
    DebugGUI::DrawMark(point, Colors::Red, 0.05f, 100);
  }
}

void NPCCharacter::NPCReCheck() {
  Log::Info("Check Last Boss");
  if (Ref<LastBossManager> boss = Find::First<LastBossManager>()) boss->ComputeForm();
}

bool NPCCharacter::getChild(const Ref<Object>& parent, std::string_view tag) {
  return parent && std::ranges::any_of(parent->Children(), [&](const Ref<Object>& child) {
           return getChild(child, tag) || child->HasTag(tag);
         });
}
