#include <algorithm>

#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/item_manager.h"

// The texts in which an inventory is saved.

// A record of the items text. `stack` is one, or what arrives to become one.
static auto storedStack(auto& key, auto& num, auto& addition, auto& stack) {
  return std::tie(key, num, stack.Data, stack.CooldownInUse, stack.CooldownInUseMax, stack.Ammo, addition,
                  stack.DataUpgrade);
}

std::string CharacterInventory::GetDataText() const {
  std::string text;
  for (const ItemStack& stack : Items) {
    if (!stack || !stack->Item) continue;
    const std::string addition = stack->AdditionData();
    text += Record::Write(storedStack(stack->Item->ItemKey, stack->Num, addition, *stack), ',') + '|';
  }
  return text;
}

void CharacterInventory::ApplyDataText(const std::string& datatext) {
  restored_.clear();
  if (datatext.empty() || !Quorvel.itemManager) return;
  for (const Record& record : Record::AllIn(datatext, '|', ',')) restored_.push_back(readRecord(record));
  lastestUpdateCount = updateCount;
  ClearBannedItems();
}

// None for a record that is cut short, and for things that no longer exist.
ItemStack CharacterInventory::readRecord(const Record& record) {
  if (record.Size() <= 3) return nullptr;
  std::string key;
  int32_t num = 0;
  Arriving arriving{.CooldownInUseMax = 0};
  record.ReadInto(storedStack(key, num, arriving.AdditionData, arriving));
  arriving.Data = std::clamp(*arriving.Data, -1e5f, 1e5f);
  if (record.Size() == 7)  // saves from before the addition data
    arriving.DataUpgrade = std::exchange(arriving.AdditionData, "");
  if (!Quorvel.IsUpperChar(key)) key = Quorvel.GetKeyInsteadOfItemKey(key, Quorvel.itemManager);
  const Ref<ItemData> item = Quorvel.itemManager->GetItemDataByItemKey(key);
  if (item && item->IsOwnAmmunition() && num < 1000)  // older saves hold one in the hand, loaded with another
    num += Numbers::ToInt(std::clamp(std::exchange(arriving.Ammo, 0.0f), 0.0f, item->AmmoMax));
  return restore(item, num, arriving);
}

bool CharacterInventory::AddItemByItemDataOnLoad(Ref<ItemData> item, int32_t num, int32_t ammo, float data,
                                                 const std::string& additionData, float cooldown, float cooldownMax,
                                                 const std::string& dataUpgrade) {
  return restore(item, num, {additionData, dataUpgrade, static_cast<float>(ammo), cooldown, cooldownMax, data}) !=
         nullptr;
}

ItemStack CharacterInventory::restore(Ref<ItemData> item, int32_t num, Arriving arriving) {
  if (!Quorvel.itemManager || !item || num <= 0) return nullptr;
  arriving.JustCollected = arriving.AdditionData.empty();
  // A damaged text must not fill the memory, or overflow a sum.
  constexpr int32_t kMostSingles = 999, kMostStacked = 999'999;
  return store(item, std::min(num, item->Stack ? kMostStacked : kMostSingles), arriving);
}

// For each slot the place, among the written records, of what is worn there.
std::string CharacterInventory::GetEquipDataText() const {
  std::string text;
  for (const Ref<ItemEquip>& slot : ItemEquipment) {
    int32_t place = -1, record = 0;
    for (const ItemStack& stack : Items) {
      if (!stack || !stack->Item) continue;
      if (slot && stack == slot->Collector) place = record;
      ++record;
    }
    text += Str(place, ',');
  }
  return text;
}

void CharacterInventory::LoadEnquip(const std::string& datatext) {
  UpdateEquip();
  const std::vector<ItemStack>& records = restored_.empty() ? Items : restored_;
  for (const std::string& value : Texts::Split(datatext, ',')) {
    const int32_t place = value.empty() ? -1 : Numbers::IntOr0(value);
    if (place < 0 || place >= static_cast<int32_t>(records.size())) continue;
    const ItemStack stack = records[static_cast<size_t>(place)];
    const bool isHeld = stack && stack->Item && Ext::Has(Items, stack);
    if (isHeld) wear(stack);
  }
  restored_.clear();
  lastestUpdateCount = updateCount;
}
