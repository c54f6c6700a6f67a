#pragma once
#include "engine/objects/component.h"
#include "items/pickups/item_drop.h"

// Something that lies here until a character takes it. It is brought anew at each visit, to be taken in passing; the
// ObjectEnvironment beside it remembers whether it is still there.
class FirstFind : public Component {
 public:
  Ref<ItemData> Item;
  int Number = 1;

  void PrepareData();
  void ApplyData(const std::string& data);

 private:
  Routine bring();

  Running bringing_;
  Ref<ItemDrop> drop_;
};
