#pragma once
#include "engine/objects/component.h"

class ItemData;

// Something that lies here when a character comes for the first time, and never again. Only for places that keep what
// lies in them.
class FirstFind : public Component {
 public:
  Ref<ItemData> Item;
  int Number = 1;

  void started() override { Run(layDown()); }

 private:
  Routine layDown();
};
