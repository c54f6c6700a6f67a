#include "engine/sound/speakers.h"

#include <AL/al.h>
#include <AL/alc.h>
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/data/data_files.h"

static constexpr int kChannels = 32;
// Long sounds are read a tenth of a second at a time, two and a half seconds ahead: no frame reads much, and a slow one
// doesn't stop the music.
static constexpr int kBuffers = 25, kBuffersAFrame = 2;

struct Speakers::Channel {
  ALuint source = 0;
  // For long sounds.
  std::unique_ptr<ClipReader> reader;
  std::vector<ALuint> buffers;
  int rate = Speakers::kRate;
  bool loops = false, ended = false;
};

Speakers& Speakers::Get() {
  static Speakers speakers;
  return speakers;
}
Speakers::~Speakers() { Close(); }

// --- the device

static const bool speakersAreRead = DataFiles::AddReader("speakers.conf", [] {});  // by the sound library

bool Speakers::Open() {
  setenv("ALSOFT_CONF", DataFiles::Path("speakers.conf").c_str(), /*overwrite*/ 0);
  const int attributes[] = {ALC_FREQUENCY, kRate, ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  const bool isOpen = open(alcOpenDevice(nullptr), attributes);
  hasBeenHeard_ |= isOpen;
  return isOpen;
}
bool Speakers::IsLost() const {
  ALCint isConnected = ALC_FALSE;
  if (device_) alcGetIntegerv(static_cast<ALCdevice*>(device_), ALC_CONNECTED, 1, &isConnected);
  return hasBeenHeard_ && !isConnected;
}
bool Speakers::OpenUnheard(bool limits) {
  const int attributes[] = {ALC_FREQUENCY,
                            kRate,
                            ALC_FORMAT_TYPE_SOFT,
                            ALC_FLOAT_SOFT,
                            ALC_FORMAT_CHANNELS_SOFT,
                            ALC_STEREO_SOFT,
                            ALC_HRTF_SOFT,
                            ALC_FALSE,
                            ALC_OUTPUT_LIMITER_SOFT,
                            limits ? ALC_TRUE : ALC_FALSE,
                            0};
  return open(alcLoopbackOpenDeviceSOFT(nullptr), attributes);
}
std::vector<float> Speakers::Hear(int frames) {
  std::vector<float> samples(static_cast<size_t>(frames) * 2);
  if (device_) alcRenderSamplesSOFT(static_cast<ALCdevice*>(device_), samples.data(), frames);
  return samples;
}

bool Speakers::open(void* device, const int* attributes) {
  Close();
  if (!device) return false;
  device_ = device;
  ALCcontext* context = alcCreateContext(static_cast<ALCdevice*>(device), attributes);
  context_ = context;
  if (!context || !alcMakeContextCurrent(context)) {
    Close();
    return false;
  }
  alDistanceModel(AL_NONE);  // the mixer knows how far things are
  for (int i = 0; i < kChannels; ++i) {
    auto channel = std::make_unique<Channel>();
    alGenSources(1, &channel->source);
    if (alGetError() != AL_NO_ERROR) break;  // fewer will do
    alSourcei(channel->source, AL_SOURCE_RELATIVE, AL_TRUE);
    channels_.push_back(std::move(channel));
  }
  if (alcIsExtensionPresent(static_cast<ALCdevice*>(device), "ALC_EXT_EFX")) {
    alGenFilters(1, &filter_);
    alFilteri(filter_, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
  }
  return true;
}

void Speakers::Close() {
  if (context_) {
    for (int i = 0; i < Channels(); ++i) {
      End(i);
      alDeleteSources(1, &channels_[static_cast<size_t>(i)]->source);
    }
    for (auto& [clip, buffer] : buffers_) alDeleteBuffers(1, &buffer);
    if (filter_) alDeleteFilters(1, &filter_);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(static_cast<ALCcontext*>(context_));
  }
  if (device_) alcCloseDevice(static_cast<ALCdevice*>(device_));
  channels_.clear();
  buffers_.clear();
  device_ = context_ = nullptr;
  filter_ = 0;
  lowPass_ = 22000;
}

void Speakers::SetVolume(float volume) {
  if (context_) alListenerf(AL_GAIN, volume);
}

void Speakers::SetLowPass(float hertz) {
  if (hertz == lowPass_) return;
  lowPass_ = hertz;
  if (!filter_) return;
  // The filter is told how much is left at 5,000 Hz.
  float left = hertz >= 22000 ? 1 : 1 / std::sqrt(1 + std::pow(5000 / std::max(hertz, 10.0f), 2.0f));
  alFilterf(filter_, AL_LOWPASS_GAINHF, left);
  for (const auto& channel : channels_)
    alSourcei(channel->source, AL_DIRECT_FILTER, left < 1 ? static_cast<ALint>(filter_) : AL_FILTER_NULL);
}

// --- channels

bool Speakers::IsFree(int number) const {
  const Channel& channel = *channels_[static_cast<size_t>(number)];
  if (channel.reader && !channel.ended) return false;
  ALint state = 0;
  alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
  return state != AL_PLAYING;
}

static ALenum formatOf(int channels) { return channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

unsigned Speakers::bufferOf(const Sound::Info& clip, bool mono) {
  std::pair<const Sound::Info*, bool> key{&clip, mono};
  auto known = std::ranges::find_if(buffers_, [&](const auto& b) { return b.first == key; });
  if (known != buffers_.end()) return known->second;
  ClipReader reader(clip, mono);
  std::vector<int16_t> samples = reader.Read(clip.frames, false);
  ALuint buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, formatOf(reader.Channels()), samples.data(), static_cast<ALsizei>(samples.size() * 2),
               clip.rate);
  buffers_.push_back({key, buffer});
  return buffer;
}

void Speakers::Begin(int number, const Sound::Info& clip, double from, bool loops, bool mono, const Tone& tone) {
  End(number);
  Channel& channel = *channels_[static_cast<size_t>(number)];
  Set(number, tone);
  if (clip.IsLong()) {
    channel.reader = std::make_unique<ClipReader>(clip, mono);
    channel.reader->Seek(from);
    channel.rate = clip.rate;
    channel.loops = loops;
    channel.ended = false;
    channel.buffers.resize(kBuffers);
    alGenBuffers(kBuffers, channel.buffers.data());
    for (int i = 0; i < kBuffers; ++i) fill(channel, channel.buffers[static_cast<size_t>(i)]);
  } else {
    alSourcei(channel.source, AL_BUFFER, static_cast<ALint>(bufferOf(clip, mono)));
    alSourcei(channel.source, AL_LOOPING, loops);
    if (from > 0) alSourcef(channel.source, AL_SEC_OFFSET, static_cast<float>(from));
  }
  alSourcePlay(channel.source);
}

void Speakers::Set(int number, const Tone& tone) {
  ALuint source = channels_[static_cast<size_t>(number)]->source;
  alSourcef(source, AL_GAIN, tone.volume);
  alSourcef(source, AL_PITCH, std::clamp(tone.pitch, 0.1f, 4.0f));
  alSource3f(source, AL_POSITION, tone.side, 0, -std::sqrt(std::max(0.0f, 1 - tone.side * tone.side)));
}

void Speakers::End(int number) {
  Channel& channel = *channels_[static_cast<size_t>(number)];
  alSourceStop(channel.source);
  alSourcei(channel.source, AL_BUFFER, 0);  // lets go of all that were queued
  alSourcei(channel.source, AL_LOOPING, AL_FALSE);
  if (!channel.buffers.empty()) alDeleteBuffers(static_cast<ALsizei>(channel.buffers.size()), channel.buffers.data());
  channel.buffers.clear();
  channel.reader.reset();
}

// --- long sounds

void Speakers::fill(Channel& channel, unsigned buffer) {
  if (channel.ended) return;
  std::vector<int16_t> samples = channel.reader->Read(channel.rate / 10, channel.loops);
  if (samples.empty()) {
    channel.ended = true;
    return;
  }
  alBufferData(buffer, formatOf(channel.reader->Channels()), samples.data(), static_cast<ALsizei>(samples.size() * 2),
               channel.rate);
  alSourceQueueBuffers(channel.source, 1, &buffer);
}

void Speakers::Feed() {
  for (const auto& channel : channels_) {
    if (!channel->reader || channel->ended) continue;
    ALint played = 0;
    alGetSourcei(channel->source, AL_BUFFERS_PROCESSED, &played);
    for (int i = 0; i < std::min(played, kBuffersAFrame); ++i) {
      ALuint buffer = 0;
      alSourceUnqueueBuffers(channel->source, 1, &buffer);
      fill(*channel, buffer);
    }
    ALint state = 0;
    alGetSourcei(channel->source, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED && !channel->ended) alSourcePlay(channel->source);  // it was read too late
  }
}
