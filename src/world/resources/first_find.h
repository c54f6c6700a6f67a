#pragma once
#include "engine/objects/component.h"

class ItemData;

// Something that lies here when a character comes for the first time. From then on the save tells what lies here, so it
// is only for places that keep their things.
class FirstFind : public Component {
 public:
  static constexpr float kForEver = 1e9f;  // the life time of a find, by which it is known again in a save

  Ref<ItemData> Item;
  int Number = 1;

  void started() override;
};
