#pragma once
#include <string>
#include <string_view>

#include "engine/objects/component.h"

// A sound of data/sounds, named by its path without ending ("step-grass-1"). Empty where there is none.
class Sound {
 public:
  struct Info;
  Sound() = default;
  explicit Sound(const Info* info) : info_(info) {}
  static Sound Load(std::string_view path);
  static bool Exists(std::string_view path);

  explicit operator bool() const { return info_; }
  bool operator==(const Sound&) const = default;
  std::string Name() const;
  const Info* info() const { return info_; }

 private:
  const Info* info_ = nullptr;
};
template <>
struct ValueOf<Sound> {
  static void read(Sound& sound, const Data& data, Reading& reading);
};

// A place that sounds: loops, engines, music. "Playing" holds from the call of Play to the end of the sound. Its fields
// can be changed while it plays, but for Clip and Delay, which count from the next Play.
class SoundSource : public Component {
 public:
  Sound Clip;
  float Volume = 1, Pitch = 1;
  int Priority = 128;                      // 0 is heard first when too many play
  bool Loop = false, PlayOnStart = false;  // at each showing
  float Spatial = 1;                       // 0: the same everywhere, 1: from its place
  float Delay = 0;                         // seconds before it starts

  void Play();
  void PlayOnce(const Sound& clip, float volume = 1);  // beside the own clip
  void Stop();
  bool IsPlaying() const;
  float Time() const;  // seconds into the clip

  void enabled() override;
  void started() override;
  void lateFrame() override;
  void disabled() override;

 private:
  int voice_ = 0;
  bool hasStarted_ = false;
};

// The listener sits at the main camera. Without a sound device all this is silent, and time passes the same.
namespace Audio {
void SetVolume(float volume);  // of everything, 0 to 1
float Volume();
void SetLowPass(float hertz);                    // 22000: off
void Play(const Sound& clip, float volume = 1);  // flat
void PlayAt(const Sound& clip, Vec3 place, float volume = 1, int priority = 128, float spatial = 1);
int PlayedCount(std::string_view name);  // how often a sound was begun since the start, for tests
}  // namespace Audio
