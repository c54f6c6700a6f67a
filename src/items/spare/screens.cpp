#include "items/spare/screens.h"

DESCRIBE(ItemHoverPick, Component) { FIELDS(CursorIndex) }
DESCRIBE(GUIEquip, Component) {}
DESCRIBE(ColorSelector, Component) { FIELDS(Picker) }
