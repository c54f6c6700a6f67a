#pragma once
#include "engine/objects/ref.h"

class ItemData;

// Items handed over by a message. The receiver tells in it whether it took them.
class ConsumePack {
 public:
  float Number = 0;
  Ref<ItemData> Item;
  bool IsConsumed = false;
};
