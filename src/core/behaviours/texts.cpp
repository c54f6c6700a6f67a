#include "core/behaviours/texts.h"

#include <algorithm>
#include <cmath>

#include "core/clock/timers.h"
#include "core/facade/language.h"
#include "engine/base/texts.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "persistence/store/save_tool.h"

RECORD(LanguageTextShow) { FIELDS(Text, TextEng) }
RECORD(LanguageText) { FIELDS(Text, TextENG, Break, Duration) }
DESCRIBE(LanguageFromSave, Component) { FIELDS(MyText, Text, TextENG) }
DESCRIBE(DropDownText, Component) { FIELDS(DropDown, Languages) }
DESCRIBE(Tips, Component) {
  FIELDS(Texts, MainText, Duration)
  METHODS(ResetTime)
}
DESCRIBE(ShowIfNotEmptyUIText, Component) { FIELDS(Objects, TextChecker, TMPTextChecker) }
DESCRIBE(SizeFromText, Component) { FIELDS(TextConntent, Rect, FontSize, MaximumHeight) }
DESCRIBE(ElementFromText, Component) { FIELDS(TextTMP, TextUI, Size) }
DESCRIBE(TimeTextToCharacter, Component) { FIELDS(TimeRect, LineUp, LineDown, ScaleMult, ScaleMin, ScaleMax) }

void LanguageFromSave::started() {
  if (MyText) MyText->SetText(SaveTool::GetInt("LANGUAGE") <= 0 ? TextENG : Text);
}

void DropDownText::started() {
  if (!DropDown) DropDown = Get<Dropdown>();
}
void DropDownText::frame() {
  if (!DropDown || Languages.size() < DropDown->Options.size()) return;
  std::vector<std::string> options;
  for (size_t i = 0; i < DropDown->Options.size(); ++i)
    options.push_back(IsEnglish() ? Languages[i].TextEng : Languages[i].Text);
  if (options != DropDown->Options) DropDown->SetOptions(std::move(options));
}

void Tips::frame() {
  if (isStop_ || Texts.empty()) return;
  if (!IsDue(timeTmp_, Duration)) return;
  Index = (Index + 1) % static_cast<int>(Texts.size());
  DisplayTipText();
  if (isStop_) Log::Info("Should Stop!");
}
void Tips::ResetTime() {
  isStop_ = false;
  Index = 0;
  timeTmp_ = 0;
  DisplayTipText();
}
void Tips::DisplayTipText() {
  if (Index < 0 || Index >= static_cast<int>(Texts.size())) return;
  const LanguageText& tip = Texts[static_cast<size_t>(Index)];
  Duration = tip.Duration;
  isStop_ = tip.Break;
  if (MainText) MainText->SetText(IsEnglish() ? tip.TextENG : tip.Text);
}

void ShowIfNotEmptyUIText::frame() {
  const auto isEmpty = [](const Ref<Label>& label) { return label && label->Text.empty(); };
  const bool isShown = !isEmpty(TextChecker) && !isEmpty(TMPTextChecker);
  ShowAll(Objects, isShown);
}

void SizeFromText::frame() {
  if (TextConntent && Rect) Rect->SetHeight(std::max(MaximumHeight, TextConntent->NeededSize().y * FontSize));
}

void ElementFromText::started() {
  if (!TextUI) TextUI = Get<Label>();
}
void ElementFromText::frame() {
  const Ref<UiRect> rect = Get<UiRect>();
  if (!rect) return;
  const Ref<Label> label = TextUI ? TextUI : TextTMP;
  const std::string_view text = label ? std::string_view(label->Text) : "";
  rect->SetWidth(Size * 0.5f * static_cast<float>(Texts::Length(text.substr(0, text.find('\n')))));
}

void TimeTextToCharacter::lateFrame() {
  if (!TimeRect || !LineUp || !LineDown) return;
  const float up = LineUp->LocalPosition().y, down = LineDown->LocalPosition().y;
  TimeRect->SetLocalPosition({TimeRect->LocalPosition().x, (up + down) / 2});
  TimeRect->object().SetScale(std::clamp(ScaleMult * std::abs(up - down) / 30, ScaleMin, ScaleMax));
}
