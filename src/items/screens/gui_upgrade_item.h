#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// The forge: makes an item stronger, or breaks it.
class GUIUpgradeItem : public Component {
 public:
  Color ColorUpgraded{0, 0, 0, 0};  // the chosen glow
  Sound SoundSuccess, SoundFail, InsUsedSound;
  std::vector<Sound> BreakSounds;
};
