#include "core/spare/sounds.h"

#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/sound/sound_behaviours.h"
#include "engine/ui/controls.h"

DESCRIBE(AudioVolume, Component) { FIELDS(Audio) }
DESCRIBE(DropdownTrigger, Component) {
  FIELDS(DropDown, SelectedSFX)
  METHODS(OnDropdownValueChanged)
}

void AudioVolume::created() {
  if (!Audio) Audio = Get<SoundSource>();
}
void AudioVolume::frame() {
  if (Audio) Audio->Volume = Quorvel.SFXVolume;
}

void DropdownTrigger::OnDropdownValueChanged(int) { Quorvel.Play2DSound(SelectedSFX); }
