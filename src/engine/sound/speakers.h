#pragma once
#include <memory>
#include <vector>

#include "engine/sound/clip.h"

// The sound device with its few dozen channels. What plays on which is the mixer's business; without a device there are
// no channels, and nothing is heard.
class Speakers {
 public:
  static constexpr int kRate = 44100;
  static Speakers& Get();
  ~Speakers();

  bool Open();
  bool IsLost() const;  // the desktop's sound server has ended; Open finds it once it is back
  // Nobody hears it, but Hear() tells what would be heard: as it is mixed, or with its peaks held down as for a device.
  bool OpenUnheard(bool limits = false);
  std::vector<float> Hear(int frames);  // left and right in turn, 44,100 a second
  void Close();

  struct Tone {
    float volume = 1, pitch = 1;
    float side = 0;  // -1 left to 1 right; only for mono
  };
  int Channels() const { return static_cast<int>(channels_.size()); }
  bool IsFree(int channel) const;
  void Begin(int channel, const Sound::Info& clip, double from, bool loops, bool mono, const Tone& tone);
  void Set(int channel, const Tone& tone);
  void End(int channel);
  void SetVolume(float volume);
  void SetLowPass(float hertz);
  void Feed();  // reads on in what is too long to be read at once

 private:
  struct Channel;
  bool open(void* device, const int* attributes);
  unsigned bufferOf(const Sound::Info& clip, bool mono);
  void fill(Channel& channel, unsigned buffer);

  void *device_ = nullptr, *context_ = nullptr;
  bool hasBeenHeard_ = false;
  std::vector<std::unique_ptr<Channel>> channels_;
  std::vector<std::pair<std::pair<const Sound::Info*, bool>, unsigned>> buffers_;  // of short clips, once each
  unsigned filter_ = 0;
  float lowPass_ = 22000;
};
