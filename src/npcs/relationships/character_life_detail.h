#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/definitions/item_collector.h"

class CharacterSystem;

// Option tags that belong to a level of closeness.
struct OptionAvailablePreset {
  std::string OptionTag;  // between ","
  int Level = 0;
};

// Turns gifts and kind words into friendship.
class CharacterLifeDetail : public Component {
 public:
  std::vector<ItemStack> ItemPrefers;
  std::vector<OptionAvailablePreset> OptionAvailable;
  Ref<CharacterSystem> character;

  void ReceiveItem(ItemStack& item);
  void ApplyRelation(float exp);
  void Follow();
  void OnGetOption() {}

  void created() override;
};
