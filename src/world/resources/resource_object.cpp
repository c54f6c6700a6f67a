#include "world/resources/resource_object.h"

#include "characters/body/character_system.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/physics/collider.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(ResourceObject, DamageManager) {
  FIELDS(ReGrowTime, Part, WaitingPart, CrackedPart, Collision, EXPGive, JobEXPGive, EXPGivePercent, JobEXPGivePercent,
         ItemsDrop, AimOffset, AimChiled, OwnerGameObject)
  METHODS(OnDead, OnRespawn, ApplyItemDrop, ApplyData, PrepareData)
}

void GiveExperience(const Ref<CharacterSystem>& hitter, float exp, float jobExp, float percent, float jobPercent) {
  const Ref<PlayerCharacter> player = hitter ? hitter->Get<PlayerCharacter>() : nullptr;
  if (!player) return;
  player->ApplyEXP(exp);
  player->ApplyJobEXP(jobExp);
  player->ApplyEXPPercent(percent);
  player->ApplyJobEXPPercent(jobPercent);
}

void ResourceObject::enabled() {
  if (!OwnerGameObject) OwnerGameObject = object();
}

void ResourceObject::started() {
  Priority = 0;
  CanHideAfterDead = false;
}

void ResourceObject::frame() {
  if (AimChiled) aimMe.HangOn(object());
  aimMe.Show(*OwnerGameObject, Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeysNeeded(ItemsDrop), AimOffset);
  if (!IsAlive && static_cast<float>(GameNow() - timeTmp) >= ReGrowTime) ReSpawn(true);
  if (Collision) Collision->SetEnabled(HealthPoint > 0);
  Show(CrackedPart, IsAlive && HealthPoint <= HealthPointMax / 2);
  DamageManager::frame();
}

void ResourceObject::Visible(bool visible) {
  ShowAll(Part, visible);
  ShowAll(WaitingPart, !visible);
}

void ResourceObject::OnDead() {
  if (Quorvel.playerQuest) Quorvel.playerQuest->AddKillCount(object().Position(), NPCKey, "", 1, false);
  GiveExperience(LastHit, EXPGive, JobEXPGive, EXPGivePercent, JobEXPGivePercent);
  Visible(false);
}

void ResourceObject::Dead(bool) {
  timeTmp = GameNow();
  DamageManager::Dead(false);
}

void ResourceObject::OnRespawn() {
  IsAlive = true;
  HealthPoint = HealthPointMax;
  Visible(true);
}

void ResourceObject::PrepareData() { object().SendUpward("SaveData", Record::Of(IsAlive ? 1 : 0, timeTmp)); }

void ResourceObject::ApplyData(const std::string& data) {
  if (data.empty()) return Visible(true);
  const Record state(data);
  if (state.Size() < 2) return;
  IsAlive = state.Text(0) != "0";
  if (!IsAlive) HealthPoint = 0;
  Visible(IsAlive);
  state.Read(1, timeTmp);
}
