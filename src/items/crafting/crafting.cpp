#include "items/crafting/crafting.h"

#include "characters/player/player_character.h"
#include "core/clock/game_world.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"

void GiveBack(CharacterInventory& bag, const ItemStack& stack) {
  if (!stack || !bag.AddItemByItemData(stack->Item, stack->Num, stack->AdditionDataTransfer(), stack)) return;
  if (stack->Used && !bag.GetItemEquipByType(stack->Item->Type))
    bag.EquipItem(stack->Item->Stack ? bag.GetCollector(stack->Item->ItemKey) : bag.Items.back(), false);
}

std::vector<std::optional<ItemInNeedChoosed>> Crafting::GetSelectedOptinalItem(
    Ref<CharacterInventory> inventory) const {
  if (!Recipe()) return {};
  return Recipe()->GetSelectedOptinalItem(inventory, CraftNum);
}

// --- time

float Crafting::plainTime() const { return Recipe()->TimeBuild * static_cast<float>(CraftNum); }

float Crafting::endTime(bool outdoor, const char* rainLine) const {
  constexpr float kInRain = 1000;
  float factor = Recipe()->FoodTimeFactor();
  if (const Ref<CharacterInventory> bag = Played::Inventory(); bag && bag->FoodCraftSpeed != 0)
    factor /= bag->FoodCraftSpeed;
  const float end = static_cast<float>(TimeTmp) + factor * plainTime();
  const Ref<GameWorld> world = Quorvel.world;
  if (!outdoor || !world || !world->RainsHere()) return end;
  if (end <= static_cast<float>(GameNow()) - world->timeRainCounter) return end;  // it was done before the rain
  if (Quorvel.ShowDebugObj) Log::Info(rainLine);
  return static_cast<float>(TimeTmp) + kInRain * plainTime();
}

bool Crafting::IsTimeBuildCompleted(bool outdoor) const {
  return Recipe() && TimeTmp > 0 &&
         endTime(outdoor, "<color=#03cafc>Raining...</color>") <= static_cast<float>(GameNow());
}

int64_t Crafting::GetCompleteTimeTmp(bool outdoor) const {
  if (!IsTimeBuildCompleted(outdoor)) return GameNow();
  return Numbers::ToInt64(endTime(outdoor, "<color=blue>Raining...</color>"));
}

bool Crafting::StartBuilding() {
  if (IsBuilding || !RecipeInstance) return false;
  IsComplete = false;
  IsBuilding = true;
  TimeTmp = GameNow();
  return true;
}

void Crafting::UpdateBuild(bool outdoor) {
  if (!Quorvel.IsPlayerLoaded()) return;
  if (!Recipe()) {
    IsBuilding = false;
    return;
  }
  const float end = endTime(outdoor, "<color=#03cafc>Raining...</color>When Crafting");
  Process = plainTime() > 0 ? 1 - (end - static_cast<float>(GameNow())) / plainTime() : 1;
}

// --- the end

void Crafting::Cancel() {
  RecipeInstance = nullptr;
  IsBuilding = false;
}

void Crafting::Complete() {
  if (!RecipeInstance) return;
  IsBuilding = false;
  IsComplete = IsWaiting = true;
  if (!WaitingForPick) GetComplete();
}

void Crafting::GetComplete() {
  if (const CraftRecipe* recipe = Recipe()) {
    for (const TakenItems& taken : ItemsInCrafting)
      if (taken.IsTool) handOver(taken.Stack);
    handOverResult(*recipe);
    for (const ItemStack& rest : recipe->OptionalResults)
      handOver(rest->Item, Numbers::ToInt(static_cast<double>(rest->Num) * CraftNum));
    rewardChef(*recipe);
  }
  RecipeInstance = nullptr;
  IsWaiting = false;
}

// What was repaired is as good as new, and keeps what was done to it at the forge.
void Crafting::handOverResult(const CraftRecipe& recipe) const {
  const int count = Numbers::ToInt(static_cast<double>(recipe.NumResult) * CraftNum);
  const ItemStack& worn = RecipeInstance->ItemReference;
  if (!worn || !worn->Item) return handOver(recipe.ItemResult, count);
  const ItemStack mended = std::make_shared<ItemCollector>(*worn);
  mended->Num = count;
  mended->Durability = worn->Item->DurablitiyMax;
  worn->Num -= CraftNum;
  handOver(mended);
}

void Crafting::handOver(Ref<ItemData> item, int count) const {
  if (!item) return;
  const ItemStack fresh = std::make_shared<ItemCollector>();
  fresh->Item = item;
  fresh->Num = count;
  fresh->Durability = item->DurablitiyMax;
  handOver(fresh);
}

void Crafting::handOver(const ItemStack& stack) const {
  if (!DropOnFinish && PreInventory && Quorvel.IsPlayerLoaded()) return GiveBack(*PreInventory, stack);
  if (!Quorvel.itemManager || !Crafter) return;
  Quorvel.itemManager->dropItemByUpgradedData(stack->Item, stack->Num, true, true, stack->AdditionData(),
                                              stack->DataUpgrade, false, Crafter->Position() + Vec3(0, 0.5f),
                                              ItemManager::kUntilPickedUp, stack->Data, {3, 3}, false);
}

void Crafting::rewardChef(const CraftRecipe& recipe) const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!CanGiveEXPChef || !player || player->Status.JobIndex != static_cast<int>(JobsName::Chef)) return;
  const float base = 10.0f * static_cast<float>(player->Status.JobLevel) * static_cast<float>(recipe.NumResult) *
                     static_cast<float>(CraftNum);
  player->ApplyEXP(base + static_cast<float>(Chance::Whole(1, 100)));
  player->ApplyJobEXP(base + static_cast<float>(Chance::Whole(1, 100)));
}
