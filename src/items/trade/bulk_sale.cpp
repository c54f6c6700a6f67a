#include "items/trade/bulk_sale.h"

#include <algorithm>

#include "characters/status/character_status.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/numbers.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/crafting/craft_recipe.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "quests/log/player_quests_manager.h"

namespace {
int32_t askedFor(const std::string& key) {
  return Quorvel.playerQuest ? Quorvel.playerQuest->GetItemKeyNeededCount(key) : 0;
}

// Who carries a hammer wants to build the raft; its wood is no loot.
bool isKeptForRaft(const std::string& key) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  return Ext::Has(Kinds::Get().RaftMaterials, key) && !HasHappened("BUILDBOAT") && bag &&
         bag->CheckItemNumber("HAMMER", 1);
}
}  // namespace

bool BulkSale::IsLoot(const ItemCollector& stack) {
  const CharacterStatus* status = Played::Status();
  if (!stack.Item || !status) return false;
  const std::string& key = stack.Item->ItemKey;
  const bool isFisherman = status->JobIndex == static_cast<int>(JobsName::Fisherman);
  const bool isLoot =
      stack.Item->Type == EquipType::Loot || Quorvel.IsSureSell(key) || (isFisherman && Quorvel.IsFish(key));
  return isLoot && !Quorvel.IsCannotSell(key) && askedFor(key) == 0 && !isKeptForRaft(key);
}

bool BulkSale::IsMeal(const ItemCollector& stack) {
  const Shared<CraftRecipe> recipe =
      Quorvel.crafter ? Quorvel.crafter->FindCraftByItem(stack.Item) : Shared<CraftRecipe>();
  return recipe && recipe->Mode == CraftMode::Cooking;
}

int32_t BulkSale::Spare(const ItemCollector& stack) {
  return stack.Item ? std::max(0, stack.Num - askedFor(stack.Item->ItemKey)) : 0;
}

BulkSale::BulkSale() {
  if (Quorvel.playerQuest) kept_ = Quorvel.playerQuest->SoonAskedFor();
}

void BulkSale::Add(const ItemStack& stack, int32_t num, int32_t price) {
  int& kept = kept_[stack->Item->ItemKey];
  const int stays = std::clamp(num, 0, kept);
  kept -= stays;
  num -= stays;
  if (num > 0) lots_.push_back({stack, num, price});
}

int32_t BulkSale::Number() const {
  int32_t sum = 0;
  for (const Lot& lot : lots_) sum += lot.Num;
  return sum;
}

int32_t BulkSale::Worth() const {
  double sum = 0;
  for (const Lot& lot : lots_) sum += static_cast<double>(lot.Num) * lot.Price;
  return Numbers::ToInt(sum);
}

std::string BulkSale::Listed() const {
  std::string text;
  for (const Lot& lot : lots_) text += Str("<sprite=", lot.Stack->Item->Icon.Path(), ">", lot.Num, "  ");
  const int32_t worth = Worth();
  if (worth > 0) text += Str("<br><color=#A8700A>+", Numbers::Grouped(worth), "</color>");  // a yellow seen on paper
  return text;
}

int32_t BulkSale::Close(CharacterInventory& bag) const {
  const int32_t worth = Worth();
  if (worth <= 0) return 0;
  const Ref<GUIShortcutManager> slots = Quorvel.HUD ? Quorvel.HUD->shortcuts : Ref<GUIShortcutManager>();
  for (const Lot& lot : lots_) {
    const std::string key = lot.Stack->Item->ItemKey;
    if (bag.RemoveItem(lot.Stack, lot.Num) && lot.Stack->Num <= 0 && slots) slots->RemoveShortCut(key);
  }
  bag.AddMoney(worth);
  return worth;
}
