#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/sound/sound.h"

// What is known of a sound file without reading it whole.
struct Sound::Info {
  std::string name, file;
  int rate = 44100, channels = 1;
  int64_t frames = 0;
  bool isTuned = false;  // has notes that are to fit the music
  double Length() const { return static_cast<double>(frames) / rate; }
  bool IsLong() const { return Length() > 10; }  // tunes: read while they play
};

// Reads the samples of a sound, from any place in it.
class ClipReader {
 public:
  ClipReader(const Sound::Info& clip, bool mono);  // mono: both sides mixed, since only those can have a place
  ~ClipReader();
  ClipReader(const ClipReader&) = delete;

  void Seek(double seconds);
  // Up to so many frames; past the end it goes on from the start if it loops. Empty: there is nothing more.
  std::vector<int16_t> Read(int64_t frames, bool loops);
  int Channels() const { return mono_ ? 1 : clip_.channels; }

 private:
  const Sound::Info& clip_;
  bool mono_;
  void* file_;
};
