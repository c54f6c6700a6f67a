#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Dropdown;
class Particles;

// Small things that sound by themselves.

// Follows the player's volume for effects, as a share of the volume it began with.
class VolumeGame : public Component {
 public:
  Ref<SoundSource> Audio;
  void started() override;
  void frame() override;

 private:
  float startVolume_ = 1;
};

// Sounds some time after its scene begins, once or several times, and whenever it is tapped. It may wobble and sparkle.
class PlaySoundOnStart : public Component {
 public:
  std::vector<Sound> Sounds;
  float Delay = 3;
  bool IsPlayed = false;
  int RepeatCount = 0;
  Ref<Object> Graphic;
  Ref<Particles> FX;

  void Select() { play(); }
  void PlayAgain();

  void frame() override;
  void lateFrame() override;

 private:
  void play();
  float stunTmp_ = 0, timeTmp_ = 0;
  int playCount_ = 0;
};

// One sound of a place, by chance: always, or between two hours of the day.
class RandomSound : public Component {
 public:
  std::vector<Sound> Sounds;
  bool IsLoop = true;
  float VolumeMult = 1;
  bool AllTime = true;
  float HourStart = 6, HourEnd = 18;
  uint64_t Delay = 0;  // samples before it begins
  bool FadeOut = false;
  float TimeFade = 0;

  void Ending();  // goes on alone, and is gone when it has faded

  void started() override;
  void frame() override;

 private:
  void begin();
  Ref<SoundSource> audioSource_;
  float timeTmp_ = 0;
  bool playing_ = false;
};

// A drop-down list that clicks when another entry is chosen.
class DropdownSoundHandler : public Component {
 public:
  Ref<Dropdown> dropdown;
  int lastSelectedIndex = 0;
  static void PlaySound();
  void started() override;
  void pointerPressed(const PointerPress&) override { PlaySound(); }
};
