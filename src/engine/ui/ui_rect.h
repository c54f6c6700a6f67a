#pragma once
#include "engine/objects/component.h"

// Where a rectangle holds on to its parent, in shares of the parent from its lower left corner. In data a name
// ("top-left", "center", "stretch", "stretch-top", ...) or [minX, minY, maxX, maxY].
struct Anchors {
  Vec2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
  bool operator==(const Anchors&) const = default;
};
template <>
struct ValueOf<Anchors> {
  static void read(Anchors& anchors, const Data& data, Reading& reading);
};

// A rectangle of the interface. Lengths are in pixels of a screen 1280 x 720, y up. All of it can be read in the very
// call that set something: nothing waits for the end of the frame.
class UiRect : public Component {
 public:
  Anchors Anchor;
  Vec2 Pivot{0.5f, 0.5f};
  Vec2 At;    // from the anchor to the pivot
  Vec2 Size;  // beyond what the anchors span; where they are one point, the whole size

  Vec2 DrawnSize() const;
  float Width() const { return DrawnSize().x; }
  float Height() const { return DrawnSize().y; }
  void SetWidth(float width);  // whatever the anchors are
  void SetHeight(float height);
  // The insets: distances of the lower left and upper right corners from their anchors.
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsetMin(Vec2 offset);
  void SetOffsetMax(Vec2 offset);
  void Stretch(float left = 0, float right = 0, float top = 0, float bottom = 0);  // over the whole parent

  Vec2 LocalPosition() const;  // of the pivot, from the parent's pivot
  void SetLocalPosition(Vec2 position);
  Box CanvasBox() const;  // on the canvas, origin at its centre; for elements that aren't turned
  Box ScreenBox() const;  // pixels of the screen, origin at the lower left
  bool Contains(Vec2 screenPoint) const;
};

// The top of an interface: its rectangle is the screen, at least 1280 x 720 at any resolution, or a board in the world.
class Canvas : public Component {
 public:
  int Order = 0;                // among canvases
  bool InWorld = false;         // drawn at its object's place, 100 pixels to a unit
  bool BelowAlwaysTop = false;  // the world's topmost sorting layer is drawn over it
  bool UsesSafeArea = true;     // keeps clear of camera holes and round corners

  Vec2 Size() const;
  Vec2 FromWorld(Vec3 world) const;  // a point of the world on this canvas, origin at its centre
  Vec2 FromScreen(Vec2 pixels) const;
  static Ref<Canvas> Of(const Object& object);
  static Ref<Canvas> Main();  // the first on the screen
};

// Fades and blocks everything below it at once.
class UiGroup : public Component {
 public:
  float Alpha = 1;
  bool CatchesTouches = true, Usable = true;
  bool InFront = false;  // drawn over all else on its canvas, and not cut by what lies above it: lists that open
};
