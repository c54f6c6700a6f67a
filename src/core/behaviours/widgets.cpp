#include "core/behaviours/widgets.h"

#include <algorithm>

#include "engine/drawing/sprite.h"
#include "engine/ui/controls.h"

DESCRIBE(ButtonPairIcon, Component) { FIELDS(BT, Icon, InactiveColor) }
DESCRIBE(CircleMask, Component) { FIELDS(Value, ValueMax, SpritesMask, Masker) }

void ButtonPairIcon::started() {
  if (Icon) usual_ = Icon->Tint;
}
void ButtonPairIcon::lateFrame() {
  if (BT && Icon) Icon->Tint = BT->CanBeUsed() ? usual_ : InactiveColor;
}

void CircleMask::frame() {
  if (!Masker || SpritesMask.empty() || ValueMax <= 0) return;
  const int count = static_cast<int>(SpritesMask.size());
  const float step = ValueMax / static_cast<float>(count);
  const int index = Value > step ? count - Numbers::ToInt(Value / step) : count - 1;
  Masker->Image = SpritesMask[static_cast<size_t>(std::clamp(index, 0, count - 1))];
}
