#include "hud/widgets/rect_transform_extensions.h"

#include "engine/drawing/camera.h"

DESCRIBE(ScaleFit, Component) { FIELDS(Scale, ImageRender, Icon) }

namespace RectTransformExtensions {
void SetLeft(UiRect& rect, float left) { rect.SetOffsetMin({left, rect.OffsetMin().y}); }
void SetRight(UiRect& rect, float right) { rect.SetOffsetMax({-right, rect.OffsetMax().y}); }
void SetTop(UiRect& rect, float top) { rect.SetOffsetMax({rect.OffsetMax().x, -top}); }
void SetBottom(UiRect& rect, float bottom) { rect.SetOffsetMin({rect.OffsetMin().x, bottom}); }

static void setBothHeights(UiRect& rect, float y) {
  rect.SetOffsetMax({rect.OffsetMax().x, y});
  rect.SetOffsetMin({rect.OffsetMin().x, y});
}
void SetAncorTop(UiRect& rect, float) { setBothHeights(rect, 1); }
void SetAncorLow(UiRect& rect, float) { setBothHeights(rect, 0); }
void SetMiddle(UiRect& rect, float top) { rect.SetOffsetMax({0.5f, top + 0.5f}); }

bool IsBecomeVisible(const UiRect& rect) {
  const Box box = rect.ScreenBox();
  return box.Max().y >= 0 && box.min.y <= Screen::Size().y;
}
}  // namespace RectTransformExtensions

void ScaleFit::enabled() { fit(); }
void ScaleFit::lateFrame() { fit(); }

void ScaleFit::fit() {
  if (!ImageRender) return;
  ImageRender->object().SetScale({Scale, Scale, 1});
  ImageRender->Image = Icon;
}
