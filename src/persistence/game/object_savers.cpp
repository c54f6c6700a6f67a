#include "persistence/game/object_savers.h"

#include "characters/body/character_system.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "world/events/spawner.h"

DESCRIBE(SaveSleepScene, Component) {}
DESCRIBE(ValueSaveObject, Component) { FIELDS(Key, Value, ValueMax) }
DESCRIBE(CanSaveObj, Component) { FIELDS(UID, Data) }
DESCRIBE(SaveSpawning, Component) {
  FIELDS(SpawningPoint, Characters)
  METHODS(ApplyOnSaveGame)
}

void SaveSleepScene::started() { Quorvel.SaveSleep(); }

// A save that comes before the load has reached this object must not write over what it is to get back.
void ValueSaveObject::SaveValue() {
  if (Key.empty() || (!isRestored_ && SaveTool::HasKey(Key))) return;
  isRestored_ = true;
  Log::Info("Save ", Key, " : <color=yellow>", Value, "</color>");
  SaveTool::SetFloat(Key, Value);
}

void ValueSaveObject::LoadValue() {
  Value = SaveTool::GetFloat(Key);
  isRestored_ = true;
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

void SaveSpawning::ApplyOnSaveGame() {
  if (!SpawningPoint) return;
  std::string gone;
  for (size_t i = 0; i < Characters.size(); i++)
    if (!Characters[i] || !Characters[i]->object().IsShown()) gone += Str(i, ',');
  SaveTool::SetString(Quorvel.PlayerUID() + "_SAVE_CHAR" + place_, gone);
  SaveTool::SetInt(Quorvel.PlayerUID() + "_SAVE_SPAWNER" + place_, SpawningPoint->KilledCount);
}
