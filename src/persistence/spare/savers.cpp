#include "persistence/spare/savers.h"

#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "npcs/character/npc_character.h"
#include "world/events/spawner.h"

DESCRIBE(SaveHP, Component) {
  FIELDS(Suffix, NPC)
  METHODS(ApplyOnSaveGame)
}
DESCRIBE(SaveSpawning, Component) { FIELDS(SpawningPoint, Characters) }
RECORD(NeedSaveObjects) { FIELDS(Target, Method) }
DESCRIBE(NeedSaveObject, Component) {
  FIELDS(ObjectForSave)
  METHODS(ApplyOnSaveGame)
}

void SaveHP::enabled() { Run(load()); }

Routine SaveHP::load() {
  co_await EndOfFrame();
  if (!NPC || Suffix.empty() || !Quorvel.playerManager) co_return;
  usedSuffix_ = Suffix + Quorvel.PlayerUID();
  if (!SaveTool::HasKey(usedSuffix_)) co_return;
  std::string health = SaveTool::GetString(usedSuffix_);
  Log::Info("Load HP <color=#3dfc03>", health, "</color>  From <color=grey>", usedSuffix_, "</color>");
  NPC->HealthPoint = Numbers::FloatOr0(health);
}

void SaveHP::ApplyOnSaveGame() {
  if (!NPC || usedSuffix_.empty()) return;
  SaveTool::SetString(usedSuffix_, Numbers::Shortest(NPC->HealthPoint));
  Log::Info("Save HP <color=#3dfc03>", NPC->HealthPoint, "</color> From <color=grey>", usedSuffix_, "</color>");
}

void SaveSpawning::enabled() {
  if (!SpawningPoint) return;
  place_ = "_" + Scenes::Current() + "_" + object().Name();
  restoreCount();
  removeGone();
}

void SaveSpawning::restoreCount() {
  if (!isKnown_) wholeCount_ = SpawningPoint->SpawnCountMax;
  isKnown_ = true;
  std::string shared = Quorvel.PlayerUID() + "_SAVE_SPAWNER";  // where older saves have it, for all spawners together
  SpawningPoint->KilledCount = SaveTool::GetInt(shared + place_, SaveTool::GetInt(shared));
  SpawningPoint->SpawnCountMax = std::max(0, wholeCount_ - SpawningPoint->KilledCount);
  if (SpawningPoint->SpawnCountMax > 0) return;
  SpawningPoint->SpawnOnStart = false;
  SpawningPoint->SetEnabled(false);
}

void SaveSpawning::removeGone() {
  std::string shared = Quorvel.PlayerUID() + "_SAVE_CHAR";
  for (const std::string& index : Ext::ReadList(SaveTool::GetString(shared + place_, SaveTool::GetString(shared)))) {
    size_t i = static_cast<size_t>(Numbers::IntOr0(index));
    if (i < Characters.size() && Characters[i]) Characters[i]->object().Destroy();
  }
}

void SaveSpawning::disabled() {
  if (!SpawningPoint) return;
  std::string gone;
  for (size_t i = 0; i < Characters.size(); i++)
    if (!Characters[i] || !Characters[i]->object().IsShown()) gone += Str(i, ',');
  SaveTool::SetString(Quorvel.PlayerUID() + "_SAVE_CHAR" + place_, gone);
  SaveTool::SetInt(Quorvel.PlayerUID() + "_SAVE_SPAWNER" + place_, SpawningPoint->KilledCount);
}

void NeedSaveObject::ApplyOnSaveGame() {
  for (const NeedSaveObjects& call : ObjectForSave)
    if (call.Target) call.Target->SendDown(call.Method);
}
