#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/sound/clip.h"

// Everything that sounds, heard or not. Each voice keeps its own time by the frames, so that the game goes the same way
// with and without a sound device. The most important voices get the device's channels; another that gets one later is
// heard from where it is by then.
class Mixer {
 public:
  static Mixer& Get();

  struct Voice {
    const Sound::Info* clip = nullptr;
    float volume = 1, pitch = 1, spatial = 0;
    int priority = 128;
    bool loops = false;
    Vec3 place;
    double time = 0;  // seconds into the clip; below 0 it has yet to begin

    int id = 0, channel = -1;
    float bend = 1;             // of the pitch that is heard, so that no two blows sound the same
    float room = 1;             // share of its volume that is left to it among others that began just before
    float heard = 0, side = 0;  // volume and side at the listener
  };
  int Begin(Voice voice);  // its id; 0 where there is nothing new to hear
  Voice* Find(int id);     // none once it has ended
  const std::vector<Voice>& Voices() const { return voices_; }
  void End(int id);

  void Frame();  // time passes, and the device hears of it
  void Clear();
  int BegunCount(const std::string& name) const;
  float Volume() const { return volume_; }
  void SetVolume(float volume);

 private:
  Voice* justBegun(const Voice& same);
  void findLostSpeakers();
  void listen();
  void makeRoom();
  void shareChannels();
  void release(Voice& voice);

  std::vector<Voice> voices_;
  std::map<std::string, int> begun_;
  int lastId_ = 0;
  float volume_ = 1;
};
