#include "items/definitions/item_collector.h"

#include <algorithm>

#include "core/clock/timers.h"
#include "core/ext/record.h"
#include "engine/base/log.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

RECORD(ItemCollector) { FIELDS(Item, Num, Data, DataUpgrade, Ammo, Durability, CooldownInUse, CooldownInUseMax) }

void ValueOf<ItemCollector>::read(ItemCollector& stack, const Data& data, Reading& reading) {
  if (!data.Is(Data::Kind::Text)) return FieldsOf<ItemCollector>().Read(&stack, data, reading);
  stack.Num = 1;
  ValueOf<Ref<ItemData>>::read(stack.Item, data, reading);
}

namespace {
auto additionOf(auto& created, auto& stack) {
  return std::tie(created, stack.CollectedTime, stack.Durability, stack.Data);
}
}  // namespace

ItemCollector::ItemCollector() : CollectedTime(GameNow()), CreatedTime(GameNow()) {}

ItemCollector::ItemCollector(Ref<ItemData> item, const std::string& additionData, float coolDownInUse,
                             float coolDownInUseMax, bool justCollected)
    : Item(item), CooldownInUse(coolDownInUse), CooldownInUseMax(coolDownInUseMax) {
  if (const Record record(additionData, '#'); record.Size() >= 3) record.ReadInto(additionOf(CreatedTime, *this));
  if (CollectedTime == 0 || justCollected) CollectedTime = GameNow();
  if (CreatedTime == 0) CreatedTime = GameNow();
}

std::string ItemCollector::AdditionData() const { return Record::Write(additionOf(CreatedTime, *this), '#'); }
std::string ItemCollector::AdditionDataTransfer() const {
  const int64_t created = CreateTimeSum();
  return Record::Write(additionOf(created, *this), '#');
}
int64_t ItemCollector::CreateTimeSum() const {
  return CreatedTime + Numbers::ToInt64(FreezeMult * static_cast<float>(GameNow() - CollectedTime));
}

std::optional<Color> ItemCollector::UpgradeColor() const {
  const std::string color = DataUpgrade.substr(0, DataUpgrade.find('$'));
  return color.empty() ? std::nullopt : Color::Parse("#" + color);
}

bool ItemCollector::IsSameGroup(const std::string&) const {
  return Item && Inventory && Inventory->IsSameGroup(Item->ItemKey);
}

void ItemCollector::DrainDurability(float drain) {
  if (Item && Item->DurablitiyMax > 0) Durability = std::clamp(Durability + drain, 0.0f, Item->DurablitiyMax);
}
float ItemCollector::GetDurability() const {
  if (!Item) return 0;
  return Item->DurablitiyMax > 0 ? Durability / Item->DurablitiyMax : 1;
}

bool ItemCollector::IsMaximumData() const { return Item && Data >= Item->DataMax; }
bool ItemCollector::AddData(float amount) {
  if (!Item || IsMaximumData()) return false;
  Data += amount;
  return true;
}
bool ItemCollector::fillData() {
  if (!Item) return false;
  Data = Item->DataMax;
  return true;
}
bool ItemCollector::GetUse(float use) {
  if (use > Data) return false;
  Data -= use;
  return true;
}

bool ItemCollector::IsForged() const { return Item && Item->CanUpgrade && Data > 0; }

float ItemCollector::Rounds() const { return Item && Item->IsOwnAmmunition() ? static_cast<float>(Num) : Ammo; }

std::optional<int32_t> ItemCollector::GetPrice(DetailType type) const {
  switch (type) {
    case DetailType::Buying:
    case DetailType::Information:
      return GetBuyPrice();
    case DetailType::Selling:
      return GetSellPrice(true);
    default:
      return std::nullopt;
  }
}

int32_t ItemCollector::GetBuyPrice() const {
  return Inventory ? Prices::Buying(Item, Inventory, Played::Inventory()) : 0;
}

int32_t ItemCollector::GetSellPrice(bool needPeer) const {
  if (!Item) return 0;
  Ref<Object> peer = Inventory ? Inventory->InventoryPeer : nullptr;
  if (const Ref<CharacterInventory> player = Played::Inventory(); player && Inventory && !needPeer)
    peer = player->object();
  const Ref<CharacterInventory> buyer = peer ? peer->Get<CharacterInventory>() : nullptr;
  if (buyer) return Prices::Selling(Item, Inventory, buyer->PriceSellMult);
  if (!peer) Log::Info(Inventory ? "Inventory Peer" : "Inventory", " is <color=red>null</color>");
  return std::max(1, Item->Price / 2);
}

int32_t ItemCollector::GetSellPriceNumber(float sellMult) const { return Prices::Selling(Item, Inventory, sellMult); }
