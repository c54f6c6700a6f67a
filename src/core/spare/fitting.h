#pragma once
#include <vector>

#include "engine/objects/component.h"

class Sprite;
class UiRect;

enum class SideType { Up, Down, Left, Right };

// A panel of several pages: on very wide screens one at a time, changed by a button.
class GUIFixed : public Component {
 public:
  std::vector<Ref<UiRect>> Pages;
  Ref<Object> SwitchBT;
  Ref<UiRect> ParrentWork;
  void Switch();
  void frame() override;

 private:
  void layOut();
  void showOnly(int page);
  int showIndex_ = 0, actualShow_ = -1;
};

// Sticks to an edge of the view, keeping its place along it.
class ToScreenEdge : public Component {
 public:
  SideType Side = SideType::Up;
  Vec3 Offset;
  void enabled() override;
  void frame() override;

 private:
  Vec3 oldPosition_;
};

// Scales elements with the width of another.
class KeepScaleRect : public Component {
 public:
  Ref<UiRect> Rect;
  std::vector<Ref<UiRect>> Objects;
  float BaseSize = 43;
  void lateFrame() override;
};

// Stretches an element with the drawn size of another.
class RectScaleFillter : public Component {
 public:
  Ref<UiRect> TargetRect, Rect;
  float Width = 354, Height = 354;
  void created() override;
  void lateFrame() override;
};

// Gives an element the size of another.
class GUICopyRectScale : public Component {
 public:
  Vec2 ScaleMult{1, 1};
  Ref<UiRect> Source, Target;
  void frame() override;
};

// Smaller on screens at least twice as wide as high.
class FixScaleGUI : public Component {
 public:
  Ref<UiRect> Rect;
  float ScaleMultTarget = 0.9f;
  void started() override;
  void lateFrame() override;

 private:
  Vec3 scaleTmp_;
};

// Scales a rectangle by how the screen compares to the one it was made for, anew at each showing.
class ScaleByScreenSize : public Component {
 public:
  Ref<UiRect> Rect;  // none: its own
  float PerfectWidth = 1920, PerfectHeight = 1080;
  bool AllAAxis = true;  // else the width decides for both
  float EnableDelay = 0;
  void enabled() override;

 private:
  void scale();
};

// Moves the equipment panel by the shape of the screen.
class FixedRatio : public Component {
 public:
  Ref<UiRect> EqipUI;
  float RectPosition = 50;
  void frame() override;
};

// A sprite that covers the whole view: always...
class FitScreenSize : public Component {
 public:
  Ref<Object> TransformObject;
  Ref<Sprite> Renderer;
  float ScaleMult = 0.0015f;  // times how far the camera sees: by so much it reaches beyond the edges
  void frame() override;
};
// ... or as the view is when it begins.
class SpriteRendererFitScreen : public Component {
 public:
  Ref<Sprite> SpriteRender;
  void started() override;
};
