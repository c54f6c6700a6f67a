#include "engine/sound/mixer.h"
#include "engine/sound/speakers.h"

DESCRIBE(SoundSource, Component) {
  FIELDS(Clip, Volume, Pitch, Priority, Loop, PlayOnStart, Spatial, Delay)
  METHODS(Play, Stop)
}

static void fit(Mixer::Voice& voice, const SoundSource& source) {
  voice.volume = source.Volume;
  voice.pitch = source.Pitch;
  voice.priority = source.Priority;
  voice.loops = source.Loop;
  voice.spatial = source.Spatial;
  voice.place = source.object().Position();
}

void SoundSource::Play() {
  Stop();
  Mixer::Voice voice{.clip = Clip.info(), .time = static_cast<double>(-std::max(Delay, 0.0f))};
  fit(voice, *this);
  voice_ = Mixer::Get().Begin(voice);
}
void SoundSource::PlayOnce(const Sound& clip, float volume) {
  Mixer::Voice voice;
  fit(voice, *this);
  voice.clip = clip.info();
  voice.volume = volume;
  voice.loops = false;
  Mixer::Get().Begin(voice);
}
void SoundSource::Stop() { Mixer::Get().End(voice_); }
bool SoundSource::IsPlaying() const { return Mixer::Get().Find(voice_); }
float SoundSource::Time() const {
  Mixer::Voice* voice = Mixer::Get().Find(voice_);
  return voice ? static_cast<float>(std::max(voice->time, 0.0)) : 0;
}

void SoundSource::enabled() {
  if (hasStarted_ && PlayOnStart) Play();
}
void SoundSource::started() {
  hasStarted_ = true;
  if (PlayOnStart && !IsPlaying()) Play();
}
void SoundSource::lateFrame() {
  if (Mixer::Voice* voice = Mixer::Get().Find(voice_)) fit(*voice, *this);
}
void SoundSource::disabled() { Stop(); }

// --- sounds without a source

void Audio::SetVolume(float volume) { Mixer::Get().SetVolume(volume); }
float Audio::Volume() { return Mixer::Get().Volume(); }
void Audio::SetLowPass(float hertz) { Speakers::Get().SetLowPass(hertz); }
void Audio::Play(const Sound& clip, float volume) { Mixer::Get().Begin({.clip = clip.info(), .volume = volume}); }
void Audio::PlayAt(const Sound& clip, Vec3 place, float volume, int priority, float spatial) {
  Mixer::Get().Begin({.clip = clip.info(), .volume = volume, .spatial = spatial, .priority = priority, .place = place});
}
int Audio::PlayedCount(std::string_view name) { return Mixer::Get().BegunCount(std::string(name)); }
