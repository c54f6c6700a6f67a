#pragma once
#include <vector>

#include "items/crafting/craft_recipe.h"

// What a job has taken out of the bag. Tools come back when it is done, everything when it is cancelled.
struct TakenItems {
  ItemStack Stack;
  bool IsTool = false;
};

// One job in a station's queue: queued, then building, then perhaps waiting to be collected, then done.
class Crafting {
 public:
  std::string ItemResultKey;
  CraftOffer RecipeInstance;  // none once it is done or cancelled
  Ref<CharacterInventory> PreInventory;
  bool IsBuilding = false;
  int64_t TimeTmp = 0;  // the game second at which it began
  bool IsComplete = false;
  float Process = 0;
  bool DropOnFinish = true, WaitingForPick = false;
  bool IsWaiting = false;  // finished, and not yet collected
  int CraftNum = 1;
  std::vector<TakenItems> ItemsInCrafting;
  Ref<Object> Crafter;
  bool CanGiveEXPChef = false;

  Crafting(CraftOffer offer, Ref<Object> station, Ref<CharacterInventory> inventory, int num)
      : RecipeInstance(std::move(offer)), PreInventory(inventory), CraftNum(num), Crafter(station) {}

  const CraftRecipe* Recipe() const { return RecipeInstance ? RecipeInstance->Recipe.record.get() : nullptr; }
  bool StartBuilding();
  void Cancel();
  void UpdateBuild(bool outdoor);
  bool IsTimeBuildCompleted(bool outdoor) const;
  int64_t GetCompleteTimeTmp(bool outdoor) const;
  void Complete();
  void GetComplete();
  std::vector<std::optional<ItemInNeedChoosed>> GetSelectedOptinalItem(Ref<CharacterInventory> inventory) const;

 private:
  float plainTime() const;
  float endTime(bool outdoor, const char* rainLine) const;
  void handOverResult(const CraftRecipe& recipe) const;
  void handOver(const ItemStack& stack) const;
  void handOver(Ref<ItemData> item, int count) const;
  void rewardChef(const CraftRecipe& recipe) const;
};
using CraftJob = std::shared_ptr<Crafting>;

// Puts a stack into a bag as it is: with its wear, its level, its colour and its rounds; what was worn is put on again.
void GiveBack(CharacterInventory& bag, const ItemStack& stack);
