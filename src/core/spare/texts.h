#pragma once
#include <string>
#include <vector>

#include "core/behaviours/text_from_language.h"
#include "engine/objects/component.h"
#include "engine/ui/graphics.h"

class Label;
class UiRect;

// A caption in both languages, under the name that rich texts have.
class TextFromLanguageTMP : public TextFromLanguage {};

// Leaves only the Latin letters of its text.
class RemoveThaiText : public Component {
 public:
  std::string TextToFind;

  void started() override;
};

// One of the very first texts, when only the save knows the player's choice.
class LanguageFromSave : public Component {
 public:
  Ref<Label> MyText;
  std::string Text, TextENG;
  void started() override;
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
