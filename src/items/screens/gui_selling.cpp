#include "items/screens/gui_selling.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/key_focus.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_item.h"
#include "items/trade/loot.h"

DESCRIBE(GUISelling, Component) {
  FIELDS(ItemNameText, SellText, NumberText, NumberNeedText, ExtraText, ItemShow, PriceInput, SellingSound, Texts,
         ToggleImg)
  METHODS(ResetSelling, AcceptSell, AddPrice, DecreasePrice, EndEdit, KeepToggle)
}

// Gear, and what the player still has a use for, would be lost if it went without a look.
static bool isSoldByHandOnly(const ItemStack& stack) {
  return stack && stack->Item && (stack->Item->Type > EquipType::Eatable || IsKept(*stack->Item));
}

bool GUISelling::IsCanSell() const { return !GoodsForTheStall().empty(); }

void GUISelling::ResetSelling() {
  isKeep = false;
  extraPrice = 0;
}

// --- a customer comes

void GUISelling::enabled() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag) return;
  Quorvel.Play2DSound(SellingSound, true);
  choose(*bag);
  chooseText = Chance::Pick(Texts);
  frame();  // or the first picture would still show what the last one wanted
  KeyFocus::Surprise(0.5f);
  constexpr double kReaction = 0.25;  // seconds; a tap that comes sooner was meant for what was there before
  heedsFrom_ = Clock::RealNow() + kReaction;
  if (isKeep) Run(Later(0.5f, [this] { isSoldByHandOnly(item) ? object().Hide() : AcceptSell(); }));
}

// The customer is anybody in the scene, and values things as they would in their shop.
void GUISelling::choose(CharacterInventory& bag) {
  const Ref<CharacterInventory> customer = Chance::Pick(Find::All<CharacterInventory>());
  const ItemStack wanted = Chance::Pick(GoodsForTheStall());
  if (!customer || !wanted) return;
  bag.InventoryPeer = customer->object();
  item = wanted;
  numNeed = Chance::Whole(1, item->Num);
  startPrice = priceShouldbe = item->GetSellPrice(true);
  setPrice(int64_t{startPrice} + extraPrice);
  SetText(NumberText, Str(item->Num));
  SetText(NumberNeedText, numNeed > 1 ? Str(numNeed) : "");
}

void GUISelling::frame() {
  showMarkUp();
  Show(ToggleImg, isKeep);
  if (item && item->Item && ItemShow) {
    ItemShow->SetupItem(item->Item);
    SetText(ItemNameText, item->Item->NameNow());
  }
  showWish();
}

void GUISelling::showMarkUp() {
  extraPrice = sellPrice - startPrice;
  if (!ExtraText) return;
  ExtraText->SetText(extraPrice == 0 ? "" : Str(extraPrice > 0 ? "+" : "", extraPrice));
  ExtraText->Tint = extraPrice == 0 ? Colors::White : extraPrice > 0 ? Colors::Green : Colors::Red;
}

void GUISelling::showWish() {
  const std::string count =
      Str(Tr("I Need", "ข้าต้องการ"), " <color=green>x", numNeed, "</color>", Tr(", total price is ", " รวมเป็น "));
  SetText(SellText, Str(Tr(chooseText.TextENG, chooseText.Text), "<br><br>", numNeed >= 2 ? count : "",
                        "<color=yellow>", Numbers::Grouped(overallPrice), "</color> <sprite=icons/interface/coin>"));
}

// --- haggling

void GUISelling::setPrice(int64_t price) {
  sellPrice = static_cast<int32_t>(std::clamp<int64_t>(price, 1, INT32_MAX));
  overallPrice = Numbers::ToInt(static_cast<double>(sellPrice) * numNeed);
  if (PriceInput) PriceInput->Set(Str(sellPrice));
}

void GUISelling::EndEdit(const std::string& priceText) { setPrice(Numbers::IntOr0(priceText)); }

void GUISelling::AddPrice() {
  Quorvel.PlayButtonSound(false, "AddPrice");
  if (PriceInput) setPrice(int64_t{Numbers::IntOr0(PriceInput->Text)} + 1);
}

void GUISelling::DecreasePrice() {
  Quorvel.PlayButtonSound(false, "DecreasePrice");
  if (PriceInput) setPrice(int64_t{Numbers::IntOr0(PriceInput->Text)} - 1);
}

void GUISelling::KeepToggle() {
  isKeep = !isKeep;
  Quorvel.PlayButtonSound(true, "KeepToggle");
}

void GUISelling::AcceptSell() {
  if (Clock::RealNow() < heedsFrom_) return;
  Quorvel.PlayButtonSound(true, "AcceptSell");
  const bool isThere = item && item->Item && item->Num >= numNeed && item->Inventory == Played::Inventory();
  if (isThere && sellPrice - priceShouldbe > Chance::Whole(0, priceShouldbe / 2)) {
    Notice("Too Expensive!", "แพงไปนะ!", item->Item->Icon);
    Quorvel.PlayErrorSound();
  } else if (isThere && Quorvel.Player()) {
    sell();
  }
  object().Hide();
}

// A plain piece goes before a forged one.
void GUISelling::sell() {
  CharacterInventory& bag = *item->Inventory;
  const std::string gain = "+" + Numbers::Grouped(overallPrice);
  Notice(gain, gain, Quorvel.MoneyIcon, "", 10);
  PopWord(gain, Quorvel.Player()->object().Position() + Vec3(0, 2), Colors::Yellow, 5);
  bag.RemoveItemByItemKey(item->Item->ItemKey, numNeed);
  bag.AddMoney(overallPrice);
  Quorvel.PlayGiveSound();
}
