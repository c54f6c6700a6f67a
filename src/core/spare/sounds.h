#pragma once

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Dropdown;

// Follows the player's volume for effects.
class AudioVolume : public Component {
 public:
  Ref<SoundSource> Audio;
  void created() override;
  void frame() override;
};

// Sounds when another entry of a list is chosen; bound to it in data.
class DropdownTrigger : public Component {
 public:
  Ref<Dropdown> DropDown;
  Sound SelectedSFX;
  void OnDropdownValueChanged(int index);
};
