#pragma once
#include <vector>

#include "engine/ui/controls.h"

// Over all its siblings.
class KeepDown : public Component {
 public:
  Ref<Object> KeepObject, Root;
  void frame() override;
};

// As wide as a text and a margin; with a second margin also as high.
class KeepMiddle : public Component {
 public:
  Ref<Label> TextBase;
  Ref<UiRect> Rect;
  Vec2 Offset;
  void frame() override;
};

// Lower, the narrower the screen is.
class KeepPosition : public Component {
 public:
  Ref<Object> NameText;
  float Scale = 3300;
  void started() override;
};

// Where another one is.
class KeepRectPosition : public Component {
 public:
  Ref<UiRect> TargetRect, MyRect;
  void frame() override;
};

// Without margins.
class KeepZero : public Component {
 public:
  Ref<UiRect> Rect;
  void frame() override;
};

// The texts that are seen, in a row toward the left.
class LineArranger : public Component {
 public:
  std::vector<Ref<Label>> ObjectList;
  void frame() override;
};

// As large as a text and a margin.
class RectSizeAlong : public Component {
 public:
  Ref<Label> TargetText, TargetTextTMP;  // the second wins
  Ref<UiRect> AlongRect;
  Vec2 Offset;
  void lateFrame() override;
};

// Where an element would stand on a desktop.
class PCPosition : public Component {
 public:
  Ref<UiRect> Self;
  Vec2 Position;
};
