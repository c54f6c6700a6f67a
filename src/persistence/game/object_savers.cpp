#include "persistence/game/object_savers.h"

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"

DESCRIBE(SaveSleepScene, Component) {}
DESCRIBE(ValueSaveObject, Component) { FIELDS(Key, Value, ValueMax) }
DESCRIBE(CanSaveObj, Component) { FIELDS(UID, Data) }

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
