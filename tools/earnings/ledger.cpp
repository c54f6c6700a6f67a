#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "day.h"
#include "engine/data/templates.h"
#include "items/definitions/item_data.h"
#include "items/definitions/prices.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "items/trade/shops.h"
#include "npcs/character/npc_belongings.h"

// The scales of the market take the harvest for more than the shops do.
double Worth::Sold(const std::string& key) {
  const Ref<ItemData> item = Quorvel.itemManager->GetItemDataByItemKey(key);
  static const float scales = Templates::Load<GlobalSell>("Stations/Wholesale")->SellPriceMult;
  const float share = key == "PALM" ? 1 : Facade::IsFarmProduct(item) ? scales : 0.5f;
  return Prices::Selling(item, {}, share);
}

bool Worth::IsOnAShelf(const std::string& key) {
  for (const Ref<NPCInventory>& shop : Templates::All<NPCInventory>("Shops"))
    for (const ItemStack& stack : shop->Items)
      if (stack && stack->Item && stack->Item->ItemKey == key) return true;
  return false;
}
double Worth::Bought(const std::string& key) {
  return IsOnAShelf(key) ? Prices::Buying(Quorvel.itemManager->GetItemDataByItemKey(key), {}, {}) : Sold(key);
}

std::map<std::string, int32_t> Ledger::count() {
  std::map<std::string, int32_t> counts;
  for (const ItemStack& stack : Quorvel.Player()->Inventory->Items)
    if (stack && stack->Item && stack->Item->Type != EquipType::Skill) counts[stack->Item->ItemKey] += stack->Num;
  return counts;
}

void Ledger::Open() {
  had_ = count();
  money_ = Quorvel.Player()->Inventory->Money;
  lastExperience_ = Quorvel.Player()->Status.EXP;
  lastMost_ = Quorvel.Player()->Status.EXPMax;
  experience_ = 0;
}

void Ledger::Watch() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  const float gained = player->Status.EXP - lastExperience_;
  experience_ += gained < 0 ? gained + lastMost_ : gained;  // a new level begins at nothing
  lastExperience_ = player->Status.EXP;
  lastMost_ = player->Status.EXPMax;
}

void Ledger::CloseInto(Takings& day) const {
  std::map<std::string, int32_t> changes = count();
  for (const auto& [key, number] : had_) changes[key] -= number;
  for (const auto& [key, number] : changes) {
    if (number == 0) continue;
    const double sum = number > 0 ? number * Worth::Sold(key) : number * Worth::Bought(key);
    (number > 0 ? day.Earned : day.Spent) += std::abs(sum);
    day.Goods.push_back(Str(number, ' ', key, "  ", Numbers::ToInt(sum)));
  }
  const int32_t money = Quorvel.Player()->Inventory->Money - money_;
  (money > 0 ? day.Earned : day.Spent) += std::abs(money);
  day.Experience = experience_;
}
