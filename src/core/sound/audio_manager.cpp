/*
 * Sources made by makeSource sit on an object that also carries a SounderObject. That component
 * destroys the object once the source stops, and its destruction takes the source out of Audio2Ds,
 * the list isCanPlay searches for repeats. 3D sounds that neither loop nor follow skip all this
 * and go to Audio::PlayAt. Music runs apart: PlaySong only notes the wanted song, and lateFrame
 * fades the old clip out before it swaps them. The volume of everything is eased up from 0 by a
 * component of its own.
 */
#include "core/sound/audio_manager.h"

#include <algorithm>
#include <cmath>

#include "core/ext/ext.h"
#include "core/quorvel.h"

DESCRIBE(AudioManager, Component) { FIELDS(Sounder) }
DESCRIBE(SounderObject, Component) { FIELDS(MyAudio) }
DESCRIBE(BGMController, Component) { FIELDS(MusicName, AudioSound) }
DESCRIBE(VolumeStartController, Component) { FIELDS(Speed) }

void AudioManager::Play2DSound(const Sound& sfx, float volume, bool multiple) {
  if (!sfx || (!multiple && !isCanPlay(sfx))) return;
  // The number is the present length of the list, so a name can come back after removals and is no
  // key.
  const Ref<SoundSource> source = makeSource(Str("2DAudio", Audio2Ds.size()), sfx, {}, volume);
  if (!source) return;
  source->object().SetLasting();  // a door is heard to its end
  source->Spatial = 0;
  source->Priority = 50;
  source->Play();
  Audio2Ds.push_back(source);
}

// Ten coins in one frame are one clink.
bool AudioManager::isCanPlay(const Sound& sfx) const {
  // A clip 0.15 s into its playing blocks a second one; at 0.25 s the second starts and overlaps
  // the first.
  constexpr float kMoment = 0.2f;
  return std::ranges::none_of(Audio2Ds, [&](const Ref<SoundSource>& source) {
    return source && source->Clip == sfx && source->IsPlaying() && source->Time() < kMoment;
  });
}

void AudioManager::DestoryListAudio(Ref<SoundSource> audio) {
  // Empty references are swept out along with the given source.
  std::erase_if(Audio2Ds, [&](const Ref<SoundSource>& source) { return !source || source == audio; });
}

Ref<SoundSource> AudioManager::makeSource(const std::string& name, const Sound& clip, Vec3 position,
                                          float volume) const {
  const Ref<Object> place = Sounder ? Object::Copy(Sounder->object()) : Object::Make(name);
  if (!place) return {};
  place->SetName(name);
  place->SetPosition(position);
  const Ref<SoundSource> source = Ext::NeedComponent<SoundSource>(*place);
  source->Clip = clip;
  source->Volume = volume;
  Ext::NeedComponent<SounderObject>(*place)->MyAudio = source;
  return source;
}

void AudioManager::Play3DSound(const Sound& sound, Vec3 position, float volume, int priority, bool loop,
                               float spatialBlend) {
  if (!sound) return;
  // The order of these tests matters: a nonzero priority returns before loop and spatialBlend are
  // looked at, so only priority 0 can loop.
  if (priority != 0) return Audio::PlayAt(sound, position, volume);
  if (!loop) return Audio::PlayAt(sound, position, volume, 0, spatialBlend);
  if (Ref<SoundSource> source = makeSource("3DAudio", sound, position, volume)) {
    source->Priority = 0;
    source->Loop = true;
    source->Spatial = spatialBlend;
    source->Play();
  }
}

void AudioManager::Play3DSoundFollow(const Sound& sound, Ref<Object> following, float volume) {
  if (!sound || !following) return;
  if (Ref<SoundSource> source = makeSource("3DAudioFollower", sound, following->Position(), volume)) {
    source->Play();
    source->object().SetParent(following);
  }
}

void SounderObject::lateFrame() {
  // A source must be started in the same call that makes it, or this check removes its object at
  // the end of the frame.
  if (!MyAudio || !MyAudio->IsPlaying()) object().Destroy();
}

void SounderObject::destroyed() {
  if (Quorvel.AudioManage) Quorvel.AudioManage->DestoryListAudio(MyAudio);
}

void BGMController::started() { Quorvel.BGMusic = *this; }

void BGMController::PlaySong(int index) {
  if (index == -1 || index == CurrentIndexSong) return;
  // Remembered before the range check: an index past the end leaves nextSong_ as it was, and
  // asking for it again returns early.
  CurrentIndexSong = index;
  if (index < 0 || index >= static_cast<int>(MusicName.size())) return;
  if (Sound song = Sound::Load("BGM/" + MusicName[static_cast<size_t>(index)])) nextSong_ = song;
}

void BGMController::lateFrame() {
  constexpr float kSilent = 0.001f;
  if (!AudioSound) return;
  // While the wanted song is not yet the clip, the target is 0, so the same easing serves to fade
  // out and in.
  const float target = AudioSound->Clip == nextSong_ ? Quorvel.BGMVolume : 0;
  // Each frame closes a tenth of the gap: from 0 towards 0.5 it goes 0.05, 0.095 and so on. Fading
  // from 0.5 to silence takes about 59 frames.
  AudioSound->Volume += (target - AudioSound->Volume) * 0.1f;
  if (AudioSound->Volume > kSilent && AudioSound->IsPlaying()) return;
  // Faded out: the next song takes over. With the music off it waits, and begins when the player turns it on.
  if (Quorvel.BGMVolume <= kSilent) {
    if (AudioSound->IsPlaying()) AudioSound->Stop();
  } else if (nextSong_ && (AudioSound->Clip != nextSong_ || !AudioSound->IsPlaying())) {
    // Reached only if the clip differs or has stopped, so a song that has just begun and is still
    // near 0 isn't restarted.
    AudioSound->Clip = nextSong_;
    AudioSound->Volume = 0;
    AudioSound->Loop = true;
    AudioSound->Play();
  }
}

void VolumeStartController::enabled() {
  Audio::SetVolume(0);
  TargetVolume = 1;
}

void VolumeStartController::frame() {
  const float volume = Audio::Volume();
  if (volume == TargetVolume) return;
  const float next = Lerp(volume, TargetVolume, Speed);
  // Easing alone would only creep closer, so the last 0.01 is jumped and the equality test above
  // can end the work. At Speed 0.01 the way from 0 to 1 takes about 459 frames.
  Audio::SetVolume(std::abs(TargetVolume - next) < 0.01f ? TargetVolume : next);
}
