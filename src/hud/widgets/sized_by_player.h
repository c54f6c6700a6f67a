#pragma once
#include "engine/ui/ui_rect.h"

// Gives a window or a corner of the screen the size that the player chose in the settings, as far as there is room. It
// grows from its pivot.
class SizedByPlayer : public Component {
 public:
  // Of the screen at the usual size, with all that grows beside it. Nothing: its own rectangle and a margin.
  Vec2 Needs;

  void enabled() override { lateFrame(); }
  void lateFrame() override;
};

// For a text in a window that fills the screen already: its letters grow instead.
class LettersSizedByPlayer : public Component {
 public:
  void created() override;
  void frame() override;

 private:
  float fontSize_ = 0, lineHeight_ = 0;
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
};
