#include "items/crafting/crafter_system.h"

#include "characters/status/character_status.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "npcs/character/npc_character.h"
#include "persistence/game_save.h"

DESCRIBE(CrafterSystem, Component) {
  FIELDS(OutDoor, ShowFinishIcon, CanSave, DropOnFinish, WaitingForPick, RequireCost, Crafts, KeySuffix, ApplyKeySuffix,
         CanGiveEXPChef, Que, PreInventory, RequireAbilityKey, Mode, FinishedIcon, IsNPC)
  METHODS(ApplyKey, ApplyUID)
}

// --- its offer

std::vector<CraftOffer> CrafterSystem::GetCraftAble() {
  std::vector<CraftOffer> offers;
  for (const Ref<ItemData>& item : Crafts) {
    offers.push_back(std::make_shared<CraftRecipeInstance>());
    if (Quorvel.crafter) offers.back()->Recipe = Quorvel.crafter->FindCraftByItem(item);
  }
  return offers;
}

// Each level of a cook's skill adds a dish.
void CrafterSystem::addChefsDishes() {
  const CharacterStatus* status = Played::Status();
  if (IsNPC || !status || status->JobIndex != static_cast<int>(JobsName::Chef)) return;
  if (!Played::Inventory() || !Quorvel.itemManager) return;
  float level = Played::Inventory()->SkilledValue.SkillFoodDifference;
  for (const std::string& key : Kinds::Get().ChefsDishes) {
    if (level-- <= 0) return;
    const Ref<ItemData> dish = Quorvel.itemManager->GetItemDataByItemKey(key);
    if (dish && std::ranges::find(Crafts, dish) == Crafts.end()) Crafts.push_back(dish);
  }
}

// --- its jobs

static void takeOut(CharacterInventory& bag, const ItemInNeedChoosed& chosen, std::vector<TakenItems>& taken) {
  for (size_t i = 0; i < chosen.Collector.size(); ++i) {
    const ItemStack& stack = chosen.Collector[i];
    const ItemStack record = std::make_shared<ItemCollector>(stack->Item, stack->AdditionDataTransfer(), 0, 1, false);
    record->Num = chosen.Num[i];
    record->DataUpgrade = stack->DataUpgrade;
    record->Used = bag.WoreLast(stack);
    if (bag.RemoveItem(stack, record->Num)) taken.push_back({record, !chosen.RemoveAfterUse});
  }
}

bool CrafterSystem::queue(const CraftOffer& offer, int num, Tools tools) {
  RestoreNow();
  if (!offer || !offer->Recipe || num <= 0 || !offer->Recipe->IsCanBuild(PreInventory, num)) return false;
  if (RequireCost && PreInventory->Money < static_cast<int64_t>(num) * offer->Recipe->Price) return false;
  const CraftJob job = std::make_shared<Crafting>(offer, object(), PreInventory, num);
  for (const ItemInNeed& need : offer->Recipe->ItemNeeds) {
    const int64_t count = !need.RemoveAfterUsed && tools == Tools::One ? 1 : need.CountFor(*need.Chosen(), num);
    ItemInNeedChoosed chosen;
    chosen.RemoveAfterUse = need.RemoveAfterUsed;
    PreInventory->GetItemSlot(need.Chosen()->Item, static_cast<int32_t>(count), chosen);
    takeOut(*PreInventory, chosen, job->ItemsInCrafting);
  }
  imprint(*job);
  MyCrafts.push_back(job);
  return true;
}

CraftJob CrafterSystem::GetCraft(const CraftOffer& offer) const {
  for (const CraftJob& job : MyCrafts)
    if (offer && offer->Recipe && job->Recipe() && job->Recipe()->ItemKey == offer->Recipe->ItemKey) return job;
  return nullptr;
}

void CrafterSystem::GetComplated(const CraftOffer& offer) {
  const CraftJob job = GetCraft(offer);
  if (!job || !job->IsComplete) return;
  imprint(*job);
  job->GetComplete();
}

void CrafterSystem::CancelCraft(const Shared<CraftRecipe>& recipe) {
  for (const CraftJob& job : MyCrafts)
    if (recipe && job->Recipe() == recipe.record.get()) return CancelJob(job);
}

void CrafterSystem::CancelJob(const CraftJob& job) {
  CancelQue(static_cast<int>(std::ranges::find(MyCrafts, job) - MyCrafts.begin()));
}

// The materials come back whole, the money by half.
void CrafterSystem::CancelQue(int index) {
  if (index < 0 || index >= std::ssize(MyCrafts) || !PreInventory) return;
  const CraftJob job = MyCrafts[index];
  MyCrafts.erase(MyCrafts.begin() + index);
  if (!job->Recipe()) return;
  for (const TakenItems& taken : job->ItemsInCrafting) GiveBack(*PreInventory, taken.Stack);
  const int32_t refund = Numbers::ToInt(static_cast<double>(job->CraftNum) * (job->Recipe()->Price / 2));
  if (RequireCost && refund > 0) PreInventory->AddMoney(refund);
}

void CrafterSystem::imprint(Crafting& job) const {
  job.CanGiveEXPChef = CanGiveEXPChef;
  job.PreInventory = PreInventory;
  job.DropOnFinish = DropOnFinish;
  job.WaitingForPick = WaitingForPick;
}

void CrafterSystem::frame() {
  if (!IsRestored && Quorvel.save) Quorvel.save->RestoreLateComer(*this);
  addChefsDishes();
  if (!Quorvel.IsPlayerLoaded()) return Show(FinishedIcon, false);
  std::erase_if(MyCrafts, [](const CraftJob& job) { return !job->RecipeInstance; });
  for (const CraftJob& job : MyCrafts) imprint(*job);
  Show(FinishedIcon, std::ranges::any_of(MyCrafts, [](const CraftJob& job) { return job->IsComplete; }));

  const auto next = std::ranges::find_if(MyCrafts, [](const auto& job) { return !job->IsWaiting && !job->IsComplete; });
  if (next == MyCrafts.end()) return;
  const CraftJob job = *next;
  job->StartBuilding();
  job->UpdateBuild(OutDoor);
  if (job->IsTimeBuildCompleted(OutDoor)) catchUp();
}

// --- keeping

// While the player was away or asleep, each job began when the one before it ended.
void CrafterSystem::catchUp() {
  std::optional<int64_t> freeSince;
  for (const CraftJob& job : std::vector<CraftJob>(MyCrafts)) {
    imprint(*job);
    if (job->IsComplete) {
      job->Complete();
      continue;
    }
    if (freeSince) {
      job->TimeTmp = *freeSince;
      job->IsBuilding = true;
    }
    if (!job->IsTimeBuildCompleted(OutDoor)) return;
    freeSince = job->GetCompleteTimeTmp(OutDoor);
    job->Complete();
  }
}

void CrafterSystem::LoadCraftingData(const std::string& text) {
  Log::Info(object().Name(), " Load Crafting Data ", text);
}

void CrafterSystem::RestoreNow() {
  if (!IsRestored && Quorvel.save && Quorvel.IsPlayerLoaded()) Quorvel.save->loadCrafter(this);
}

// Somebody who makes things may leave before the next save.
void CrafterSystem::destroyed() {
  if (Quorvel.save && Quorvel.IsPlayerLoaded() && !Scenes::Unloading() && Get<NPCCharacter>())
    Quorvel.save->saveCrafter(this);
}

void CrafterSystem::ApplyKey(const std::string& key) {
  if (ApplyKeySuffix) KeySuffix = key;
}
