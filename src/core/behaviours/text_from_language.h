#pragma once
#include <string>

#include "engine/ui/graphics.h"

// A caption that stands in both languages and shows the player's. "{Hit}" becomes the sign of that button of
// data/input.json, "{Pad a}" that of one key.
class TextFromLanguage : public Component {
 public:
  Ref<Label> TextTMP, TextField;  // neither: the label on the same object
  std::string Text, TextEng;      // Thai, English
  Ref<Object> EngObj, Obj;        // shown with one language only

  void enabled() override;
  void frame() override;
};
