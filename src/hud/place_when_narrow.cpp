#include "hud/place_when_narrow.h"

#include <utility>

DESCRIBE(PlaceWhenNarrow, Component) { FIELDS(Below, Anchor, Pivot, At, Size) }

void PlaceWhenNarrow::enabled() { lateFrame(); }

void PlaceWhenNarrow::lateFrame() {
  const Ref<Canvas> canvas = Canvas::Of(object());
  if (canvas && (canvas->Size().x < Below) != isNarrow_) swap();
}

void PlaceWhenNarrow::swap() {
  const Ref<UiRect> rect = Get<UiRect>();
  if (!rect) return;
  std::swap(rect->Anchor, Anchor);
  std::swap(rect->Pivot, Pivot);
  std::swap(rect->At, At);
  std::swap(rect->Size, Size);
  isNarrow_ = !isNarrow_;
}
