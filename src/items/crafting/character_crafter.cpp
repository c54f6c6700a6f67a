#include "core/clock/game_world.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "items/crafting/job_text.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(CharacterCrafter, CrafterSystem) {
  FIELDS(CraftFX, NoCraftFX, CanCraft, AimOffset, CreateAim, OwnerGameObject)
  METHODS(AddingCraftKey, CloseAll, OnDead)
}
DESCRIBE(CopyCrafter, Component) { FIELDS(FromCrafter, TargetCrafter) }

void CharacterCrafter::enabled() {
  MyScene = Scenes::Current();
  LoadCraftable();
  ItemsDrop.clear();
  for (const Ref<ItemData>& item : Crafts)
    if (item) ItemsDrop.push_back(item->ItemKey);
}

void CharacterCrafter::started() {
  if (FinishedIcon) iconScaleTmp_ = FinishedIcon->Scale().x;
  enabled();
}

void CharacterCrafter::frame() {
  if (Quorvel.ShowDebugObj) Quorvel.DrawTriangle(object().Position() + AimOffset, 0.2f, Colors::Red);
  if (OwnerGameObject && Quorvel.playerQuest)
    aimMe.Show(*OwnerGameObject, Quorvel.playerQuest->IsItemKeysNeeded(ItemsDrop), AimOffset);
  CrafterSystem::frame();
}

void CharacterCrafter::lateFrame() {
  isRained_ = isRained_ || (Quorvel.world && Quorvel.world->RainsHere());
  Show(CraftFX, !isRained_ && !MyCrafts.empty());
  Show(NoCraftFX, MyCrafts.empty());
  if (!FinishedIcon) return;
  Vec3 scale = FinishedIcon->Scale();
  scale.x = object().Scale().x > 0 ? iconScaleTmp_ : -iconScaleTmp_;
  FinishedIcon->SetScale(scale);
}

void CharacterCrafter::CloseAll() {
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
}

// --- what can be made

void CharacterCrafter::AddingCraftKey(const std::string& key) {
  if (std::ranges::count(Texts::Split(CanCraft, ','), key) > 0) return;
  if (!CanCraft.empty() && !CanCraft.ends_with(',')) CanCraft += ',';
  CanCraft += key + ",";
}

void CharacterCrafter::LoadPlayerCrafting(const std::string& text) {
  CanCraft = text;
  LoadCraftable();
}

void CharacterCrafter::LoadCraftable() {
  for (const Ref<ItemData>& item : Crafts)
    if (item) AddingCraftKey(item->ItemKey);
  if (!Crafts.empty()) return;
  for (const std::string& key : Texts::Split(CanCraft, ','))
    if (const Ref<ItemData> item = Quorvel.GetItemByKey(key)) Crafts.push_back(item);
}

// --- jobs

bool CharacterCrafter::Craft(const CraftOffer& offer, int num) {
  constexpr int kMassProduction = 30;
  if (num >= kMassProduction) {
    Achieve("ACHIEVEMENT_1_12");
    Quorvel.SetMaxScore("craft", num);
  }
  return queue(offer, num, Tools::One);
}

void CharacterCrafter::DropCanceledItems() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag) return;
  RestoreNow();
  for (const CraftJob& job : std::exchange(MyCrafts, {})) {
    if (!job->RecipeInstance) continue;
    job->Cancel();
    for (const TakenItems& taken : job->ItemsInCrafting) GiveBack(*bag, taken.Stack);
  }
}

// --- keeping: jobs, each followed by "^"

std::string CharacterCrafter::GetCraftingData() const {
  std::vector<std::string> records;
  for (const CraftJob& job : MyCrafts)
    if (job->RecipeInstance) records.push_back(job->Recipe() ? JobText::Write(job->Recipe()->ItemKey, *job) : "");
  return Texts::Join(records, "^") + "^";
}

static Shared<CraftRecipe> savedRecipe(std::string key) {
  if (!Quorvel.crafter) return {};
  if (Numbers::ParseInt(key)) key = Quorvel.crafter->GetCraftKeyByID(key);
  if (!Facade::IsUpperChar(key)) key = Facade::GetKeyInsteadOfItemKey(key, Quorvel.itemManager);
  return Quorvel.crafter->FindCraftByKey(key);
}

void CharacterCrafter::LoadCraftingData(const std::string& text) {
  if (Scenes::Current() != MyScene) return;
  MyCrafts.clear();
  for (const Record& record : Record::AllIn(text, '^', '*')) {
    const CraftOffer offer = std::make_shared<CraftRecipeInstance>();
    if (record.Size() >= JobText::kFields) offer->Recipe = savedRecipe(record.Text(0));
    if (offer->Recipe)
      JobText::Read(record, *MyCrafts.emplace_back(std::make_shared<Crafting>(offer, object(), PreInventory, 1)));
    else
      Log::Warning(object().Name(), " can't read the job ", Texts::Join(record.Fields(), "*"));
  }
  catchUp();
}

// --- one station in place of another

void CopyCrafter::enabled() {
  if (TargetCrafter) TargetCrafter->CraftingDataText = "None2";  // equals no queue, so that the next frame copies
}

void CopyCrafter::frame() {
  auto isInSight = [](const CharacterCrafter& station) {
    return station.object().Parent() && station.object().Parent()->IsActive();
  };
  if (!FromCrafter || !TargetCrafter || !isInSight(*TargetCrafter) || isInSight(*FromCrafter)) return;
  if (FromCrafter->CraftingDataText == TargetCrafter->CraftingDataText || !Quorvel.IsPlayerLoaded()) return;
  FromCrafter->RestoreNow();
  TargetCrafter->RestoreNow();
  // The jobs move: left behind, they would be saved there and handed over again at every visit.
  TargetCrafter->LoadCraftingData(TargetCrafter->GetCraftingData() + FromCrafter->GetCraftingData());
  FromCrafter->MyCrafts.clear();
  FromCrafter->CraftingDataText = TargetCrafter->CraftingDataText = TargetCrafter->GetCraftingData();
}
