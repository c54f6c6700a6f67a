#include "core/spare/sounds.h"

#include "core/quorvel.h"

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
