#include "hud/controls/joy_scroll.h"

#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/signs_and_switches.h"
#include "items/screens/gui_craft_loader.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_items_loader.h"

static constexpr float kJoyPause = 0.2f;

// --- any list

void JoyList::Tick() {
  buttonTimeTmp_ = std::max(0.0f, buttonTimeTmp_ - Clock::FrameTime());
  if (timeTmp_ >= kJoyPause)
    InventoryIndex = 0;
  else
    timeTmp_ += Clock::FrameTime();
}

bool JoyList::pressed(const std::string& button) { return !button.empty() && Input::WasPressed(button); }

bool JoyList::accepts(const std::string& button, float pause) {
  if (!pressed(button) || Quorvel.TimePressTmp > 0) return false;
  Quorvel.TimePressTmp = pause;
  return true;
}

bool JoyList::isAskingNumber() { return IsOpen(Quorvel.HUD->tradeNumDialog); }
Ref<GUIDetail> JoyList::detail() { return Quorvel.HUD->itemDetail; }
bool JoyList::isDetailShown() { return IsOpen(detail()); }
float JoyList::axis() const { return TriggerY.empty() ? 0 : Input::Axis(TriggerY); }

bool JoyList::begin(const Ref<Object>& list) {
  timeTmp_ = 0;
  return list && list->IsActive() && Quorvel.HUD;
}

void JoyList::stepIndex() {
  if (axis() == 0 || buttonTimeTmp_ > 0) return;
  InventoryIndex += axis() > 0 ? 1 : -1;
  buttonTimeTmp_ = kJoyPause;
}

Ref<Object> JoyList::chosenOf(const Ref<UiRect>& content, int count) {
  InventoryIndex = std::clamp(InventoryIndex, 0, std::max(0, count - 1));
  return content && !IsShown(Quorvel.HUD->NPCDialogObject) ? content->object().Child(InventoryIndex) : nullptr;
}

void JoyList::scrollToward(const Object& row) const {
  const Ref<VisibleChecker> checker = row.Get<VisibleChecker>();
  const Ref<ScrollView> list = row.GetUpward<ScrollView>();
  if (checker && list && !checker->Check() && !isAskingNumber())
    list->SetPosition(list->Position() - Vec2(0, axis() / 10));
}

// --- things

void JoyScroll::InputInventoryScroll(Ref<Object> inventoryObj) {
  if (!begin(inventoryObj)) return;
  if (!Quorvel.HUD->IsDialogOpenned() && accepts(PressBack, kJoyPause)) goBack();
  if (!ItemLoader) Log::Info("Find Object");
  ItemLoader = inventoryObj->Get<GUIItemsLoader>();
  if (!ItemLoader) return;
  if (!isDetailShown() && !isAskingNumber()) stepIndex();
  const Ref<Object> chosen = chosenOf(ItemLoader->Canvas, ItemLoader->ActualItemCount);
  if (!chosen) return;

  const Ref<GUIItem> cell = chosen->Get<GUIItem>();
  if (isDetailShown() && pressed(PressBack)) return Quorvel.HUD->CloseItemDetail();
  if (isDetailShown())
    steerDetail(cell);
  else if (cell)
    steerList(*cell);
  if (!accepts(PressUse, kJoyPause)) return;
  if (cell) use(*cell);
  Quorvel.HUD->CloseItemDetail();
}

void JoyScroll::goBack() const {
  Log::Info("Back!!!");
  if (!isDetailShown()) return Quorvel.HUD->NPCCloseAll();
  Log::Info("Close Detail");
  Quorvel.HUD->CloseItemDetail();
}

void JoyScroll::steerDetail(const Ref<GUIItem>& cell) const {
  if (const Ref<ScrollView> text = detail()->DetailScrollRect; text && axis() != 0)
    text->SetPosition(text->Position() - Vec2(0, axis() / 5));
  if (Quorvel.HUD->IsCrafting || !cell || !accepts(PressDrop, kJoyPause)) return;
  const bool isForSale = cell->Type == DetailType::Selling;
  if (!isForSale && cell->Type != DetailType::OnInventory) return;  // "Drop" isn't offered there
  Quorvel.HUD->CloseItemDetail();
  if (isForSale)
    Close(Quorvel.HUD->tradeNumDialog);
  else
    cell->Drop();
}

void JoyScroll::steerList(GUIItem& cell) {
  constexpr size_t kFavoriteOption = 2;
  scrollToward(cell.object());
  if (pressed(PressFavorite) && detail() && kFavoriteOption < detail()->ButtonOptions.size() &&
      IsShown(detail()->ButtonOptions[kFavoriteOption])) {
    Log::Info("Favorite ");
    detail()->Favorite();
  }
  if (!accepts(PressSeeDetail, kJoyPause)) return;
  if (Quorvel.HUD->tradeNumDialog) Quorvel.HUD->tradeNumDialog->No();
  cell.GetDetail();
}

void JoyScroll::use(GUIItem& cell) {
  Log::Info("Type within detail ", NameOf(cell.Type));
  switch (cell.Type) {
    case DetailType::OnInventory:
      Quorvel.HUD->CloseItemDetail();
      return cell.Use();
    case DetailType::Buying:
      return cell.Buy();
    case DetailType::Selling:
      return cell.Sell();
    case DetailType::GiveToNPC:
      return cell.GiveNPC();
    case DetailType::Skill:
      return cell.UpgradeSkill();
    case DetailType::Transfer:
      return cell.Transfer();
    default:
      return;
  }
}

void JoyScroll::CloseInventory() {
  InventoryIndex = 0;
  if (ItemLoader) ItemLoader->CloseInventory();
}

// --- recipes

void JoyScrollCrafter::InputScroll(Ref<Object> inventoryObj) {
  if (!begin(inventoryObj)) return;
  if (isDetailShown() && pressed(PressBack)) return detail()->Close();
  if (!craftLoader) Log::Info("Find Game Object : GUIItemDetail");
  craftLoader = inventoryObj->Get<GUICraftLoader>();
  if (!craftLoader) return;
  if (!isDetailShown()) stepIndex();
  const Ref<Object> chosen = chosenOf(craftLoader->Canvas, static_cast<int>(craftLoader->Recipes.size()));
  if (!chosen) return;
  for (const Ref<GUICraftRecipe>& other : craftLoader->recipesdisplay)
    if (other) other->IsSelected = false;
  const Ref<GUICraftRecipe> row = chosen->Get<GUICraftRecipe>();
  if (isDetailShown() || !row) return;

  if (accepts(PressOpenNeed, 0.3f)) row->OpenNeed();
  changeNumber(*row);
  row->IsSelected = true;
  if (row->Item) chooseIngredient(*row);
  scrollToward(*chosen);
  if (row->Item && accepts(PressSeeDetail, 0.5f)) {
    Log::Info("See detail");
    if (Quorvel.HUD->tradeNumDialog) Quorvel.HUD->tradeNumDialog->No();
    row->Item->GetDetail();
  }
  craft(*row);
}

void JoyScrollCrafter::changeNumber(GUICraftRecipe& row) const {
  const float way = TriggerY.empty() || TriggerAdd.empty() ? 0 : Input::Axis(TriggerAdd);
  if (way == 0 || Quorvel.TimePressTmp > 0) return;
  row.NumberChange(way > 0 ? 1 : -1);
  Quorvel.TimePressTmp = kJoyPause;
}

void JoyScrollCrafter::chooseIngredient(GUICraftRecipe& row) {
  const auto count = static_cast<int>(row.Needs.size());
  if (count > 0 && pressed("Start")) row.NeedIndex = (row.NeedIndex + 1) % count;
  for (int i = 0; i < std::ssize(row.Needs); ++i) {
    const Ref<GUICraftItemNeed> need = row.Needs[static_cast<size_t>(i)];
    if (!need) continue;
    need->IsSelectedNeed = i == row.NeedIndex;
    if (need->IsSelectedNeed && pressed("Back")) need->SwitchOption();
  }
}

void JoyScrollCrafter::craft(GUICraftRecipe& row) const {
  if (PressCraft.empty() || !Input::IsHeld(PressCraft) || Quorvel.TimePressTmp > 0) return;
  Quorvel.TimePressTmp = 0.8f;
  if (row.IsFinished)
    row.GetComplateCraft();
  else if (row.IsCrafting)
    row.CancelCraft();
  else
    row.Craft(false);
}

void JoyScrollCrafter::CloseInventory() {
  InventoryIndex = 0;
  if (craftLoader) craftLoader->Closing();
}
