#pragma once

#include "engine/drawing/light.h"
#include "engine/drawing/sprite.h"
#include "engine/ui/controls.h"
#include "items/definitions/item_types.h"

class ColorPicker;

// Names the pointer's picture over its object.
class ItemHoverPick : public Component {
 public:
  int32_t CursorIndex = 3;
};

// Marks a part of the panel below.
class GUIEquip : public Component {};

// Belongs to a picker.
class ColorSelector : public Component {
 public:
  Ref<ColorPicker> Picker;
};
