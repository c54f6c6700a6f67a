#pragma once
#include "engine/base/color.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/event.h"
#include "engine/pictures/picture.h"
#include "engine/text/font.h"
#include "engine/ui/ui_rect.h"

struct UiElement;

// What an element shows. A touch stops at the first element that catches touches.
class Graphic : public Component {
 public:
  Color Tint;
  bool CatchesTouches = true;

  virtual void draw(const UiElement& element) const = 0;

 protected:
  Graphic() = default;
};

enum class Filling { Whole, Right, Left, Up, Down, Radial };

// A picture in a rectangle. Pictures with borders are drawn as nine-slices: filled in part, these become shorter, while
// others are cut.
class Image : public Graphic {
 public:
  Picture Shown;  // none: a plain area in the Tint
  Filling Fill = Filling::Whole;
  float Amount = 1;        // share that is filled
  bool KeepShape = false;  // fits inside instead of stretching
  bool Tiled = false;
  Paint Look = Paint::Normal;
  Masking Mask = Masking::None;  // by the nearest UiMask above

  // What a control shows while it is pressed or off. Shown and Tint stay as the game set them.
  void ShowInstead(Picture picture, Color shade);
  void draw(const UiElement& element) const override;

 private:
  Picture instead_;
  Color shade_;
};
// Cuts what lies below it to its rectangle.
class UiMask : public Component {};

// Text, plain or with tags. Text gives back exactly what was set; its size can be read at once.
class Label : public Graphic {
 public:
  Label() { CatchesTouches = false; }
  std::string Text;
  float FontSize = 28;
  float LineHeight = 0;
  bool Rich = true, Wrap = true;
  bool ShrinkToFit = false;  // smaller letters rather than text that is cut off, down to 60 %
  bool OnDark = false;       // the dark colours of its tags are drawn lighter
  Font::Align Align = Font::Align::Left;
  enum class VerticalAlign { Top, Middle, Bottom } Vertical = VerticalAlign::Middle;
  float Weight = 0.43f;  // an outline in the text's own colour: stronger strokes
  Color Outline{0, 0, 0, 0};
  float OutlineWidth = 0;      // pixels
  int VisibleCharacters = -1;  // for typing; -1: all
  Event OnLink;                // a tapped <link=id>, with its id

  void SetText(std::string_view text);
  Vec2 NeededSize() const;    // for the present text at the present width
  float NeededWidth() const;  // on one line
  int Lines() const;
  std::string LinkAt(Vec2 screen) const;  // of the link at a point of the screen, or ""

  void draw(const UiElement& element) const override;
  void pointerClicked(const PointerPress& press) override;

 private:
  friend class TextField;
  struct Set;
  Set set(Vec2 room) const;
  float fittingSize(Vec2 room) const;
  Vec2 pointInText(const Set& set, Vec2 screen) const;
  int characterAt(Vec2 screen) const;  // the nearest place for a caret

  // The size at which a text was found to fit, for as long as it stays the same.
  mutable std::shared_ptr<const Font::Layout> fitted_;
  mutable Vec2 fittedRoom_;
  mutable float fittedSize_ = 0;
  bool isInField_ = false;  // it shows no more than its room
  bool isMarked_ = false;   // all of it, in a field: the next letter replaces it
  int caret_ = -1;          // of a text field that is being written in: after so many characters
  float shift_ = 0;         // ... which moves its text to keep the caret in view
};

// Writes where there is something to write on: panels may lack any of their texts.
inline void SetText(const Ref<Label>& label, std::string_view text) {
  if (label) label->SetText(text);
}
