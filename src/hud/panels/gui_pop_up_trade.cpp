#include <algorithm>
#include <limits>

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/ui/key_focus.h"
#include "hud/panels/gui_pop_up.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_item.h"

// The question how many.

namespace {
constexpr int32_t kAnyNumber = std::numeric_limits<int32_t>::max();

struct TradeKind {
  int index;
  const char* sign;
};
TradeKind kindOf(DetailType type) {
  switch (type) {
    case DetailType::Buying:
      return {0, "+"};
    case DetailType::Selling:
      return {1, "-"};
    case DetailType::OnInventory:
      return {2, "-"};
    case DetailType::GiveToNPC:
    case DetailType::GiveWeapon:
      return {3, "-"};
    case DetailType::Transfer:
      return {4, ""};
    default:
      return {-1, ""};
  }
}

Ref<CharacterInventory> partnerOf(const Ref<CharacterInventory>& peer) {
  return peer && peer->InventoryPeer ? peer->InventoryPeer->Get<CharacterInventory>() : nullptr;
}

}  // namespace

// What comes on its own legs or wheels always fits.
int32_t GUIPopUp::LimitItemGet(Ref<ItemData> item, Ref<CharacterInventory> to) {
  if (!item) return 0;
  if (item->Type == EquipType::NPC || item->Type == EquipType::Bike || item->Type == EquipType::Pet) return kAnyNumber;
  return to ? to->RoomFor(*item) : 0;
}

void GUIPopUp::AskingTrade(std::string_view header, Ref<CharacterInventory> peer, Ref<GUIItem> item, bool ismaximum,
                           std::function<void(int32_t)> callback1, Answer callback2) {
  itemTmp_ = item;
  playGiveSound_ = header == "Give";
  SetText(Header, header);
  limitReceiving(peer);
  write(ismaximum ? startNumber(peer) : 1);
  callBack1NumTmp_ = std::move(callback1);
  callBack2Tmp = std::move(callback2);
  object().Show();
  KeyFocus::Surprise(0.25f);  // as with any question, but many things are moved one after another
  if (itemTmp_) showTrade();
  OnNumberChanged();
}

void GUIPopUp::limitReceiving(const Ref<CharacterInventory>& peer) {
  if (!itemTmp_) return;
  if (const Ref<CharacterInventory> partner = partnerOf(peer); partner && itemTmp_->Item)
    LimitReceive = LimitItemGet(itemTmp_->Item, partner);
  switch (itemTmp_->Type) {
    case DetailType::Buying:
      if (Played::Inventory()) LimitReceive = LimitItemGet(itemTmp_->Item, Played::Inventory());
      break;
    case DetailType::GiveToNPC:
    case DetailType::GiveWeapon:
    case DetailType::Selling:
    case DetailType::OnInventory:
      LimitReceive = -1;
      break;
    default:
      break;
  }
}

// The whole stack, or as much of it as fits into the other side.
int32_t GUIPopUp::startNumber(const Ref<CharacterInventory>& peer) const {
  if (!itemTmp_ || !itemTmp_->Collector) return number();
  const int32_t held = itemTmp_->Collector->Num;
  const Ref<CharacterInventory> partner = partnerOf(peer);
  if (itemTmp_->Type != DetailType::Transfer || !partner) return held;
  return std::min(held, LimitItemGet(itemTmp_->Item, partner));
}

int32_t GUIPopUp::number() const { return NumberText ? Numbers::IntOr0(NumberText->Text) : 0; }

void GUIPopUp::write(int32_t number) {
  if (NumberText) NumberText->Set(Str(number));
}

int32_t GUIPopUp::allowedNumber() {
  const int32_t n = std::clamp(number(), 1, MaximumNumber);
  return itemTmp_ ? limitByTrade(LimitReceive > 0 ? std::min(n, LimitReceive) : n) : n;
}

// While one types, the number stays as it is, but its price is told.
void GUIPopUp::ShowPrice() { allowedNumber(); }

void GUIPopUp::OnNumberChanged() {
  if (!NumberText) return;
  int32_t n = allowedNumber();
  const bool isRefused = LimitReceive == 0;
  if (isRefused) n = 0;
  if (NumberText->Display) NumberText->Display->Tint = isRefused ? Colors::Red : Colors::White;
  write(n);
}

// One after the other: what the shop gives away, what its kind allows, what is there, what can be paid.
int32_t GUIPopUp::limitByTrade(int32_t n) {
  const GUIItem& slot = *itemTmp_;
  itemAsk_ = slot.Item;
  if (ItemDealIcon && itemAsk_) {
    ItemDealIcon->Shown = itemAsk_->Icon;
    ItemDealIcon->object().Show();
  }
  if (!slot.Collector) return n;
  const ItemCollector& stack = *slot.Collector;
  if (stack.Inventory && stack.Inventory->LimitedSell != 0) n = std::min(n, stack.Inventory->LimitedSell);

  const EquipType kind = itemAsk_ ? itemAsk_->Type : EquipType::None;
  const int32_t most = kind == EquipType::NPC ? 7 : kind == EquipType::Bike || kind == EquipType::Pet ? 1 : kAnyNumber;
  if (n > most) {
    Log::Info("Limit Sell of <color=yellow>", NameOf(kind), "</color> to <color=yellow>", most, "</color>");
    n = most;
  }

  std::string price = "N/A";
  if (slot.Type == DetailType::Buying) {
    const int32_t unit = stack.GetBuyPrice();
    const Ref<CharacterInventory> bag = Played::Inventory();
    if (bag && unit > 0 && int64_t{unit} * n > bag->Money) n = bag->Money / unit;
    price = Prices::Shown(int64_t{unit} * n);
  } else {
    if (slot.Type == DetailType::OnInventory || slot.Type == DetailType::Transfer ||
        slot.Type == DetailType::GiveToNPC || slot.Type == DetailType::Selling)
      n = std::min(n, stack.Num);
    if (slot.Type == DetailType::Selling) price = Prices::Shown(int64_t{stack.GetSellPrice(true)} * n);
  }
  SetText(Price, price);
  return n;
}

// A press beyond the end still ticks when it has moved the number.
void GUIPopUp::AddNumber(int32_t adding) {
  if (!NumberText) return;
  lastNum_ = number();
  int32_t n = Numbers::ToInt(static_cast<double>(lastNum_) + adding);
  bool isCapped = false;
  if (itemTmp_ && itemTmp_->Type == DetailType::Selling) {
    if (itemTmp_->Collector && n > itemTmp_->Collector->Num) {
      lastNum_ = n;
      n = itemTmp_->Collector->Num;
      isCapped = true;
    }
  } else if (itemTmp_ && LimitReceive != -1 && n > LimitReceive) {
    lastNum_ = n = LimitReceive;
    isCapped = true;
  }
  write(n);
  OnNumberChanged();
  if (number() == lastNum_ - isCapped || buttonDelay_ > 0) return;
  constexpr float kTickPause = 0.2f;
  Quorvel.PlayTickSound(true);
  buttonDelay_ = kTickPause;
}

void GUIPopUp::showTrade() {
  const TradeKind kind = kindOf(itemTmp_->Type);
  if (kind.index < 0) return;
  NumberType = kind.index;
  const auto index = static_cast<size_t>(NumberType);
  for (size_t i = 0; i < TypeTitles.size(); ++i) Show(TypeTitles[i], i == index);
  Show(PriceRow, itemTmp_->Type == DetailType::Buying || itemTmp_->Type == DetailType::Selling);
  if (TypeItemDeal && index < TypeIcon.size()) TypeItemDeal->Shown = TypeIcon[index];
  if (itemAsk_) SetText(ItemDealName, Str(kind.sign, IsEnglish() ? itemAsk_->NameENG : itemAsk_->Name));
}
