#pragma once
#include "engine/ui/graphics.h"
#include "items/pickups/item_drop.h"

class GUIItem;

// One thing that a building or an upgrade asks for, and whether the player has enough of it.
class ItemNeedGUI : public Component {
 public:
  ItemFree Item;
  Ref<Label> ItemName, ItemNum;
  Ref<Image> ItemImage;
  Ref<GUIItem> itemGUI;  // what the detail panel is given
  bool Passed = false;
  int Number = 0;  // held

  void GetDetail();

  void frame() override;
};
