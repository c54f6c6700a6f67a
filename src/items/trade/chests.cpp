#include "items/trade/chests.h"

#include <algorithm>

#include "core/ext/ext.h"
#include "core/travel/player_manager.h"
#include "engine/base/log.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(CopyChest, Component) { FIELDS(FromChest, TargetChest) }
DESCRIBE(CopyItemChest, Component) { FIELDS(KeyEvented, Inventory) }
DESCRIBE(PlacedChest, Component) { METHODS(ApplyKey) }
DESCRIBE(GlobalChestUpgrader, Component) { FIELDS(Inventory, StartCapacity, Junk) }

namespace {
// What one side lost and got is taken from the other and given to it as well.
std::vector<ItemStack> withChanges(std::vector<ItemStack> items, const std::vector<ItemStack>& before,
                                   const std::vector<ItemStack>& after) {
  std::erase_if(items, [&](const ItemStack& one) { return Ext::Has(before, one) && !Ext::Has(after, one); });
  std::ranges::copy_if(after, std::back_inserter(items), [&](const auto& one) { return !Ext::Has(before, one); });
  return items;
}
}  // namespace

void JoinedItems::Keep(CharacterInventory& source, CharacterInventory& mirror) {
  const bool isFirst = changes_ < 0;
  if (!isFirst && source.Items == mirror.Items && changes_ == source.updateCount + mirror.updateCount) return;
  if (isFirst || mirror.Items == last_)
    last_ = source.Items;
  else if (source.Items == last_)
    last_ = mirror.Items;
  else
    last_ = withChanges(source.Items, last_, mirror.Items);
  source.Items = mirror.Items = last_;
  changes_ = ++source.updateCount + ++mirror.updateCount;
}

void CopyChest::frame() {
  if (FromChest && TargetChest)
    joined_.Keep(*FromChest, *TargetChest);
  else
    Log::Info("<color=red>Null</color>");
}

void CopyItemChest::enabled() {
  myInventory = Get<CharacterInventory>();
  joined_ = {};
  frame();
}

// The flags of a character who wakes up here come a moment after the scene.
void CopyItemChest::frame() {
  const bool isJoined = HasHappened(KeyEvented);
  if (isJoined && Inventory && myInventory) joined_.Keep(*Inventory, *myInventory);
}

void PlacedChest::ApplyKey(const std::string& key) {
  if (const Ref<CharacterInventory> content = Get<CharacterInventory>()) content->KeySuffix = "CHEST_" + key;
}

void GlobalChestUpgrader::started() {
  if (!Inventory) Inventory = Get<CharacterInventory>();
}

void GlobalChestUpgrader::frame() {
  if (!Inventory) return;
  Show(Junk, Inventory->SpaceUsed > Inventory->SpaceLimited);
  Inventory->SpaceLimitBase = static_cast<float>(StartCapacity);
}
