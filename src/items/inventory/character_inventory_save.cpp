#include <algorithm>

#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/item_manager.h"

// The texts in which an inventory is saved. A record of the items text:
//   key , number , data , cooldown , full cooldown , ammunition , addition data , upgrade colour |

std::string CharacterInventory::GetDataText() const {
  std::string text;
  for (const ItemStack& stack : Items) {
    if (!stack || !stack->Item) continue;
    text += Str(stack->Item->ItemKey, ',', stack->Num, ',', Numbers::Shortest(stack->Data), ',',
                Numbers::Shortest(stack->CooldownInUse), ',', Numbers::Shortest(stack->CooldownInUseMax), ',',
                Numbers::Shortest(stack->Ammo), ',', stack->AdditionData(), ',', stack->DataUpgrade, '|');
  }
  return text;
}

void CharacterInventory::ApplyDataText(const std::string& datatext) {
  restored_.clear();
  if (datatext.empty() || !Quorvel.itemManager) return;
  for (const std::string& record : Texts::Split(datatext, '|'))
    if (!record.empty()) restored_.push_back(readRecord(record));
  lastestUpdateCount = updateCount;
  ClearBannedItems();
}

// None for a record that is cut short, and for things that no longer exist.
ItemStack CharacterInventory::readRecord(const std::string& record) {
  const std::vector<std::string> fields = Texts::Split(record, ',');
  if (fields.size() <= 3) return nullptr;
  const std::string key =
      Quorvel.IsUpperChar(fields[0]) ? fields[0] : Quorvel.GetKeyInsteadOfItemKey(fields[0], Quorvel.itemManager);
  const Ref<ItemData> item = Quorvel.itemManager->GetItemDataByItemKey(key);
  const int32_t num = Numbers::IntOr0(fields[1]);
  if (!item || num <= 0) return nullptr;

  const auto number = [&](size_t i) { return i < fields.size() ? Numbers::FloatOr0(fields[i]) : 0; };
  const bool old = fields.size() == 7;  // saves from before the addition data
  Arriving arriving;
  arriving.Data = number(2);
  arriving.CooldownInUse = number(3);
  arriving.CooldownInUseMax = number(4);
  arriving.Ammo = number(5);
  arriving.DataUpgrade = fields.size() >= 8 ? fields[7] : old ? fields[6] : "";
  arriving.AdditionData = fields.size() >= 8 ? fields[6] : "";
  arriving.JustCollected = arriving.AdditionData.empty();
  constexpr int32_t kMostSingles = 999;  // a damaged text must not fill the memory
  return store(item, item->Stack ? num : std::min(num, kMostSingles), arriving);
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
