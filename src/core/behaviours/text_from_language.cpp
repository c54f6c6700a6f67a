#include "core/behaviours/text_from_language.h"

#include <algorithm>

#include "core/facade/language.h"
#include "engine/input/input.h"
#include "engine/objects/class_table.h"

DESCRIBE(TextFromLanguage, Component) { FIELDS(TextTMP, TextField, Text, TextEng, EngObj, Obj) }

static std::string withSigns(std::string text) {
  for (size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at)) {
    const size_t end = std::min(text.find('}', at), text.size());
    const std::string sign = Input::SignOf(text.substr(at + 1, end - at - 1));
    text.replace(at, end + 1 - at, sign);
    at += sign.size();
  }
  return text;
}

void TextFromLanguage::enabled() {
  if (!TextTMP && !TextField) TextField = Get<Label>();
  frame();
}

void TextFromLanguage::frame() {
  std::string signs;
  std::string_view text = IsEnglish() ? TextEng : Text;
  if (text.find('{') != std::string_view::npos) text = signs = withSigns(std::string(text));
  SetText(TextTMP, text);
  SetText(TextField, text);
  if (!EngObj || !Obj) return;
  EngObj->Show(IsEnglish());
  Obj->Show(!IsEnglish());
}
