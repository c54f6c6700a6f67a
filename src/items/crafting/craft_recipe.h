#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/definitions/item_collector.h"
#include "items/inventory/item_in_need.h"

class CharacterInventory;
class ItemData;

enum class CraftMode { Crafting, Cooking, Reparing };

// One ingredient or tool of a recipe, for which several things may do. In data "WOOD:4", "PORK/CHICKEN:1", "tool POT".
struct ItemInNeed {
  std::vector<ItemStack> Optional;  // each with its count for one piece of work
  bool RemoveAfterUsed = true;      // false: a tool, which comes back
  int UsedIndex = 0;                // the player's choice, the same at every station

  ItemStack Chosen() const;
  int64_t CountFor(const ItemCollector& alternative, int num) const;
};
template <>
struct ValueOf<ItemInNeed> {
  static void read(ItemInNeed& need, const Data& data, Reading& reading);
};

// What something is made of, what that costs, and how long it takes.
struct CraftRecipe {
  Ref<ItemData> ItemResult;
  int IntRequired = 0, StrRequired = 0, AgiRequired = 0;
  std::vector<ItemStack> OptionalResults;  // what is left over
  int NumResult = 1;
  std::vector<ItemInNeed> ItemNeeds;
  int Price = 0;
  float TimeBuild = 3;  // game seconds
  int ID = 0;           // its place among all recipes
  std::string ItemKey;  // its name in saves; else the key of what it makes
  int LevelRequire = 1;
  std::string AbilityKey;
  CraftMode Mode = CraftMode::Crafting;

  using Bag = Ref<CharacterInventory>;
  std::vector<std::optional<ItemInNeedChoosed>> GetSelectedOptinalItem(Bag inventory, int num) const;
  bool IsCanBuild(Bag inventory, int num) const;
  static int GetMaximumUseableOptinalItem(const ItemInNeed& need, int index, Bag inventory);
  int GetMaximumCraftable(Bag inventory) const;
  static int GetUseableOptinalItem(const ItemInNeed& need, Bag inventory, int num);
  int GetUseableOptinalItem(Bag inventory, int num) const;
  std::vector<ItemStack> GetAllOptinalItem(Bag inventory, int num) const;
  float FoodTimeFactor() const;  // a cook is quicker with food
};

// A recipe as one station offers it.
struct CraftRecipeInstance {
  Shared<CraftRecipe> Recipe;  // none when nothing makes the item
  int CraftNum = 0;            // how many were ordered last
  ItemStack ItemReference;     // what was handed in for repair...
  std::string ID;              // ... and its ticket
};
using CraftOffer = std::shared_ptr<CraftRecipeInstance>;

// The book of all recipes, on the game root.
class CraftingManager : public Component {
 public:
  std::vector<Shared<CraftRecipe>> Recipes;

  Shared<CraftRecipe> FindCraftByID(int id) const;
  Shared<CraftRecipe> FindCraftByKey(std::string_view key) const;
  Shared<CraftRecipe> FindCraftByItem(Ref<ItemData> item) const;
  std::string GetCraftKeyByID(const std::string& text) const;  // old saves name recipes by number

  void created() override;
};
