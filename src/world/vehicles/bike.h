#pragma once
#include <string>

#include "engine/objects/component.h"

// A vehicle: bikes, and the horse.
class Bike : public Component {
 public:
  std::string Key, UID;
  std::string SceneStay, SceneKey;
  Ref<Object> Driver, Seat;
  bool Rided = false;
  bool IsFreeBike = false;  // lent by the scene, never saved
  bool CanAction = false;   // its rider may attack
};
