#include "skills/jobs/merchant/investing/gui_invester.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "skills/jobs/merchant/investing/invest_widgets.h"

DESCRIBE(GUIInvester, Component) {
  FIELDS(Investings, SuccessSound, FailSound, Instance, Canvas, Loader, GraphLoader, HeaderText, MoneyText, NameText,
         InputPrice, InputPanel, BackButton, BackButtonIcon, UpIcon, DownIcon, AllIn, Candle)
  METHODS(OpenInvestor, CloseTrader, OpenList, LookGraph, CloseGraph, GoBack, ShowInput, EndEdited, OnSelected,
          AddPrice, PressUp, PressDown, CancelAllIn, Backbutton, AddMoreGraph, AddMoreGraphInstance)
}

void GUIInvester::OpenInvestor() {
  Show(BackButton, false);
  object().Show();
}

void GUIInvester::CloseTrader() {
  Show(BackButton, false);
  object().Hide();
}

void GUIInvester::enabled() {
  loadStake();
  capStake();
  showStake();
  loadMarket();
  OpenList();
  markSkill(false);
}

void GUIInvester::disabled() {
  if (Scenes::Unloading()) return;
  Quorvel.PlayButtonSound();
  setCooldown();
}

void GUIInvester::frame() {
  soundResult();
  followCalendar();
  storeStakeWhenSettled();
  const Investor* const looked = Sector(LastLookingIndex);
  if (looked && BackButtonIcon) BackButtonIcon->Shown = looked->State == Investor::kUp ? UpIcon : DownIcon;
  ShowInput(looked && looked->State == Investor::kNone);
  showTexts(looked);
}

void GUIInvester::showTexts(const Investor* looked) {
  if (const Ref<CharacterInventory> purse = Played::Inventory()) SetText(MoneyText, Numbers::Grouped(purse->Money));
  SetText(HeaderText, Tr("Investing", "ลงทุน"));
  if (!looked) return;
  SetText(NameText, Str(Tr("Profit <color=yellow>", "กำไร <color=yellow>"), SkillData.SkilledPointPlus * 100,
                        Tr("% </color> from <color=#242424>", "% </color> จาก <color=#242424>"), looked->ShownName(),
                        "</color>"));
}

// --- the two pages

void GUIInvester::OpenList() {
  Quorvel.PlayPaperSound();
  if (GraphLoader) GraphLoader->Close();
  if (!Loader) return;
  Loader->Show();
  int32_t index = 0;
  Rows::Build(Canvas, Instance, Investings, [&](GUIInvestingInstance& row, const Investor&) {
    row.Main = this;
    row.LookingIndex = index;
    Sector(index++)->InvestInstance = &row;
  });
}

void GUIInvester::LookGraph(int32_t lookIndex) {
  const Investor* const inv = Sector(lookIndex);
  if (!inv) return;
  capStake();
  showStake();
  Quorvel.PlayPaperSound();
  Show(Loader, false);
  if (GraphLoader) GraphLoader->Open(*this, lookIndex);
  LastLookingIndex = lookIndex;
  if (!AllIn) return;
  if (inv->State == Investor::kNone)
    AllIn->Close();
  else
    AllIn->SetAllIn(inv->Price, inv->State == Investor::kUp, inv->Percent);
}

void GUIInvester::CloseGraph() {
  Show(Loader);
  if (GraphLoader) GraphLoader->Close();
  const Investor* const looked = Sector(LastLookingIndex);
  if (looked && looked->InvestInstance) KeyFocus::Lead(looked->InvestInstance->Get<Control>());
}

void GUIInvester::GoBack() {
  if (GraphLoader && GraphLoader->object().IsShown()) return CloseGraph();
  if (Quorvel.HUD) Quorvel.HUD->CloseButton();
}

// --- the stake

void GUIInvester::ShowInput(bool s) {
  Show(InputPanel, s);
  Show(BackButton, !IsShown(InputPanel));
}

bool GUIInvester::capStake() {
  const Ref<CharacterInventory> purse = Played::Inventory();
  if (!purse || purse->Money >= SellPrice) return false;
  SellPrice = purse->Money;
  return true;
}

void GUIInvester::showStake() {
  if (InputPrice) InputPrice->Set(Numbers::Grouped(SellPrice));
}

void GUIInvester::OnSelected() {
  if (InputPrice) InputPrice->Set(Texts::Replace(InputPrice->Text, ",", ""));
}

void GUIInvester::EndEdited() {
  if (!InputPrice) return;
  SellPrice = Numbers::IntOr0(Texts::Replace(InputPrice->Text, ",", ""));
  const bool wasTooMuch = capStake();
  SellPrice = std::max(SellPrice, 1);
  timeSaveTmp = 1;
  if (wasTooMuch) {
    tellLack();
    Quorvel.PlayErrorSound();
  } else {
    Quorvel.PlayMoneySound();
  }
  showStake();
}

void GUIInvester::AddPrice(int32_t val) {
  SellPrice = Numbers::ToInt(static_cast<double>(SellPrice) + val);
  timeSaveTmp = 1;
  capStake();
  if (!InputPrice) return;
  SellPrice = std::max(SellPrice, 1);
  showStake();
}
