#pragma once
#include "engine/objects/component.h"

// The menu's settings.
class GUIOptionMenu : public Component {
 public:
  void RefreshedEquipType();
  void SaveSetting(bool save);
};
