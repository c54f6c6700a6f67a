#include "core/behaviours/texts.h"

#include "core/clock/timers.h"
#include "core/facade/language.h"
#include "engine/base/texts.h"
#include "engine/ui/controls.h"

RECORD(LanguageTextShow) { FIELDS(Text, TextEng) }
RECORD(LanguageText) { FIELDS(Text, TextENG, Break, Duration) }
DESCRIBE(DropDownText, Component) { FIELDS(DropDown, Languages) }
DESCRIBE(Tips, Component) {
  FIELDS(Texts, MainText, Duration)
  METHODS(ResetTime)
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
  if (!CountTo(timeTmp_, Duration)) return;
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
