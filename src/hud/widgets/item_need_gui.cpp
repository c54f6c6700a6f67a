#include "hud/widgets/item_need_gui.h"

#include "core/quorvel.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"

DESCRIBE(ItemNeedGUI, Component) {
  FIELDS(Item, ItemName, ItemNum, ItemImage, itemGUI)
  METHODS(GetDetail)
}

void ItemNeedGUI::frame() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!Item.Item || !bag) return;
  Number = bag->GetItemNumber(Item.Item->ItemKey);
  Passed = Number >= Item.Count;
  if (ItemImage) ItemImage->Shown = Item.Item->Icon;
  SetText(ItemName, Item.Item->NameNow());
  if (!ItemNum) return;
  ItemNum->SetText(Str(Number, " / ", Item.Count));
  ItemNum->Tint = Passed ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1};
}

void ItemNeedGUI::GetDetail() {
  if (!itemGUI || !Item.Item || !Quorvel.itemManager || !Quorvel.HUD || !Quorvel.HUD->itemDetail) return;
  itemGUI->SetupItem(Quorvel.itemManager->GetItemDataByItemKey(Item.Item->ItemKey));
  itemGUI->Type = DetailType::None;
  Quorvel.HUD->itemDetail->ShowDetail(itemGUI);
}
