#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/ext/effects.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/ui/rows.h"
#include "hud/widgets/signs_and_switches.h"
#include "hud/widgets/value_bar.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_craft_loader.h"

DESCRIBE(GUICraftRecipe, Component) {
  FIELDS(CraftLimit, JoySelector, VisibleCheck, CraftText, CostPrice, Number, CanvasNeed, ItemNeedObject, ProcessBar,
         ProcessPanel, RestoreButton, InfoText, NeedsText, Item, Mode, NumResText, NumResScale, NumResOutline,
         NumberResultText)
  METHODS(Craft, NumberChange, NumberChangeMax, NumberChangeOut, OpenNeed, CancelCraft, GetComplateCraft, RestoreCraft,
          ReLoadRecipe, NumberConfig)
}

namespace {
constexpr int kReadyPanel = 0, kFinishedPanel = 3, kNoPanel = -1;
}  // namespace

void GUICraftRecipe::enabled() {
  Needs.clear();
  NeedIndex = 0;
}

void GUICraftRecipe::LoadRecipe(CraftOffer instance) {
  RecipeInstance = std::move(instance);
  if (!recipe()) return;
  if (Item && RecipeInstance->ItemReference)
    Item->SetupItem(RecipeInstance->ItemReference);
  else if (Item)
    Item->SetupItem(recipe()->ItemResult);
  chooseWhatIsThere();
  NumberConfig();
}

void GUICraftRecipe::chooseWhatIsThere() {
  for (ItemInNeed& need : recipe()->ItemNeeds)
    if (CraftRecipe::GetMaximumUseableOptinalItem(need, need.UsedIndex, Inventory) <= 0)
      need.UsedIndex = CraftRecipe::GetUseableOptinalItem(need, Inventory, 1);
}

// --- how many

void GUICraftRecipe::NumberConfig() {
  if (!recipe()) return;
  MaxCraftNum = recipe()->GetMaximumCraftable(Inventory);
  if (const ItemStack& handedIn = RecipeInstance->ItemReference) MaxCraftNum = std::min(MaxCraftNum, handedIn->Num);
  CraftNum = std::min(std::max(CraftNum, 1), MaxCraftNum);
  if (const Ref<CharacterInventory> purse = Played::Inventory(); purse && recipe()->Price > 0)
    CraftNum = std::min(CraftNum, purse->Money / recipe()->Price);
  for (const Ref<GUICraftMode>& panel : Mode)
    if (panel) SetText(panel->NumInput, Str(CraftNum));
}

void GUICraftRecipe::NumberChange(int delta) {
  CraftNum = std::clamp(CraftNum + delta, 0, CraftLimit);
  Quorvel.PlayTickSound();
}

void GUICraftRecipe::NumberChangeOut() {
  Log::Info("Set to 0");
  CraftNum = 0;
}

int GUICraftRecipe::getMaximumCraft(const CraftOffer& instance) const {
  if (!instance || !instance->Recipe || !instance->Recipe->ItemResult) return 0;
  Log::Info("Get maximum craft number of ", instance->Recipe->ItemResult->Name);
  return Played::Inventory() ? instance->Recipe->GetMaximumCraftable(Inventory) : 0;
}

// --- its buttons

void GUICraftRecipe::Craft(bool openNeed) {
  const Ref<CharacterInventory> purse = Played::Inventory();
  if (!recipe() || !Crafter || !purse) return;
  NumberChange(0);
  Quorvel.PlayButtonSound(false, "Craft");
  const int64_t cost = int64_t{CraftNum} * recipe()->Price;
  if (cost > purse->Money) {
    Notice("Not enough money", "เงินไม่พอ");
    Quorvel.PlayErrorSound();
  } else if (Crafter->Craft(RecipeInstance, CraftNum)) {
    // Also where the station asks for no money (RequireCost): who takes such work back gets none.
    if (cost > 0) purse->Pay(static_cast<int32_t>(cost));
    RecipeInstance->CraftNum = CraftNum;
  } else {
    showWhatLacks(openNeed);
  }
}

void GUICraftRecipe::showWhatLacks(bool openNeed) {
  if (openNeed) {
    IsShowNeed = false;
    OpenNeed();
  }
  if (CraftNum > 0) return;
  Notice("Items Not enough or Not enough Money", "ของไม่ครบ หรือ เงินไม่พอ", recipe()->ItemResult->Icon);
  Quorvel.PlayErrorSound();
}

void GUICraftRecipe::CancelCraft() {
  IsCrafting = false;
  CraftNum = 0;
  Log::Info("Cancel Craft");
  Quorvel.PlayButtonSound(false, "CancelCraft");
  if (Crafter) Crafter->CancelJob(Crafter->GetCraft(RecipeInstance));
}

void GUICraftRecipe::GetComplateCraft() {
  if (Crafter) Crafter->GetComplated(RecipeInstance);
}

void GUICraftRecipe::RestoreCraft() {
  Quorvel.PlayButtonSound(false, "RestoreCraft");
  if (Crafter) Crafter->RestoreCraft(RecipeInstance);
}

// --- its ingredients

void GUICraftRecipe::OpenNeed() {
  IsShowNeed = !IsShowNeed;
  buildNeeds();
  if (IsShowNeed) Run(reveal());
  Quorvel.PlayButtonSound(false, "OpenNeed");
}

// What unfolds below the list's edge is rolled into view, once the list has made room.
Routine GUICraftRecipe::reveal() {
  co_await NextFrame();
  co_await NextFrame();
  const Ref<ScrollView> list = object().GetUpward<ScrollView>();
  if (list && CanvasNeed) list->BringIntoView(CanvasNeed->object());
}

void GUICraftRecipe::buildNeeds() {
  if (!CanvasNeed) return;
  Rows::Clear(CanvasNeed->object());
  Needs.clear();
  builtFor_ = CraftNum;
  for (int i = 0; IsShowNeed && recipe() && i < std::ssize(recipe()->ItemNeeds); ++i) {
    const Ref<GUICraftItemNeed> row = Rows::Add(CanvasNeed->object(), ItemNeedObject);
    if (!row) break;
    row->GUIRecipe = this;
    row->IsSelectedNeed = i == NeedIndex;
    row->SetOptionalItem({RecipeInstance->Recipe.record, &recipe()->ItemNeeds[i]});
    Needs.push_back(row);
  }
  Rows::Arrange(CanvasNeed->object(), {.gap = 0});
  needhigh = Needs.empty() ? 0 : CanvasNeed->Height();
  CanvasNeed->SetHeight(needhigh);
}

// Which piece it will be, when that is not just any: a forged one, or one that is worn.
std::string GUICraftRecipe::whichGoes(const ItemInNeed& need) const {
  ItemInNeedChoosed chosen;
  if (!Inventory || !need.RemoveAfterUsed || need.Chosen()->Item->Stack) return "";
  Inventory->GetItemSlot(need.Chosen()->Item, std::max(1, CraftNum), chosen);
  if (chosen.Collector.empty()) return "";
  const ItemStack& last = chosen.Collector.back();
  return Str(last->IsForged() ? Str("<color=#A8700A>+", last->Data, "</color> ") : "",
             Inventory->Wears(last) ? Tr("<color=#C8372D>(worn)</color> ", "<color=#C8372D>(ใส่อยู่)</color> ") : "");
}

// A picture and a count for each, red where the bag has too few.
void GUICraftRecipe::showIngredients() {
  if (!NeedsText) return;
  const bool isGiven = Crafter && Crafter->GetCraft(RecipeInstance);
  std::string line;
  for (const ItemInNeed& need : recipe()->ItemNeeds) {
    const ItemStack chosen = need.Chosen();
    if (!chosen || !chosen->Item) continue;
    const int64_t count = need.CountFor(*chosen, std::max(1, CraftNum));
    const bool lacks = !Inventory || Inventory->GetItemNumber(chosen->Item->ItemKey) < count;
    line += Str("<sprite=", chosen->Item->Icon.Path(), ">", lacks ? "<color=#C8372D>" : "<color=#3A2A2A>", count,
                "</color> ", isGiven ? "" : whichGoes(need));
  }
  NeedsText->SetText(line);
}

// --- each frame

void GUICraftRecipe::frame() {
  if (!recipe()) return;
  if (VisibleCheck) {
    VisibleCheck->RestoreOffsetToStart();
    if (IsShowNeed) VisibleCheck->SeeYOffset = 15 * static_cast<float>(Needs.size());
  }
  if (JoySelector) JoySelector->object().Show(IsSelected);
  if (IsShowNeed && CraftNum > 0 && CraftNum != builtFor_) buildNeeds();
  if (Item) Item->UpdateItem();
  GetCraftState();
  showResultCount();
  showPrice();
  showIngredients();
}

void GUICraftRecipe::showResultCount() {
  if (!NumResText) return;
  const CraftJob job = Crafter ? Crafter->GetCrafting(RecipeInstance) : nullptr;
  if (job) SetText(NumberResultText, Str("x", int64_t{job->CraftNum} * recipe()->NumResult));
  Open(NumberResultText, bool(job));
  Open(NumResText, !job || !NumberResultText);

  const int each = recipe()->NumResult;
  const bool canMake = CraftNum > 0;
  NumResText->SetText(canMake ? Str("x", int64_t{each} * CraftNum) : each > 1 ? Str("x", each) : "");
  NumResText->Tint = canMake ? Colors::White : Color(0.3f, 0.3f, 0.3f);
  NumResText->FontSize = (canMake ? 15 : 13) * NumResScale;
  NumResText->Outline = canMake ? NumResOutline : Colors::Clear;
}

void GUICraftRecipe::showPrice() {
  if (!CostPrice) return;
  Open(CostPrice, recipe()->Price > 0);
  Open(CraftText, recipe()->Price <= 0);
  SetText(Number, Str(CraftNum));
  CostPrice->SetText(Numbers::Grouped(int64_t{recipe()->Price} * std::max(1, CraftNum)));
}

void GUICraftRecipe::GetCraftState() {
  if (!Crafter || !recipe()) return;
  const CraftJob job = Crafter->GetCraft(RecipeInstance);
  IsCrafting = job && job->IsBuilding;
  const Ref<GUICraftMode> panel = job ? showJob(*job) : showReady();
  Show(RestoreButton, !job && RecipeInstance->ItemReference);
  NumberConfig();
  if (!panel || !panel->LabelPrice) return;
  panel->LabelPrice->SetText(Numbers::Grouped(int64_t{recipe()->Price} * std::max(1, CraftNum)));
  Open(panel->LabelPrice, Crafter->RequireCost);
}

Ref<GUICraftMode> GUICraftRecipe::showReady() {
  Show(ProcessPanel, false);
  Open(InfoText, false);
  const Ref<GUICraftMode> panel = chooseMode(kReadyPanel);
  if (!panel) return {};
  Show(panel->NumObject, !RecipeInstance->ItemReference || RecipeInstance->ItemReference->Num > 1);
  Open(panel->LabelNormal, !Crafter->RequireCost);
  if (const Ref<Image> button = panel->ButtonCraft ? panel->ButtonCraft->Get<Image>() : nullptr)
    button->Shown = CraftNum > 0 && recipe()->IsCanBuild(Inventory, CraftNum) ? panel->CanMake : panel->CannotMake;
  return panel;
}

Ref<GUICraftMode> GUICraftRecipe::showJob(const Crafting& job) {
  if (job.IsBuilding) {
    const float whole = recipe()->TimeBuild * static_cast<float>(job.CraftNum);
    const bool isWet = Crafter->OutDoor && Quorvel.world && Quorvel.world->RainsHere();
    const std::string left = Quorvel.timer ? Quorvel.timer->SecToRealDate(whole * (1 - job.Process)) : "";
    showProgress(job.Process, isWet ? Tr("Once the rain stops", "รอฝนหยุดก่อน") : left);
  } else if (!job.IsComplete) {
    showProgress(0, Str("X ", job.CraftNum));
  }
  if (!job.IsWaiting || !job.IsComplete || !Crafter->WaitingForPick) return chooseMode(kNoPanel);
  Show(ProcessPanel, false);
  Open(InfoText, false);
  const Ref<GUICraftMode> panel = chooseMode(kFinishedPanel);
  if (panel) Show(panel->NumObject, false);
  return panel;
}

void GUICraftRecipe::showProgress(float share, const std::string& text) {
  Show(ProcessPanel);
  Open(InfoText, true);
  SetText(InfoText, text);
  if (!ProcessBar) return;
  ProcessBar->ValueMax = 1;
  ProcessBar->Value = std::clamp(share, 0.0f, 1.0f);
}

Ref<GUICraftMode> GUICraftRecipe::chooseMode(int index) {
  IsFinished = index == kFinishedPanel;
  const Ref<GUICraftMode> chosen = index >= 0 && index < std::ssize(Mode) ? Mode[index] : nullptr;
  for (const Ref<GUICraftMode>& panel : Mode)
    if (panel) panel->object().Show(panel == chosen);
  return chosen;
}
