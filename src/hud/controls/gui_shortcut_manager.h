#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIItem;

// The bar of quick slots.
class GUIShortcutManager : public Component {
 public:
  std::vector<Ref<GUIItem>> Shortcuts;
};
