#include "core/spare/texts.h"

#include <algorithm>
#include <cmath>

#include "core/behaviours/text_from_language.h"
#include "core/behaviours/texts.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "engine/objects/class_table.h"

DESCRIBE(TextFromLanguageTMP, TextFromLanguage) {}
DESCRIBE(RemoveThaiText, Component) { FIELDS(TextToFind) }
DESCRIBE(LanguageFromSave, Component) { FIELDS(MyText, Text, TextENG) }
DESCRIBE(ShowIfNotEmptyUIText, Component) { FIELDS(Objects, TextChecker, TMPTextChecker) }
DESCRIBE(SizeFromText, Component) { FIELDS(TextConntent, Rect, FontSize, MaximumHeight) }
DESCRIBE(ElementFromText, Component) { FIELDS(TextTMP, TextUI, Size) }
DESCRIBE(TimeTextToCharacter, Component) { FIELDS(TimeRect, LineUp, LineDown, ScaleMult, ScaleMin, ScaleMax) }

void RemoveThaiText::started() {
  std::erase_if(TextToFind, [](char c) { return (c < 'a' || c > 'z') && (c < 'A' || c > 'Z'); });
}

void LanguageFromSave::started() {
  if (MyText) MyText->SetText(SaveTool::GetInt("LANGUAGE") <= 0 ? TextENG : Text);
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
