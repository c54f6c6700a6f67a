#pragma once
#include <string>
#include <vector>

#include "core/behaviours/texts.h"
#include "engine/ui/controls.h"
#include "items/definitions/item_types.h"

class CharacterInventory;
class GUIItem;

// A customer at the player's stall: asks for some of what is in the bag, and pays what the player asks if that isn't
// too much. Each opening is one customer.
class GUISelling : public Component {
 public:
  Ref<Label> ItemNameText, SellText, NumberText, NumberNeedText, ExtraText;
  Ref<GUIItem> ItemShow;
  Ref<TextField> PriceInput;
  Sound SellingSound;
  std::vector<LanguageText> Texts;  // what customers say first
  Ref<Object> ToggleImg;

  ItemStack item;
  int32_t sellPrice = 0, priceShouldbe = 0, startPrice = 0;  // of one piece: asked now, its worth, asked at first
  int32_t numNeed = 1, overallPrice = 0;
  LanguageText chooseText;
  bool isKeep = false;     // the next customers are served without asking...
  int32_t extraPrice = 0;  // ... and all hear the same mark-up

  bool IsCanSell() const;
  void ResetSelling();
  void AcceptSell();
  void AddPrice();
  void DecreasePrice();
  void EndEdit(const std::string& priceText);
  void KeepToggle();

  void enabled() override;
  void frame() override;

 private:
  void choose(CharacterInventory& bag);
  void setPrice(int64_t price);
  void showMarkUp();
  void showWish();
  void sell();

  double heedsFrom_ = 0;  // no sale before
};
