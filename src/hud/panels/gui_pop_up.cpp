#include "hud/panels/gui_pop_up.h"

#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/time/clock.h"
#include "engine/ui/key_focus.h"

DESCRIBE(GUIPopUp, Component) {
  FIELDS(DefaultIcon, AskingIcon, Ask, Header, Header2, WithIcon, NoIcon, ButtonText1, ButtonText2, ButtonText3,
         ButtonOk, ButtonCancel, ButtonOption3, GiveSound)
  FIELDS(NumberText, Price, PriceRow, ItemDealName, TypeItemDeal, ItemDealIcon, TypeIcon, TypeTitles, MaximumNumber)
  METHODS(Yes, No, CloseButton, YesNumber, JustClose, CloseAsking, JustCloseDialog, AddNumber, OnNumberChanged,
          ShowPrice)
}

// --- questions

// An empty question only replaces the answers.
void GUIPopUp::Asking(std::string_view header, Answer callback1, Answer callback2, const Picture& icon, bool asking) {
  Show(ButtonCancel, Ask = asking);
  SetHeader(header);
  if (icon) SetAskingIcon(icon);
  playGiveSound_ = header == "Give";
  callBack1Tmp = std::move(callback1);
  callBack2Tmp = std::move(callback2);
  if (!header.empty()) object().Show();
  if (!header.empty() && asking) KeyFocus::Surprise(0.5f);  // the second of two quick presses would answer it unread
  OnNumberChanged();
}

void GUIPopUp::Surprise() {
  constexpr double kSurprise = 0.5;  // seconds
  heedsFrom_ = Clock::RealNow() + kSurprise;
  KeyFocus::Surprise();
}

// Yellow can't be read on its paper.
void GUIPopUp::SetHeader(std::string_view header) {
  SetText(Header, Texts::Replace(std::string(header), "<color=yellow>", "<color=#B8620B>"));
}

void GUIPopUp::JustShow(std::string_view header) { tell(header, GameIcon(&GameData::WarningIcon)); }

void GUIPopUp::JustShow(std::string_view header, const Picture& icon) {
  Log::Info("Just Show!");
  tell(header, icon);
}

void GUIPopUp::tell(std::string_view header, const Picture& icon) {
  Asking(
      header, {}, [this] { object().Hide(); }, icon, false);
}

void GUIPopUp::SetAskingIcon(const Picture& icon) {
  if (!AskingIcon) return;
  AskingIcon->Shown = icon;
  AskingIcon->object().Show();
}

void GUIPopUp::CloseAksingIcon() {
  if (AskingIcon) AskingIcon->object().Hide();
}

// --- answers

// The reaction runs while the question still stands, and may put others in its own place: it is a copy that runs.
void GUIPopUp::answer(const Answer& chosen) {
  if (Clock::RealNow() < heedsFrom_) return;
  if (const Answer reaction = chosen) reaction();
  callBack1Tmp = callBack2Tmp = callBack3Tmp = {};
  callBack1NumTmp_ = {};
  close();
}

void GUIPopUp::close() {
  object().Hide();
  CloseAksingIcon();
}

void GUIPopUp::Yes() {
  itemAsk_ = {};
  Quorvel.PlayButtonSound();
  if (playGiveSound_) Quorvel.Play2DSound(GiveSound, true);
  answer(callBack1Tmp);
  Quorvel.UpdateBikes();
}

void GUIPopUp::No() {
  Quorvel.PlayButtonSound();
  JustClose();
}

void GUIPopUp::JustClose() {
  itemAsk_ = {};
  answer(callBack2Tmp);
  itemTmp_ = {};
}

void GUIPopUp::CloseButton() {
  Quorvel.PlayButtonSound();
  answer(callBack3Tmp);
}

void GUIPopUp::YesNumber() {
  if (playGiveSound_)
    Quorvel.PlayGiveSound();
  else
    Quorvel.PlayButtonSound();
  OnNumberChanged();  // what was typed last may be too much
  answer([chosen = callBack1NumTmp_, number = number()] {
    if (chosen) chosen(number);
  });
  Quorvel.UpdateBikes();
}

void GUIPopUp::CloseAsking() { close(); }

// --- what is seen

void GUIPopUp::enabled() {
  if (ItemDealIcon) ItemDealIcon->object().Hide();
}

void GUIPopUp::frame() {
  if (Price && Price->Text.empty()) Price->SetText("N/A");
  if (Header2 && Header) Header2->SetText(Header->Text);
  chooseLayout();
  if (itemTmp_) showTrade();
  Show(ButtonCancel, Ask);
  if (buttonDelay_ > 0) buttonDelay_ -= Clock::FrameTime();
}

void GUIPopUp::chooseLayout() {
  if (!AskingIcon) return;
  const bool hasIcon = AskingIcon->object().IsShown() && AskingIcon->Shown;
  Show(WithIcon, hasIcon);
  Show(NoIcon, !hasIcon);
}
