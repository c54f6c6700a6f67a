#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_in_need.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "persistence/game/character_manager.h"
#include "quests/log/player_quests_manager.h"

namespace {
constexpr int32_t kMostPieces = 999999999;

std::string freshAddition(const ItemData& item) {
  const int64_t now = GameNow();
  return Str(now, '#', now, '#', Numbers::Shortest(item.DurablitiyMax), '#');
}

bool hasKey(const ItemStack& stack, const std::string& key) {
  return stack && stack->Item && stack->Item->ItemKey == key;
}
}  // namespace

// --- the ways in and out that all others use

// Stackable things share one stack, all others lie there one by one.
ItemStack CharacterInventory::store(Ref<ItemData> item, int32_t num, const Arriving& arriving) {
  if (item->Stack)
    if (ItemStack present = GetCollector(item->ItemKey)) {
      present->Num = static_cast<int32_t>(std::min<int64_t>(kMostPieces, static_cast<int64_t>(present->Num) + num));
      if (arriving.RenewsPresent) {
        present->Data = arriving.Data.value_or(0);
        present->DataUpgrade = arriving.DataUpgrade;
      }
      return present;
    }
  const std::string addition = arriving.AdditionData.empty() ? freshAddition(*item) : arriving.AdditionData;
  ItemStack last;
  for (int32_t i = 0; i < (item->Stack ? 1 : num); ++i) {
    last = std::make_shared<ItemCollector>(item, addition, arriving.CooldownInUse, arriving.CooldownInUseMax,
                                           arriving.JustCollected);
    last->Num = item->Stack ? num : 1;
    last->Ammo = arriving.Ammo;
    last->DataUpgrade = arriving.DataUpgrade;
    if (arriving.Data) last->Data = *arriving.Data;
    last->Inventory = this;
    last->SlotID = static_cast<int32_t>(Items.size());
    Items.push_back(last);
  }
  return last;
}

// A stack that is used up loses its item and leaves the list and the body.
int32_t CharacterInventory::take(const ItemStack& collector, int32_t num) {
  ++updateCount;
  if (!collector || num <= 0 || !Ext::Has(Items, collector)) return 0;
  const int32_t taken = std::min(num, collector->Num);
  if (taken == collector->Num) unload(*collector);
  collector->Num -= taken;
  if (collector->Num > 0) return taken;
  std::erase(Items, collector);
  UnEquipItem(collector);
  collector->Item = {};
  return taken;
}

// All of that kind in the order in which they are given away: plain pieces before forged ones, what is worn last.
std::vector<ItemStack> CharacterInventory::leastMissed(const std::string& key) const {
  std::vector<ItemStack> stacks;
  for (const ItemStack& stack : Items)
    if (hasKey(stack, key) && stack->Num > 0) stacks.push_back(stack);
  if (stacks.size() > 1)
    std::ranges::stable_sort(stacks, {}, [this](const ItemStack& stack) {
      return std::pair(bool(slotHolding(stack)), stack->IsForged() ? stack->Data : 0);
    });
  return stacks;
}

ItemStack CharacterInventory::firstWith(Ref<ItemData> item) const {
  for (const ItemStack& stack : Items)
    if (stack && stack->Item == item) return stack;
  return nullptr;
}

// --- adding

bool CharacterInventory::AddItemByItemData(Ref<ItemData> item, int32_t num, const std::string& additionData,
                                           const ItemStack& oldCollector, bool textAction) {
  if (!Quorvel.itemManager || !item || num <= 0) return false;
  if (Quorvel.playerQuest) Quorvel.playerQuest->AddItemKey(item->ItemKey);
  if (item->Type == EquipType::Hair) {
    wearHair(item);
    return true;
  }
  if (item->ItemKey == "EGG") Quorvel.AddScore("egg", 1);
  if (item->ItemKey == "MILK") Quorvel.AddScore("milk", 1);
  announceArrival(item, num, textAction);
  Arriving arriving{.AdditionData = additionData};
  if (oldCollector) {
    arriving.Ammo = oldCollector->Ammo;
    arriving.DataUpgrade = oldCollector->DataUpgrade;
  }
  UseIfBetter(store(item, num, arriving));
  return true;
}

bool CharacterInventory::AddItemByItemDataWithUpgraded(Ref<ItemData> item, int32_t num, const std::string& additionData,
                                                       const std::string& upgradedData, float data, bool textAction) {
  if (!Quorvel.itemManager || !item || num <= 0) return false;
  announceArrival(item, num, textAction);
  UseIfBetter(store(item, num,
                    {.AdditionData = additionData, .DataUpgrade = upgradedData, .Data = data, .RenewsPresent = true}));
  return true;
}

// What the player sees and hears of it.
void CharacterInventory::announceArrival(Ref<ItemData> item, int32_t num, bool textAction) {
  if (item->Mod.UseType == DoActionType::Spawner) {
    Log::Info("Start Trap Cooldown by Pick <color=yellow>", item->Name, "</color>");
    CooldownSpawnThingTmp = 2;
  }
  if (item->Type != EquipType::Skill && textAction && isPlayers())
    Notice("+" + item->NameNow(), "+" + item->NameNow(), item->Icon, item->ItemKey, 3, false);
  Quorvel.ClearOption();
  if (ShowAction) Quorvel.AddActionTextTarget(item, num, object(), {0, 1.5f, 0}, 3, textAction);
  ++updateCount;
  const bool own = !item->AttachedSound.empty();
  if (own || character) PlayOneOf(own ? item->AttachedSound : character->PickedUpSound, object().Position());
}

void CharacterInventory::ApplyStarterItem() {
  for (const ItemStack& start : std::vector<ItemStack>(StarterItem))
    if (start) AddItemByItemData(start->Item, start->Num);
}

// --- removing

bool CharacterInventory::RemoveItem(const ItemStack& collector, int32_t num) {
  if (take(collector, num) == 0) {
    Log::Info("Cannot <color=red>remove</color> ", collector ? collector->SlotID : -1);
    return false;
  }
  object().SendUpward("OnRemoveItem");
  return true;
}

bool CharacterInventory::RemoveItemByItemData(Ref<ItemData> itemData, int32_t num) {
  const std::vector<ItemStack> stacks = itemData ? leastMissed(itemData->ItemKey) : std::vector<ItemStack>();
  return !stacks.empty() && stacks[0]->Num >= num && take(stacks[0], num) == num;
}

bool CharacterInventory::RemoveItemData(Ref<ItemData> itemData, int32_t num) {
  return RemoveItemByItemData(itemData, num);
}

void CharacterInventory::RemoveItemByItemKey(const std::string& key, int32_t num) {
  for (const ItemStack& stack : leastMissed(key)) {
    if (num <= 0) return;
    num -= take(stack, num);
  }
}

void CharacterInventory::Clear() {
  for (const ItemStack& stack : std::vector<ItemStack>(Items)) UnEquipItem(stack);
  Items.clear();
  ++updateCount;
}

void CharacterInventory::PopOutAllItem() {
  for (const ItemStack& stack : std::vector<ItemStack>(Items))
    if (stack) unload(*stack);
  const std::vector<ItemStack> all = std::move(Items);
  Items.clear();
  ++updateCount;
  for (const ItemStack& stack : all) {
    if (!stack) continue;
    UnEquipItem(stack);
    if (Quorvel.itemManager && stack->Item)
      Quorvel.itemManager->dropItemByUpgradedData(stack->Item, stack->Num, true, true, stack->AdditionData(),
                                                  stack->DataUpgrade, true, object().Position(),
                                                  ItemManager::kUntilPickedUp, stack->Data, {3, 3}, false);
  }
}

// --- counting and finding

int32_t CharacterInventory::GetItemNumber(Ref<ItemData> item) const {
  const ItemStack stack = item ? firstWith(item) : nullptr;
  return stack ? stack->Num : 0;
}

int32_t CharacterInventory::GetItemNumber(const std::string& itemKey) const {
  int32_t sum = 0;
  for (const ItemStack& stack : Items)
    if (hasKey(stack, itemKey)) sum += stack->Num;
  return sum;
}

bool CharacterInventory::CheckItemNumber(Ref<ItemData> item, int32_t num) const { return GetItemNumber(item) >= num; }

bool CharacterInventory::CheckItemNumber(const std::string& itemKey, int32_t num) const {
  return std::ranges::any_of(Items,
                             [&](const ItemStack& stack) { return hasKey(stack, itemKey) && stack->Num >= num; });
}

ItemStack CharacterInventory::GetCollector(const std::string& key) const {
  for (const ItemStack& stack : Items)
    if (hasKey(stack, key)) return stack;
  return nullptr;
}

ItemStack CharacterInventory::GetBest(const std::string& key) const {
  const std::vector<ItemStack> stacks = leastMissed(key);
  return stacks.empty() ? nullptr : stacks.back();
}

ItemStack CharacterInventory::GetItemCollector(int32_t slotID) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  return bag && slotID >= 0 && slotID < std::ssize(bag->Items) ? bag->Items[slotID] : nullptr;
}

std::vector<ItemStack> CharacterInventory::GetBrokenItem() const {
  std::vector<ItemStack> worn = Items;
  std::erase_if(worn, [](const ItemStack& stack) { return !stack || !stack->Item || stack->GetDurability() >= 0.99f; });
  return worn;
}

Ref<ItemData> CharacterInventory::GetItemData(const std::string& key) const {
  const ItemStack stack = GetCollector(key);
  return stack ? stack->Item : nullptr;
}

bool CharacterInventory::IsHasItem(const std::string& key) const {
  if (!GetCollector(key)) return false;
  Log::Info("<color=yellow>", OwnerName(), "</color> have <color=#00ff33>", key, "</color>");
  return true;
}

ItemStack CharacterInventory::GetItemSlot(Ref<ItemData> item) const {
  return item ? GetCollector(item->ItemKey) : nullptr;
}

void CharacterInventory::GetItemSlot(Ref<ItemData> item, int32_t need, ItemInNeedChoosed& itemNeed) const {
  itemNeed.Collector.clear();
  itemNeed.Num.clear();
  if (!item) return;
  for (const ItemStack& stack : leastMissed(item->ItemKey)) {
    if (need <= 0) return;
    const int32_t taken = std::min(need, stack->Num);
    itemNeed.Collector.push_back(stack);
    itemNeed.Num.push_back(taken);
    need -= taken;
  }
}

// --- room

int32_t CharacterInventory::RoomFor(const ItemData& item) const {
  if (item.SpaceUsed <= 0) return kMostPieces;
  float free = SpaceLimited;
  for (const ItemStack& stack : Items)
    if (stack && stack->Item) free -= stack->Item->SpaceUsed * static_cast<float>(stack->Num);
  constexpr float kRounding = 0.01f;  // costs no piece that just fits
  return Numbers::ToInt(std::max(0.0f, free) / item.SpaceUsed + kRounding);
}

bool CharacterInventory::IsFreeSpace(Ref<ItemData> item, int32_t num) const {
  return item && num > 0 && num <= RoomFor(*item);
}

float CharacterInventory::GetSpaceUsing() const {
  float used = 0;
  for (const ItemStack& stack : Items)
    if (stack && stack->Item && !IsEquiped(stack->Item))
      used += stack->Item->SpaceUsed * static_cast<float>(stack->Num);
  return used;
}

void CharacterInventory::WillDropNotEquipped() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!Quorvel.IsPlaying || !player || !player->IsAlive || FullSpaceLimited <= 0 || SpaceUsed <= FullSpaceLimited)
    return;
  for (const ItemStack& stack : std::vector<ItemStack>(Items)) {
    if (stack && stack->Item && !IsEquiped(stack->Item)) DropItem(stack, 1);
    if (GetSpaceUsing() <= FullSpaceLimited) return;
  }
}

// --- what it refuses

bool CharacterInventory::IsItemBanned(const std::string& key) const {
  const bool banned =
      std::ranges::any_of(BannedItems, [&](const Ref<ItemData>& item) { return item && item->ItemKey == key; });
  if (banned) Log::Info(key, " has been <color=red>Banned</color>");
  return banned;
}

void CharacterInventory::ClearBannedItems() {
  for (const ItemStack& stack : std::vector<ItemStack>(Items)) {
    if (stack && stack->Item && !IsItemBanned(stack->Item->ItemKey)) continue;
    if (stack && stack->Item)
      Log::Info(OwnerName(), " <color=red>Banned</color> <color=yellow>", stack->Item->ItemKey, "</color>");
    UnEquipItem(stack);
    Items.erase(std::ranges::find(Items, stack));
  }
}

// --- its owner

bool CharacterInventory::isPlayers() const { return Played::Inventory() == Ref<const CharacterInventory>(this); }

const std::string& CharacterInventory::OwnerName() const {
  return IsEnglish() && !OwnerNameTextEng.empty() ? OwnerNameTextEng : OwnerNameText;
}

void CharacterInventory::ApplyUID(const std::string& uid) { KeySuffix = "INV_" + uid; }

void CharacterInventory::PermaDeathing(const std::string& uid) {
  Quorvel.IsPermadeadting = true;
  Log::Info("<color=red>Permadeathed!!!</color>");
  if (Quorvel.character) Quorvel.character->PermaDeath(uid);
}

bool CharacterInventory::HasChanged() {
  const bool changed = updateCount != lastestUpdateCount;
  lastestUpdateCount = updateCount;
  return changed;
}
