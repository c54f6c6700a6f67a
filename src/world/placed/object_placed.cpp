#include "world/placed/object_placed.h"

#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/data/scenes.h"
#include "world/placed/object_placed_manager.h"

DESCRIBE(ObjectPlaced, Component) {
  FIELDS(ItemKey, Key, Form, Data, TAG, CanUpdate, LifeTime, LockedArea, IsBuilded, CanSave, PermaRate)
  METHODS(ApplyItemKey, ApplyKey, ApplyForm, OnCreated, LoadData, SaveData, BuildedCompleted, Removeit)
}

void ObjectPlaced::tellKey() { object().SendUpward("ApplyKey", Key); }

void ObjectPlaced::OnCreated() {
  GenerateKey();
  CreatedTime = LastTimeShowed = GameNow();
}

void ObjectPlaced::GenerateKey() {
  Key = Facade::GetUniqueID();
  for (const Ref<Object>& child : object().Children()) child->SendUpward("ApplyKey", Key);
}

void ObjectPlaced::LoadData(const std::string& data) {
  Data = data;
  object().SendUpward("ApplyData", Data);
  tellKey();
}

void ObjectPlaced::SetTimeSee() {
  TimeAfterSee = std::max<int64_t>(GameNow() - LastTimeShowed, 0);
  LastTimeShowed = GameNow();
}

float ObjectPlaced::GetDurability() const {
  return LifeTime <= 0 ? 1 : 1 - static_cast<float>(GameNow() - CreatedTime) / LifeTime;
}

void ObjectPlaced::Removeit() {
  if (object().IsDoomed()) return;
  object().SendUpward("OnDead");
  object().Destroy();
}

void ObjectPlaced::enabled() { tellKey(); }

void ObjectPlaced::started() {
  object().SendUpward("GetStart");
  if (!Data.empty()) object().SendUpward("StartData", Data);
  Run(useData());
}

Routine ObjectPlaced::useData() {
  co_await Seconds(0.1f);
  if (!Data.empty()) object().SendUpward("UseData", Data);
}

void ObjectPlaced::frame() {
  if (CanUpdate && wear_.Take() && GetDurability() < 0.01f) object().Destroy();
}

// What only goes with its scene is still there: it keeps its record, and a chest its content.
void ObjectPlaced::destroyed() {
  if (Scenes::Unloading()) return;
  if (Quorvel.objectManager) Quorvel.objectManager->RemoveByKey(Key);
  object().SendUpward("OnDestroyed");
}
