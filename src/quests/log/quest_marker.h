#pragma once
#include "engine/objects/component.h"

class Plant;
class ResourceHavest;
class ResourceObject;

// The arrow over what a running quest needs. It hides while its owner has nothing to give, and goes with it.
class Aim : public Component {
 public:
  Ref<Object> Owner;
  Ref<ResourceObject> ResourceObj;  // these three: of the owner, looked up when unset
  Ref<ResourceHavest> ResourceHavestObj;
  Ref<Plant> PlantObj;

  void Follow(Ref<Object> owner);
  bool IsWorthShowing() const;
  static bool Marks(const Object& owner);  // an arrow stands over it now

  void started() override { Follow(Owner); }
  void lateFrame() override;
};

// A thing's own arrow, which is made when it is first needed.
class QuestMarker {
 public:
  void Show(Object& owner, bool needed, Vec3 offset);  // each frame
  void HangOn(Object& owner);                          // as its child, upright

 private:
  Ref<Aim> aim_;
};
