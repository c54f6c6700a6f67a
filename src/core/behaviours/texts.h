#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Dropdown;
class Label;
class UiRect;

// Small things that choose a text by the player's language, or take their shape from a text.

// One of the very first texts, when only the save knows the player's choice.
class LanguageFromSave : public Component {
 public:
  Ref<Label> MyText;
  std::string Text, TextENG;
  void started() override;
};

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

// Objects that are there only while there is something to read.
class ShowIfNotEmptyUIText : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  Ref<Label> TextChecker, TMPTextChecker;
  void frame() override;
};

// A panel as high as its text needs, and at least MaximumHeight.
class SizeFromText : public Component {
 public:
  Ref<Label> TextConntent;
  Ref<UiRect> Rect;
  float FontSize = 10, MaximumHeight = 100;
  void frame() override;
};

// A plate as wide as the first line of its text.
class ElementFromText : public Component {
 public:
  Ref<Label> TextTMP, TextUI;
  float Size = 50;
  void started() override;
  void frame() override;
};

// Keeps a label between two lines, larger the farther they are apart.
class TimeTextToCharacter : public Component {
 public:
  Ref<UiRect> TimeRect, LineUp, LineDown;
  float ScaleMult = 0.5f, ScaleMin = 1, ScaleMax = 1;
  void lateFrame() override;
};
