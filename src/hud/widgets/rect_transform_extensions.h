#pragma once
#include "engine/drawing/sprite.h"
#include "engine/ui/ui_rect.h"

// The insets of a rectangle from its anchors, one side at a time.
namespace RectTransformExtensions {
void SetLeft(UiRect& rect, float left);
void SetRight(UiRect& rect, float right);
void SetTop(UiRect& rect, float top);
void SetBottom(UiRect& rect, float bottom);
void SetAncorTop(UiRect& rect, float top);
void SetAncorLow(UiRect& rect, float top);
void SetMiddle(UiRect& rect, float top);
bool IsBecomeVisible(const UiRect& rect);  // it reaches into the height of the screen
}  // namespace RectTransformExtensions

// Keeps the sprite of an icon at one size, whatever else scales it.
class ScaleFit : public Component {
 public:
  float Scale = 1;
  Ref<Sprite> ImageRender;
  Picture Icon;

  void enabled() override;
  void lateFrame() override;

 private:
  void fit();
};
