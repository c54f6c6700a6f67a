#pragma once
#include <string>

#include "engine/ui/ui_rect.h"

// Gives a window, a corner of the screen or a single control the size that the player chose in the settings, as far as
// there is room. It grows from its pivot; what the window above it has grown already counts. What it can't grow is made
// up by larger letters, wherever these have room.
class SizedByPlayer : public Component {
 public:
  // Of the screen at the usual size, with all that grows beside it. Nothing: its own rectangle and a margin.
  Vec2 Needs;
  // So small may its rectangle become inside, for what lies there to grow more: lists get shorter. Nothing: it keeps
  // it.
  Vec2 Least;
  static inline int Changes = 0;  // of any one's size: whoever keeps clear of them looks again

  void created() override;
  void enabled() override { fit(); }
  void lateFrame() override;

 private:
  void fit();
  void growLetters(float grown);

  Vec2 usual_;
  float fittedFor_ = 0;
  bool hasLargerLetters_ = false;
};

// For a text in a window that fills the screen already: its letters grow instead.
class LettersSizedByPlayer : public Component {
 public:
  bool KeepsToItsRoom = false;  // its rectangle doesn't grow with it
  float Above = 0;              // it grows up the screen, and there must be room for this over it
  float Grown = 1;              // together with its window

  void created() override;
  void frame() override;

 private:
  Vec2 findRoom() const;  // nothing: as much as it wants
  bool fits() const;

  float fontSize_ = 0, lineHeight_ = 0;
  float tried_ = 0;  // with this text, in this room
  std::string text_;
  Vec2 room_;
};

// Stays where it is until a neighbour that grows pushes it aside, and is never wider than the room between the two.
class KeepBetween : public Component {
 public:
  Ref<UiRect> Left, Right;
  float Gap = 8;

  void created() override;
  void lateFrame() override;

 private:
  float usualX_ = 0, usualWidth_ = 0;
  int seenChanges_ = -1;
  Vec2 screen_;
};
