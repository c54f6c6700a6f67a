#pragma once
#include "engine/objects/component.h"

class ItemData;

// What grows from a seed.
class Plant : public Component {
 public:
  Ref<ItemData> Fruit;
  bool HavestAndDead = false;  // gives one harvest
};
