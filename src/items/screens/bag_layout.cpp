#include "items/screens/bag_layout.h"

#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"
#include "items/screens/gui_items_loader.h"

DESCRIBE(BagLayout, Component) {
  FIELDS(List, Grid, WideColumns, NarrowColumns, NarrowScale, OnlyWide, OnlyOwn, PaperPlace, PaperRight, PaperMiddle,
         Things, MePage, MeMark, HealthBar, EnergyBar, FoodBar)
  METHODS(ShowMe)
}
DESCRIBE(PaperPlacer, Component) { FIELDS(Paper, OnlyFloating) }

void BagLayout::enabled() { ShowMe(false); }

void BagLayout::frame() {
  layOut();
  showCondition();
}

void BagLayout::ShowMe(bool on) {
  Show(MePage, on);
  Show(MeMark, on);
  Show(Things, !on);
  layOut();
  if (!on || !List || !Quorvel.HUD) return;
  List->HideSort();
  Quorvel.HUD->CloseItemDetail();
  Quorvel.HUD->RefreshPreviewCharacter();
}

// The window fills the screen as it is: for a larger "GUI Size" a row has fewer and larger slots.
static int columnsForPlayer(int usual) {
  return std::max(1, Numbers::RoundEven(static_cast<float>(usual) / std::max(1.0f, Quorvel.GUIScale)));
}

void BagLayout::layOut() {
  const Ref<PlayerHUD> hud = Quorvel.HUD;
  if (!hud || !List || !List->Item || !Grid || !PaperPlace) return;
  const bool hasRecipes = IsOpen(hud->crafter), isWide = !hasRecipes && !IsOpen(hud->inventory2);
  ShowAll(OnlyWide, isWide);
  ShowAll(OnlyOwn, isWide && List->Type == DetailType::OnInventory);
  List->KeepsDetail = !hasRecipes && !IsShown(MePage);
  PaperPlace->object().Show(List->KeepsDetail);
  PaperPlace->At.x = isWide ? PaperRight : PaperMiddle;

  const float height = Grid->Size.y * Grid->object().Scale().y;
  const int usual = isWide ? WideColumns : NarrowColumns;
  List->Columns = columnsForPlayer(usual);
  const float scale = (isWide ? 1 : NarrowScale) * static_cast<float>(usual) / static_cast<float>(List->Columns);
  List->ShowSlot = List->Columns * (isWide ? 5 : 6);
  Grid->object().SetScale(scale);
  Grid->Size = {static_cast<float>(List->Columns) * (List->Item->Size.x + List->Spacing), height / scale};
}

// What is eaten here is seen at once.
void BagLayout::showCondition() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  auto fill = [](const Ref<ValueBar>& bar, float value, float most) {
    if (!bar) return;
    bar->Value = value;
    bar->ValueMax = most;
  };
  fill(HealthBar, player->HealthPoint, player->HealthPointMax);
  fill(EnergyBar, player->Status.Energy, player->Status.EnergyMax);
  fill(FoodBar, player->Status.Food, player->Status.FoodMax);
}

void PaperPlacer::lateFrame() {
  const Ref<BagLayout> bag = Find::First<BagLayout>();
  const bool isInBag = bag && bag->PaperPlace && bag->PaperPlace->object().IsActive();
  ShowAll(OnlyFloating, !isInBag);
  if (Paper) Paper->At = isInBag ? bag->PaperPlace->At : Vec2();
}
