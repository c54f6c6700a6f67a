#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// Plays the game's effects. The same sound isn't begun twice within a moment unless the caller wants it.
class AudioManager : public Component {
 public:
  std::vector<Ref<SoundSource>> Audio2Ds;  // flat sounds that still play
  Ref<SoundSource> Sounder;                // the template of every source

  void Play2DSound(const Sound& sfx, float volume, bool multiple);
  void Play3DSound(const Sound& sound, Vec3 position, float volume, int priority, bool loop, float spatialBlend);
  void Play3DSoundFollow(const Sound& sound, Ref<Object> following, float volume);
  void DestoryListAudio(Ref<SoundSource> audio);

  void lateFrame() override;

 private:
  bool isCanPlay(const Sound& sfx) const;
  Ref<SoundSource> makeSource(const Sound& clip, Vec3 position, const std::string& name, float volume);
};

// The music: fades from one song to the next.
class BGMController : public Component {
 public:
  std::vector<std::string> MusicName;
  Ref<SoundSource> AudioSound;
  Sound loadedSong, nextSong;
  int CurrentIndexSong = -1;
  float targetVolume = 0;

  void PlaySong(int index);

  void started() override;
  void lateFrame() override;
};

// Eases the volume of everything, so that no scene begins with a bang.
class VolumeStartController : public Component {
 public:
  float Speed = 0.01f, TargetVolume = 0;

  void enabled() override;
  void frame() override;
};
