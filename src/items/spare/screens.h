#pragma once
#include "engine/objects/component.h"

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
