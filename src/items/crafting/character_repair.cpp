#include "items/crafting/character_repair.h"

#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "items/crafting/job_text.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(CharacterRepair, CrafterSystem) { METHODS(ReceiveItem) }

// --- what waits

void CharacterRepair::ReceiveItem(const ItemStack& stack) {
  if (!stack || !stack->Item) return;
  RestoreNow();
  await(std::make_shared<ItemCollector>(*stack), Str(uniqueCount++));
}

void CharacterRepair::await(const ItemStack& stack, const std::string& ticket) {
  const CraftOffer offer = ItemsCraftAwait.emplace_back(std::make_shared<CraftRecipeInstance>());
  offer->ItemReference = stack;
  offer->ID = ticket;
  if (Quorvel.crafter) offer->Recipe = Quorvel.crafter->FindCraftByItem(stack->Item);
  ++UpdateCount;
}

CraftOffer CharacterRepair::waitingWith(const std::string& ticket) const {
  for (const CraftOffer& waiting : ItemsCraftAwait)
    if (waiting->ID == ticket) return waiting;
  return nullptr;
}

std::vector<CraftOffer> CharacterRepair::GetCraftAble() {
  std::vector<CraftOffer> offers;
  for (const CraftOffer& waiting : ItemsCraftAwait)
    if (PreInventory && waiting->Recipe) offers.push_back(waiting);
  return offers;
}

void CharacterRepair::RemoveItemsAwait(const CraftOffer& offer) {
  if (!offer) return;
  const std::string ticket = offer->ID;
  UpdateCount += static_cast<int>(std::erase_if(ItemsCraftAwait, [&](const auto& one) { return one->ID == ticket; }));
}

void CharacterRepair::RestoreCraft(const CraftOffer& offer) {
  const CraftOffer waiting = offer ? waitingWith(offer->ID) : nullptr;
  if (!waiting || !PreInventory) return;
  CancelJob(GetCraft(waiting));
  GiveBack(*PreInventory, waiting->ItemReference);
  RemoveItemsAwait(waiting);
}

// A finished job uses up what was handed in.
void CharacterRepair::forgetMended() {
  UpdateCount += static_cast<int>(
      std::erase_if(ItemsCraftAwait, [](const CraftOffer& waiting) { return waiting->ItemReference->Num <= 0; }));
}

// --- jobs

bool CharacterRepair::Craft(const CraftOffer& offer, int num) {
  if (!offer || waitingWith(offer->ID) != offer || GetCraft(offer) || num > offer->ItemReference->Num) return false;
  return queue(offer, num, Tools::AsListed);
}

CraftJob CharacterRepair::GetCraft(const CraftOffer& offer) const {
  for (const CraftJob& job : MyCrafts)
    if (offer && job->Recipe() && job->RecipeInstance->ID == offer->ID) return job;
  return nullptr;
}

void CharacterRepair::GetComplated(const CraftOffer& offer) {
  CrafterSystem::GetComplated(offer);
  forgetMended();
}

void CharacterRepair::frame() {
  CrafterSystem::frame();
  forgetMended();
}

// --- keeping:  jobs, each with its ticket and "^"  $  what waits, each  key+count+addition data+ticket&  $  next
// ticket

std::string CharacterRepair::GetCraftingData() const {
  std::string jobs, waiting;
  for (const CraftJob& job : MyCrafts)
    if (job->Recipe()) jobs += Str(JobText::Write(Str(job->Recipe()->ID), *job), '*', job->RecipeInstance->ID, '^');
  for (const CraftOffer& offer : ItemsCraftAwait)
    if (const ItemCollector& stack = *offer->ItemReference; stack.Item && stack.Num > 0)
      waiting += Str(stack.Item->ItemKey, '+', stack.Num, '+', stack.AdditionDataTransfer(), '+', offer->ID,
                     JobText::WriteExtras(stack, '+'), '&');
  return Str(jobs, '$', waiting, '$', uniqueCount);
}

void CharacterRepair::LoadCraftingData(const std::string& text) {
  const Record parts(text, '$');
  if (parts.Size() < 3) return Log::Warning(object().Name(), " can't read its repairs: ", text);
  uniqueCount = std::max(parts.Int(2), 0);
  ItemsCraftAwait.clear();
  MyCrafts.clear();
  ++UpdateCount;

  for (const Record& record : Record::AllIn(parts.Text(1), '&', '+'))
    if (const ItemStack stack = JobText::ReadStack(record, 4)) await(stack, record.Text(3));
  for (const Record& record : Record::AllIn(parts.Text(0), '^', '*', JobText::kFields + 1)) {
    if (Numbers::ParseInt(record.Text(0)).value_or(-1) < 0) continue;
    const CraftOffer offer = waitingWith(record.Text(JobText::kFields));
    if (offer && offer->Recipe && !GetCraft(offer))
      JobText::Read(record, *MyCrafts.emplace_back(std::make_shared<Crafting>(offer, object(), PreInventory, 1)));
  }
  catchUp();
  forgetMended();
}
