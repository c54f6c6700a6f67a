#pragma once
#include <map>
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

// The music: fades from one song to the next, and is softer while a jingle plays. A song that comes back within some
// minutes goes on where it was.
class BGMController : public Component {
 public:
  std::vector<std::string> MusicName;  // sounds of the folder BGM
  Ref<SoundSource> AudioSound;
  int CurrentIndexSong = -1;
  Sound DangerSong;                // goes over the place's own while danger is near...
  std::vector<Sound> BattleSongs;  // ... but not over these
  std::vector<Sound> Jingles;      // short tunes among the effects

  void PlaySong(int index);

  void started() override;
  void lateFrame() override;

 private:
  struct Left {
    float at = 0;     // seconds into the song
    double when = 0;  // by the clock
  };
  const Sound& wantedSong();
  float wantedVolume() const;
  void begin(const Sound& song);

  Sound nextSong_;
  std::map<std::string, Left> left_;  // by song
  bool isDanger_ = false;
  double dangerSeen_ = 0, dangerAsked_ = 0;
};

// Eases the volume of everything, so that no scene begins with a bang.
class VolumeStartController : public Component {
 public:
  float Speed = 0.01f, TargetVolume = 0;

  void enabled() override;
  void frame() override;
};
