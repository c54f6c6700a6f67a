#include "engine/sound/mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/drawing/camera.h"
#include "engine/sound/hearing.h"
#include "engine/sound/speakers.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

static constexpr size_t kMostVoices = 256;

Mixer& Mixer::Get() {
  static Mixer mixer;
  return mixer;
}

// How much higher or lower a sound is played, each time unlike the time before. Chance isn't asked: the game goes the
// same way whatever is heard.
static float Bend(int time) {
  constexpr float kGoldenRatio = 0.618034f, kMost = 0.06f;
  const float part = static_cast<float>(time % 1000) * kGoldenRatio;
  return 1 + kMost * (2 * (part - std::floor(part)) - 1);
}

// A hundred things that drop at once are one thud: added up they would only be too loud.
Mixer::Voice* Mixer::justBegun(const Voice& same) {
  constexpr double kMoment = 0.05;
  constexpr float kNear = 5;
  const auto found = std::ranges::find_if(voices_, [&](const Voice& v) {
    return v.clip == same.clip && !v.loops && v.time >= 0 && v.time < kMoment &&
           (same.spatial == 0 || (v.place - same.place).Length() < kNear);
  });
  return found == voices_.end() ? nullptr : &*found;
}

int Mixer::Begin(Voice voice) {
  if (!voice.clip) return 0;
  const int before = begun_[voice.clip->name]++;
  if (!voice.loops && voice.time == 0) {
    if (Voice* same = justBegun(voice)) {
      same->volume = std::max(same->volume, voice.volume);
      return 0;
    }
    if (voice.spatial > 0 && !voice.clip->isTuned) voice.bend = Bend(before);
  }
  voice.id = ++lastId_;
  if (voices_.size() >= kMostVoices) {  // the least important makes room, which may be the new one
    auto least =
        std::ranges::max_element(voices_, [](const Voice& a, const Voice& b) { return a.priority < b.priority; });
    if (least->priority < voice.priority) return 0;
    release(*least);
    voices_.erase(least);
  }
  voices_.push_back(voice);
  return voice.id;
}

Mixer::Voice* Mixer::Find(int id) {  // ids grow along the list
  auto at = std::ranges::lower_bound(voices_, id, {}, &Voice::id);
  return id > 0 && at != voices_.end() && at->id == id ? &*at : nullptr;
}

void Mixer::End(int id) {
  if (Voice* voice = Find(id)) {
    release(*voice);
    voices_.erase(voices_.begin() + (voice - voices_.data()));
  }
}

void Mixer::release(Voice& voice) {
  if (voice.channel >= 0) Speakers::Get().End(voice.channel);
  voice.channel = -1;
}

void Mixer::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
  Speakers::Get().SetVolume(volume_);
}

int Mixer::BegunCount(const std::string& name) const {
  auto found = begun_.find(name);
  return found == begun_.end() ? 0 : found->second;
}

void Mixer::Clear() {
  for (Voice& voice : voices_) release(voice);
  voices_.clear();
  begun_.clear();
  SetVolume(1);
}

// --- each frame

void Mixer::Frame() {
  findLostSpeakers();
  listen();
  makeRoom();
  shareChannels();
  for (Voice& voice : voices_)
    voice.time += static_cast<double>(Clock::RealFrameTime() * (voice.time < 0 ? 1 : voice.pitch));
  std::erase_if(voices_, [&](Voice& voice) {
    double length = voice.clip->Length();
    if (voice.time < length) return false;
    if (voice.loops) {
      voice.time = std::fmod(voice.time, length);
      return false;
    }
    return true;  // its channel plays out what is left of it
  });
  Speakers::Get().Feed();
}

// What sounds goes on from where it is by then.
void Mixer::findLostSpeakers() {
  constexpr uint64_t kFramesBetween = 120;
  if (Clock::Frame() % kFramesBetween != 0 || !Speakers::Get().IsLost()) return;
  for (Voice& voice : voices_) release(voice);
  Speakers::Get().Open();
  SetVolume(volume_);
}

// The camera stands well in front of the world and zooms by moving. So the listener is put into the world's plane at
// the middle of the picture: what can be seen is heard, the nearer the louder, and what lies a few pictures away is
// not.
void Mixer::listen() {
  Ref<Camera> camera = Camera::Main();
  Vec2 ear = camera ? camera->object().Position().xy() : Vec2{};
  float half = camera ? std::max(camera->HalfWidth(), 1.0f) : 8;
  for (Voice& voice : voices_) {
    Vec3 way = voice.place - Vec3(ear);
    float loud = 1;
    if (camera) {
      float far = std::clamp((way.Length() - half * 0.5f) / (half * 3), 0.0f, 1.0f);
      loud = (1 - far) * (1 - far);
    }
    float spatial = std::clamp(voice.spatial, 0.0f, 1.0f);
    voice.heard = std::clamp(voice.volume, 0.0f, 1.0f) * (1 + (loud - 1) * spatial) * voice.room;
    voice.side = camera ? std::clamp(way.x / (half * 1.5f), -1.0f, 1.0f) * 0.8f * spatial : 0;
  }
}

// Shots, blows and shouts of one moment are a crowd: added up they would be louder than anything can play.
void Mixer::makeRoom() {
  constexpr double kMoment = 0.2;
  constexpr float kMost = 2;  // full volumes
  float crowd = 0;
  for (const Voice& voice : voices_)
    if (!voice.loops && voice.time >= 0 && voice.time < kMoment) crowd += voice.heard;
  if (crowd <= kMost) return;
  for (Voice& voice : voices_)
    if (!voice.loops && voice.time == 0 && voice.channel < 0) voice.heard *= voice.room = kMost / crowd;
}

void Mixer::shareChannels() {
  Speakers& speakers = Speakers::Get();
  if (speakers.Channels() == 0) return;
  std::vector<Voice*> wanting;
  for (Voice& voice : voices_) {
    if (voice.time >= 0 && voice.heard > 0.001f)
      wanting.push_back(&voice);
    else
      release(voice);
  }
  std::ranges::stable_sort(wanting, [](const Voice* a, const Voice* b) {
    return a->priority != b->priority ? a->priority < b->priority : a->heard > b->heard;
  });
  size_t most = static_cast<size_t>(speakers.Channels());
  for (size_t i = most; i < wanting.size(); ++i) release(*wanting[i]);
  wanting.resize(std::min(wanting.size(), most));

  std::vector<bool> taken(most);
  for (Voice* voice : wanting)
    if (voice->channel >= 0) taken[static_cast<size_t>(voice->channel)] = true;
  auto freeChannel = [&] {  // better one where nothing plays out
    for (bool mustBeSilent : {true, false})
      for (size_t i = 0; i < most; ++i)
        if (!taken[i] && (!mustBeSilent || speakers.IsFree(static_cast<int>(i)))) {
          taken[i] = true;
          return static_cast<int>(i);
        }
    return -1;
  };
  for (Voice* voice : wanting) {
    Speakers::Tone tone{voice->heard, voice->pitch * voice->bend, voice->side};
    if (voice->channel < 0) {
      voice->channel = freeChannel();
      speakers.Begin(voice->channel, *voice->clip, voice->time, voice->loops, voice->spatial > 0, tone);
    } else {
      speakers.Set(voice->channel, tone);
    }
  }
}

static const bool soundPart = EnginePart::Add([] {
  EnginePart part("sound", PartPlace::Sound);
  part.start = [](const StartOptions& options) {
    if (options.headless && options.listens) return Hearing::Begin(options.recording);
    if (!options.headless && !Speakers::Get().Open())
      Log::Warning("There is no sound device: the game plays in silence");
    return true;
  };
  part.beforeDrawing = [] {
    Mixer::Get().Frame();
    Hearing::Frame();
  };
  part.stop = [] {
    Hearing::End();
    Mixer::Get().Clear();
    Speakers::Get().Close();
  };
  return part;
}());
