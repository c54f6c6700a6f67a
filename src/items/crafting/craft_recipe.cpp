#include "items/crafting/craft_recipe.h"

#include <algorithm>
#include <climits>
#include <deque>

#include "engine/base/numbers.h"
#include "engine/base/texts.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

ENUM(CraftMode, Crafting, Cooking, Reparing)

RECORD(CraftRecipe) {
  FIELDS(ItemResult, IntRequired, StrRequired, AgiRequired, OptionalResults, NumResult, ItemNeeds, Price, TimeBuild,
         ItemKey, LevelRequire, AbilityKey, Mode)
}

DESCRIBE(CraftingManager, Component) { FIELDS(Recipes) }

// --- one need

void ValueOf<ItemInNeed>::read(ItemInNeed& need, const Data& data, Reading& reading) {
  static std::deque<Data> paths;  // names are looked up after the whole file has been read
  constexpr std::string_view kTool = "tool ";
  need.RemoveAfterUsed = !data.text.starts_with(kTool);
  const std::vector<std::string> parts = Texts::Split(data.text.substr(need.RemoveAfterUsed ? 0 : kTool.size()), ':');
  const int count = parts.size() > 1 ? Numbers::IntOr0(parts[1]) : 1;
  if (data.text.empty() || count < 1) return reading.Fail(data, R"(a need like "WOOD:4", "PORK/MEAT:1" or "tool POT")");
  for (const std::string& key : Texts::Split(parts[0], '/')) {
    const ItemStack alternative = need.Optional.emplace_back(std::make_shared<ItemCollector>());
    alternative->Num = count;
    paths.push_back(Data::Of("Items/" + key));
    paths.back().line = data.line;
    ValueOf<Ref<ItemData>>::read(alternative->Item, paths.back(), reading);
  }
}

ItemStack ItemInNeed::Chosen() const {
  return UsedIndex >= 0 && UsedIndex < std::ssize(Optional) ? Optional[UsedIndex] : nullptr;
}

int64_t ItemInNeed::CountFor(const ItemCollector& alternative, int num) const {
  return static_cast<int64_t>(alternative.Num) * (RemoveAfterUsed ? num : 1);
}

// In all its stacks: of what doesn't stack, each piece has its own.
static int32_t countIn(const CharacterInventory& bag, const Ref<ItemData>& item) {
  return item ? bag.GetItemNumber(item->ItemKey) : 0;
}

static ItemStack firstHeld(const ItemInNeed& need, const Ref<CharacterInventory>& bag, int num) {
  for (const ItemStack& alternative : need.Optional)
    if (bag && countIn(*bag, alternative->Item) >= static_cast<int64_t>(alternative->Num) * num) return alternative;
  return nullptr;
}

// --- a recipe

std::vector<std::optional<ItemInNeedChoosed>> CraftRecipe::GetSelectedOptinalItem(Bag inventory, int num) const {
  std::vector<std::optional<ItemInNeedChoosed>> selected;
  std::map<const ItemData*, int64_t> asked;  // two slots may want the same thing
  for (const ItemInNeed& need : ItemNeeds) {
    std::optional<ItemInNeedChoosed>& slot = selected.emplace_back();
    const ItemStack chosen = need.Chosen();
    if (!inventory || !chosen || !chosen->Item) continue;
    const int64_t count = need.CountFor(*chosen, num);
    if (countIn(*inventory, chosen->Item) < (asked[chosen->Item.get()] += count)) continue;
    slot.emplace().RemoveAfterUse = need.RemoveAfterUsed;
    inventory->GetItemSlot(chosen->Item, static_cast<int32_t>(count), *slot);
  }
  return selected;
}

bool CraftRecipe::IsCanBuild(Bag inventory, int num) const {
  return inventory && ItemResult &&
         std::ranges::all_of(GetSelectedOptinalItem(inventory, num), [](const auto& slot) { return bool(slot); });
}

int CraftRecipe::GetMaximumUseableOptinalItem(const ItemInNeed& need, int index, Bag inventory) {
  if (!inventory || index < 0 || index >= std::ssize(need.Optional)) return 0;
  const ItemCollector& alternative = *need.Optional[index];
  if (alternative.Num <= 0 || !need.RemoveAfterUsed) return INT_MAX;
  return countIn(*inventory, alternative.Item) / alternative.Num;
}

int CraftRecipe::GetMaximumCraftable(Bag inventory) const {
  int most = INT_MAX;
  for (const ItemInNeed& need : ItemNeeds)
    most = std::min(most, GetMaximumUseableOptinalItem(need, need.UsedIndex, inventory));
  return most;
}

int CraftRecipe::GetUseableOptinalItem(const ItemInNeed& need, Bag inventory, int num) {
  const ItemStack held = firstHeld(need, inventory, num);
  return held ? static_cast<int>(std::ranges::find(need.Optional, held) - need.Optional.begin()) : 0;
}

int CraftRecipe::GetUseableOptinalItem(Bag inventory, int num) const {
  return ItemNeeds.empty() ? -1 : GetUseableOptinalItem(ItemNeeds.front(), inventory, num);
}

std::vector<ItemStack> CraftRecipe::GetAllOptinalItem(Bag inventory, int num) const {
  std::vector<ItemStack> held;
  for (const ItemInNeed& need : ItemNeeds) held.push_back(firstHeld(need, inventory, num));
  return held;
}

float CraftRecipe::FoodTimeFactor() const {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !ItemResult || ItemResult->Type != EquipType::Eatable) return 1;
  const float skill = bag->SkilledValue.SkillFoodCraftTimeDecreasePercent;
  return skill == 0 ? 1 : skill;
}

// --- the book

void CraftingManager::created() {
  int id = 0;
  for (const Shared<CraftRecipe>& recipe : Recipes) {
    recipe->ID = id++;
    if (recipe->ItemKey.empty() && recipe->ItemResult) recipe->ItemKey = recipe->ItemResult->ItemKey;
  }
}

Shared<CraftRecipe> CraftingManager::FindCraftByID(int id) const {
  return id >= 0 && id < std::ssize(Recipes) ? Recipes[id] : Shared<CraftRecipe>();
}

Shared<CraftRecipe> CraftingManager::FindCraftByKey(std::string_view key) const {
  for (const Shared<CraftRecipe>& recipe : Recipes)
    if (recipe->ItemKey == key) return recipe;
  return {};
}

Shared<CraftRecipe> CraftingManager::FindCraftByItem(Ref<ItemData> item) const {
  for (const Shared<CraftRecipe>& recipe : Recipes)
    if (item && recipe->ItemResult && recipe->ItemResult->ItemKey == item->ItemKey) return recipe;
  return {};
}

std::string CraftingManager::GetCraftKeyByID(const std::string& text) const {
  const Shared<CraftRecipe> recipe = FindCraftByID(Numbers::IntOr0(text));
  return recipe ? recipe->ItemKey : text;
}
