#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Dropdown;
class Label;

// Small things that choose a text by the player's language, or take their shape from a text.

struct LanguageTextShow {
  std::string Text, TextEng;
};

// A drop-down list whose entries follow the language.
class DropDownText : public Component {
 public:
  Ref<Dropdown> DropDown;
  std::vector<LanguageTextShow> Languages;
  void started() override;
  void frame() override;
};

struct LanguageText {
  std::string Text, TextENG;
  bool Break = false;  // the round stops here
  float Duration = 0;
};

// Tips that take turns.
class Tips : public Component {
 public:
  std::vector<LanguageText> Texts;
  Ref<Label> MainText;
  int Index = 0;
  float Duration = 10;
  void ResetTime();
  void DisplayTipText();
  void frame() override;

 private:
  float timeTmp_ = 0;
  bool isStop_ = false;
};
