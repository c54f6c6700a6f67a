#include "npcs/ai/animal_diger.h"

#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "hud/widgets/gui_tool_tip.h"
#include "items/inventory/character_inventory.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "world/building/tent_object.h"
#include "world/farming/holes.h"
#include "world/placed/object_placed.h"
#include "world/placed/object_placed_manager.h"
#include "world/scene/footing.h"
#include "world/scene/side_scroll_camera.h"

DESCRIBE(AnimalDiger, Component) {
  FIELDS(Character, AI, Saddle, DigDelay, Ranged, DirtHole, DirtSmoke, DigVFX, Digger, FX, DirtColor, OrderSFX)
  METHODS(Carry, Pop, DigingRun, releaseNPC)
}

void AnimalDiger::enabled() {
  isCarring = false;
  digingTime = 0;
}

// The rider hangs on it, and must not go with it.
void AnimalDiger::disabled() {
  if (Scenes::Unloading()) return;
  if (isCarring) Pop();
  IsDiging = false;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) hurry(*player);
}

// --- riding

void AnimalDiger::Carry() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && Saddle) {
    player->SitRest(false);
    player->Fliping(object().Scale().x > 0 ? -1.0f : 1.0f);
    player->IsShowLeg = isCarring = true;
  }
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
  if (const Ref<SideScrollCamera> camera = Facade::FindSSCamera()) camera->FocusObject = object();
}

void AnimalDiger::Pop() {
  isCarring = false;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->GetOff();
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
  player->IsGround = true;
  player->Rest(0);
  player->Jump();
}

void AnimalDiger::frame() {
  if (IsDiging) digingTime += Clock::FrameTime();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!isCarring || !player || !Saddle) return;
  player->object().SetParent(Saddle);
  player->object().SetLocalPosition({});
  player->object().SetLocalRotation(0);
  player->Fliping(-1);  // as its saddle faces
  if (player->riggidBody) player->riggidBody->SetSimulated(false);
}

// --- the order

void AnimalDiger::DigingRun() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && player->Inventory)
    if (const ItemStack held = player->Inventory->GetPrimaryEquipCollector()) player->Inventory->UnEquipItem(held);
  releaseNPC();
  digingTime = -1;  // it may still stand as it stood while one spoke to it
  checkedAt_ = object().Position().xy();
  if (Character && Quorvel.npcManger && Quorvel.npcManger->IsNPCFollowingbyNPCUID(Character->UID)) {
    Notice("Release first!", "ควรปล่อยก่อน", Character->Icon, Character->NPCKey);
  } else if (Character && Quorvel.npcManger) {
    if (AI && Quorvel.SceneConfig && Quorvel.SceneConfig->CanPlant) {
      AI->GoDiging();
      IsDiging = true;
      puff();
    }
    PlayOneOf({OrderSFX}, object().Position());
  }
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
}

void AnimalDiger::releaseNPC() {
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->ResetShow();
  const Ref<NPCCharacter> animal = Get<NPCCharacter>();
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!animal || !place || (place->MinionDropLimited <= 0 && !place->HasNPC(animal->NPCKey))) return;
  GUINPCFollower::LeaveHere(*animal);
}

// --- ploughing

void AnimalDiger::lateFrame() {
  constexpr float kLeash = 3.5f;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) {
    const bool keepsUp = isCarring || player->IsGround;
    if (!keepsUp || Distance(player->object().Position(), object().Position()) > kLeash) IsDiging = false;
    hurry(*player);
  }
  Show(Digger, IsDiging);
  if (IsDiging)
    dig();
  else if (AI && AI->State == AIState::GoDig)
    AI->StopDiging();
}

// The speed it gives is the only one it takes away again.
void AnimalDiger::hurry(PlayerCharacter& player) {
  if (IsDiging) {
    if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->DisableToolTip();
    player.MoveSpeedBuff = 1.1f;
  } else if (hurries_) {
    player.MoveSpeedBuff = 0;
    puff();
  }
  hurries_ = IsDiging;
}

void AnimalDiger::dig() {
  timeDigTmp += Clock::FrameTime();
  if (timeDigTmp >= DigDelay) {
    timeDigTmp = 0;
    tearUpGround();
    leaveHole();
  }
  if (digingTime < 1) return;
  const Vec2 place = object().Position().xy();
  if (Distance(place, std::exchange(checkedAt_, place)) < 0.1f) IsDiging = false;
  digingTime = 0;
}

// What has to be felled or broken, and what nothing breaks, stands fast.
static bool isLoose(const Object& thing) {
  if (thing.GetUpward<TentObject>()) return false;  // it would be folded
  const Ref<DamageManager> body = thing.GetUpward<DamageManager>();
  return !body || (!body->Immortal && Covers(body->DestroyType, DamagesType::Dig));
}

void AnimalDiger::tearUpGround() {
  for (const Ref<Collider>& collider : Physics::InCircle(object().Position().xy(), Ranged)) {
    if (!collider) continue;
    Object& thing = collider->object();
    if (thing.IsBelow(object()) || thing.HasTag("Player") || thing.HasTag("FollowNPC") || thing.HasTag("Enemy") ||
        Texts::Contains(thing.Name(), "CanCut") || !isLoose(thing))
      continue;
    DamagePackage hit;
    hit.Remover = true;
    hit.Type = DamagesType::Dig;
    thing.SendUpward("ApplyDamage", Argument::Record(hit));
    if (Chance::Real(0, 9) < 0.5f) Quorvel.AddFaceBlood(object(), {DirtColor, false, 1}, 4);
  }
}

void AnimalDiger::leaveHole() {
  const Vec3 place = object().Position();
  if (const Ref<Object> smoke = SpawnEffect(DirtSmoke, place, 3))
    smoke->SetScale({smoke->Scale().x * object().Scale().x, smoke->Scale().y, 1});
  for (const Ref<Object>& dirt : Find::Tagged("Dirt"))
    if (Distance(dirt->Position(), place) <= 1) return;
  if (Water::IsPondAt(place)) return;
  SpawnEffect(DigVFX, place, 3);
  const Ref<Object> hole = Object::Copy(DirtHole, place, 0);
  if (!hole) return;
  if (const Ref<PlantHole> bed = hole->Get<PlantHole>()) bed->DigLevel = bed->DigLevelMax;
  hole->SendUpward("OnCreated");
  const Ref<ObjectPlaced> placed = hole->Get<ObjectPlaced>();
  if (!placed || !Quorvel.objectManager) return;
  placed->ItemKey = "DIGER";
  Quorvel.objectManager->CreateObject(placed, placed->Data);
}

void AnimalDiger::puff() {
  if (FX) FX->Play();
}
