#include "world/spare/drawing_order.h"

#include "engine/base/numbers.h"
#include "engine/drawing/particles.h"

DESCRIBE(SorterPosition, Component) { FIELDS(SpriteRenderer, DevideValue) }
DESCRIBE(PairSpriteMask, Component) { FIELDS(SpriteRender, Mask) }
DESCRIBE(FixMask, Component) { FIELDS(SpriteRender, Mask) }
DESCRIBE(SetCanvasCamera, Component) { FIELDS(MainHUDCanvas) }
DESCRIBE(OnVisible, Component) {}

void SorterPosition::started() {
  if (!SpriteRenderer) SpriteRenderer = Get<SortingGroup>();
}

void SorterPosition::frame() {
  if (SpriteRenderer && DevideValue != 0)
    SpriteRenderer->Order = Numbers::ToInt(object().Position().x / static_cast<float>(DevideValue));
}

void PairSpriteMask::frame() {
  if (SpriteRender && Mask) Mask->Image = SpriteRender->Image;
}
