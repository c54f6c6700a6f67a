#pragma once
#include <cstdint>
#include <string>

#include "engine/objects/component.h"

// What somebody has put into the world to stay: a plant, a chest, a trap. It carries the saved text of its parts.
class ObjectPlaced : public Component {
 public:
  std::string ItemKey;  // what it was made from
  std::string Key;      // its own, for life
  int32_t Form = 0;
  std::string Data;
  bool CanUpdate = false;
  float LifeTime = 0;  // game seconds; 0: for ever
  int64_t CreatedTime = 0, LastTimeShowed = 0;
  float LockedArea = 0;  // kept free around it
  bool IsBuilded = false;
  float PermaRate = 0.4f;
};
