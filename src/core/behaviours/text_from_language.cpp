#include "core/behaviours/text_from_language.h"

#include "core/facade/language.h"
#include "engine/objects/class_table.h"

DESCRIBE(TextFromLanguage, Component) { FIELDS(TextTMP, TextField, Text, TextEng, EngObj, Obj) }

void TextFromLanguage::enabled() {
  if (!TextTMP && !TextField) TextField = Get<Label>();
  frame();
}

void TextFromLanguage::frame() {
  const std::string& text = IsEnglish() ? TextEng : Text;
  SetText(TextTMP, text);
  SetText(TextField, text);
  if (!EngObj || !Obj) return;
  EngObj->Show(IsEnglish());
  Obj->Show(!IsEnglish());
}
