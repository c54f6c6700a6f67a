#include "engine/sound/hearing.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <sndfile.hh>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/sound/mixer.h"
#include "engine/sound/speakers.h"

namespace {
constexpr int kSamplesAFrame = Speakers::kRate / 60;

struct {
  bool listens = false;
  std::unique_ptr<SndfileHandle> file;
  long frames = 0;
  float peak = 0;
  std::string pile;  // began most often within a moment
  int pileSize = 0;
} ear;

// What began within the last three frames can't be told apart.
void countPiles() {
  constexpr double kMoment = 0.05;
  std::map<const Sound::Info*, int> begun;
  for (const Mixer::Voice& voice : Mixer::Get().Voices())
    if (voice.time > 0 && voice.time <= kMoment && voice.heard > 0.001f && !voice.loops) ++begun[voice.clip];
  for (const auto& [clip, count] : begun)
    if (count > ear.pileSize) ear.pile = clip->name, ear.pileSize = count;
}

std::string decibels(float level) { return Numbers::Fixed(20 * std::log10(std::max(level, 1e-5f)), 1) + " dB"; }
}  // namespace

bool Hearing::Begin(const std::string& recording) {
  ear = {};
  if (!Speakers::Get().OpenUnheard()) return Log::Error("Sound can't be mixed here"), false;
  ear.listens = true;
  if (recording.empty()) return true;
  ear.file = std::make_unique<SndfileHandle>(recording, SFM_RDWR, SF_FORMAT_WAV | SF_FORMAT_FLOAT, 2, Speakers::kRate);
  if (ear.file->error() != 0) return Log::Error("The sound can't be kept in ", recording), false;
  ear.file->seek(0, SEEK_END);
  return true;
}

void Hearing::Frame() {
  if (!ear.listens) return;
  const std::vector<float> samples = Speakers::Get().Hear(kSamplesAFrame);
  for (const float x : samples) ear.peak = std::max(ear.peak, std::abs(x));
  if (ear.file) ear.file->write(samples.data(), static_cast<sf_count_t>(samples.size()));
  ++ear.frames;
  countPiles();
}

void Hearing::End() {
  if (!ear.listens) return;
  ear.listens = false;
  ear.file.reset();
  Log::Info("Heard ", ear.frames / 60, " s: peak ", decibels(ear.peak), "; most at once: ", ear.pileSize, " x ",
            ear.pile);
  if (HasClipped()) Log::Error("The sound clips");
}

bool Hearing::HasClipped() {
  constexpr float kUnheard = 1.6f;  // 4 dB beyond full scale, for a moment
  return ear.peak > kUnheard;
}
