#include "quests/log/quest_marker.h"

#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "world/farming/plant.h"
#include "world/resources/resource_havest.h"
#include "world/resources/resource_object.h"

DESCRIBE(Aim, Component) { FIELDS(Owner) }

void Aim::Follow(Ref<Object> owner) {
  Owner = owner;
  if (!Owner) return;
  if (!ResourceObj) ResourceObj = Owner->Get<ResourceObject>();
  if (!ResourceHavestObj) ResourceHavestObj = Owner->Get<ResourceHavest>();
  if (!PlantObj) PlantObj = Owner->Get<Plant>();
}

bool Aim::IsWorthShowing() const {
  return Owner && Owner->IsActive() && (!ResourceObj || ResourceObj->HealthPoint > 0) &&
         (!ResourceHavestObj || ResourceHavestObj->Resource > 0) && (!PlantObj || PlantObj->FruitCount > 0);
}

bool Aim::Marks(const Object& owner) {
  return std::ranges::any_of(Find::All<Aim>(), [&](const Ref<Aim>& aim) { return aim->Owner == &owner; });
}

void Aim::lateFrame() {
  if (Owner)
    object().Show(IsWorthShowing());
  else
    object().Destroy();
}

void QuestMarker::Show(Object& owner, bool needed, Vec3 offset) {
  if (!aim_ && needed) {
    if (!Templates::Exists("GUI/Aim")) return Log::Info("<color=red>Aim is null</color>");
    const Ref<Object> made = Object::Copy(Templates::Load("GUI/Aim"));
    if (!made) return;
    made->SetName("Aim_" + owner.Name());
    aim_ = made->Need<Aim>();
    aim_->Follow(owner);
  }
  if (!aim_) return;
  aim_->object().Show(needed && aim_->IsWorthShowing());
  if (needed) aim_->object().SetPosition(owner.Position() + offset);
}

void QuestMarker::HangOn(Object& owner) {
  if (!aim_) return;
  aim_->object().SetParent(owner);
  aim_->object().SetRotation(0);
}
