#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/sprite.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"
#include "world/placed/object_placed.h"

// What happens to whoever has no health left: the books, the reward, the body, and perhaps a return.

void DamageManager::OnHPChange() {
  if (!IsAlive || HealthPoint > 0) return;
  object().SendUpward("OnDead");
  if (IsAlive) Dead(true);  // a ripe crop has gone with its harvest
}

void DamageManager::Dead() {
  HealthPoint = 0;
  OnHPChange();
  CloseAll();
}

void DamageManager::CloseAll() {
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
}

void DamageManager::JustDead() {
  IsAlive = false;
  HealthPoint = 0;
  Dead(true);
}

void DamageManager::Dead(bool copytransfrom) {
  showComboWhenDue();
  recordKill();
  payForKill();
  PlayOneOf(DeadSound, object().Position());
  if (!IsAlive) return;

  IsAlive = false;
  leaveBody(copytransfrom);
  PlayOneOf(DeadSound, object().Position());
  if (DestroyAfterDead)
    object().Destroy();
  else
    HidingThisObj();
}

void DamageManager::ReSpawn(bool fullhp) {
  HealthPoint = fullhp ? HealthPointMax : HealthPointMax * 0.25f;
  IsAlive = true;
  object().SendUpward("OnRespawn");
}

void DamageManager::recordKill() {
  if (IsPlayer && (Quorvel.GameMode == 0 || (LastHit && LastHit->NPCKey == "BOX"))) Quorvel.AddScore("dead", 1);
  if (Quorvel.playerQuest) Quorvel.playerQuest->NPCKilled(NPCKey);
  if (!IsPlayer && !NPCKey.empty() && Facade::IsKillSomething(NPCKey)) Quorvel.AddScore("kill", 1);
  if (NPCKey == "TIGER") Quorvel.AddScore("tiger", 1);
  if (NPCKey == "ELP") Quorvel.AddScore("elephant", 1);
  if (Quorvel.npcManger) Quorvel.npcManger->HasFallen(UID);
}

// Skills and worn things pay the player for the death of everybody else, whoever caused it.
void DamageManager::payForKill() {
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory || IsPlayer) return;
  if (Get<ObjectPlaced>()) return;  // a tent can be pitched and folded without end, a seedling sown and felled
  for (float most : {player->Inventory->SkilledValue.SkilledCostKilled, player->Inventory->MoneyGainAll}) {
    if (most <= 0) continue;
    int money = Numbers::ToInt(Chance::Real(most * 0.5f, most));
    PopWord(Str("+", money), object().Position() + Vec3(0, 1), Colors::Yellow, 5);
    player->Inventory->AddMoney(money);
  }
}

void DamageManager::leaveBody(bool copytransfrom) {
  if (!DeadReplace) return;
  Vec3 place = object().Position();
  if (DeadToGround)
    if (auto ground = Physics::Ray(place.xy() + Vec2(0, 1), {0, -1}, 5, kGround)) place = ground->Point;
  Ref<Object> body = SpawnEffect(DeadReplace, place + DeadOffset, DeadLifeTime);
  if (!body) return;

  body->SendUpward("ApplyBloodColor", BloodColorSet);
  if (Ref<DeadBody> dead = body->Get<DeadBody>(); dead && dead->BloodMask) {
    dead->BloodMask->Dead(BloodColorSet);
    if (BloodMask) dead->BloodMask->SetTransform(BloodMask->GetTransform());
  }
  if (Helm && !Helm->IsActive()) body->SendUpward("NoHelm");

  Ref<PlayerCharacter> player = Quorvel.Player();
  if (Ref<Body> loose = body->GetBelow<Body>(); loose && player)
    loose->Push({ForceDead.x * -player->object().Scale().x, ForceDead.y});
  if (copytransfrom) {
    if (KeepScale) body->SetScale(object().Scale());
    body->SetRotation(object().Rotation());
  }
  if (ArrowCanStick) moveArrowsTo(body);
}

void DamageManager::moveArrowsTo(const Ref<Object>& body) {
  std::vector<Ref<Object>> parts{body};
  for (size_t i = 0; i < parts.size(); ++i) {
    if (!parts[i]->HasTag("ArrowsSticker")) {
      for (const Ref<Object>& child : parts[i]->Children()) parts.push_back(child);
      continue;
    }
    for (const Ref<Object>& arrow : ArrowHitted)
      if (arrow) arrow->SendUpward("Sticking", parts[i]);
    return;
  }
}

// Without its picture, sound and box it is out of the way until it comes back.
void DamageManager::HidingThisObj() {
  if (!CanHideAfterDead) return;
  auto hide = [](const Object& part) {
    if (Ref<Sprite> sprite = part.Get<Sprite>()) sprite->SetEnabled(false);
    if (Ref<BoxCollider> box = part.Get<BoxCollider>()) box->SetEnabled(false);
    if (Ref<SoundSource> sound = part.Get<SoundSource>()) sound->SetEnabled(false);
  };
  if (object().ChildCount() == 0) hide(object());
  for (const Ref<Object>& child : object().Children()) hide(*child);
}
