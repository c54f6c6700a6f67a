#include "world/placed/object_environment.h"

#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"

DESCRIBE(ObjectEnvironment, Component) {
  FIELDS(UID, AutoUID)
  METHODS(LoadData, Save, SaveData)
}

void ObjectEnvironment::enabled() {
  const Vec3 place = object().Position();
  if (AutoUID) UID = Record::Of(place.x, place.y, place.z);
  if (UID.empty()) UID = object().Name();
}

std::string ObjectEnvironment::saveKey() {
  refreshUID();
  return Str(UID, '_', Quorvel.PlayerUID(), '_', Quorvel.SceneName());
}

void ObjectEnvironment::LoadData() {
  Data = SaveTool::GetString(saveKey());
  isRestored_ = true;
  object().SendUpward("ApplyData", Data);
}

// What has never read its text must not write over it.
void ObjectEnvironment::Save() {
  if (isRestored_ || !SaveTool::HasKey(saveKey())) object().SendUpward("PrepareData");
}

void ObjectEnvironment::SaveData(const std::string& data) {
  Data = data;
  isRestored_ = true;
  SaveTool::SetString(saveKey(), Data);
}
