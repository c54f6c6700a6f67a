#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

// How pixels meet what is behind them, and how they are coloured.
enum class Paint { Normal, Add, Grey, Glow, Silhouette };  // Add: light; Glow: not darkened by the night
enum class Masking { None, Inside, Outside };              // drawn only inside or outside the masks in its SortingGroup

// The sorting layers, back to front; order and then depth decide within one.
enum class SortingLayer { Sky, Far, Back, Default, Front, Ground, Effects, UI, AlwaysTop };

class SortingGroup;

// What is drawn in the world shares this: where in the order, in which colour.
class Drawn : public Component {
 public:
  Color Tint;
  SortingLayer Sorting = SortingLayer::Default;
  int Order = 0;  // signed, 16 bits
  Paint Look = Paint::Normal;
  Masking Mask = Masking::None;

  virtual Box Bounds() const = 0;  // in the world
  bool IsSeen() const;             // in the main camera's view

 protected:
  Drawn() = default;

 private:
  friend class DrawList;
  mutable Ref<SortingGroup> group_;  // the nearest above, found again when its place or a group changes
  mutable uint64_t groupKnownAt_ = 0;
};

// One picture at its object's place.
class Sprite : public Drawn {
 public:
  Picture Image;
  bool FlipX = false;
  Vec2 Size;         // with both above 0: stretched to this, in world units; with borders as a nine-slice
  Vec2 Tiles{1, 1};  // repeated so many times to the right and up
  float Filled = 1;  // share that is drawn, from the left
  float CutTop = 0;  // share that is left out at the top: hair under a hat
  Color Foot;        // multiplied with the tint, fully at the lower edge and not at all at the upper one
  Color Shade;       // multiplied with the tint. It belongs to the place of the picture, as on the far arm of a figure

  Box Bounds() const override;
};

// Cuts a shape out of the sprites of its SortingGroup that ask for masking. A group has one.
class SpriteMask : public Component {
 public:
  Picture Image;
  float Cutoff = 0.2f;  // pixels more transparent than this don't count
};

// Everything below it is drawn as one thing: at one place in the order, sorted among itself.
class SortingGroup : public Component {
 public:
  SortingLayer Sorting = SortingLayer::Default;
  int Order = 0;

  void enabled() override { ++changes_; }
  void disabled() override { ++changes_; }

 private:
  friend class DrawList;
  static uint32_t changes_;
  mutable int number_ = 0;  // in the list of the present picture
  mutable uint32_t round_ = 0;
};

// A band of colours across the whole view, behind everything: the sky. Each colour stands at a height from 0, the top,
// to 1, the horizon.
struct ColorStop {
  float At = 0;
  Color Value;
};
class SkyGradient : public Drawn {
 public:
  std::vector<ColorStop> Stops;
  Box Bounds() const override;
};
