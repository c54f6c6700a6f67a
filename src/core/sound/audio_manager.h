#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

// Plays the game's effects. The same flat sound isn't begun twice within a moment unless the caller wants it.
class AudioManager : public Component {
 public:
  std::vector<Ref<SoundSource>> Audio2Ds;  // the flat sounds that are playing
  Ref<SoundSource> Sounder;                // the template of every source; none: a bare one

  void Play2DSound(const Sound& sfx, float volume, bool multiple);
  void Play3DSound(const Sound& sound, Vec3 position, float volume, int priority, bool loop, float spatialBlend);
  void Play3DSoundFollow(const Sound& sound, Ref<Object> following, float volume);
  void DestoryListAudio(Ref<SoundSource> audio);

 private:
  bool isCanPlay(const Sound& sfx) const;
  Ref<SoundSource> makeSource(const std::string& name, const Sound& clip, Vec3 position, float volume) const;
};

// A sound that stands somewhere for as long as it plays.
class SounderObject : public Component {
 public:
  Ref<SoundSource> MyAudio;

  void lateFrame() override;
  void destroyed() override;
};

// The music: fades from one song to the next, which begins at its beginning. Places that share a song let it play on.
class BGMController : public Component {
 public:
  std::vector<std::string> MusicName;  // sounds of the folder BGM
  Ref<SoundSource> AudioSound;
  int CurrentIndexSong = -1;

  void PlaySong(int index);

  void started() override;
  void lateFrame() override;

 private:
  Sound nextSong_;
};

// Eases the volume of everything, so that no scene begins with a bang.
class VolumeStartController : public Component {
 public:
  float Speed = 0.01f, TargetVolume = 0;

  void enabled() override;
  void frame() override;
};
