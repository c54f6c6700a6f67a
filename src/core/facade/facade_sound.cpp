#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/sound/audio_manager.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/device/device.h"

// Sounds by name, and the pulses of the device.

void Facade::Play2DSound(const Sound& soundfx, bool multiple) { Play2DSound(soundfx, multiple, SFXVolume); }

void Facade::Play2DSound(const Sound& soundfx, bool multiple, float volume) {
  if (AudioManage) AudioManage->Play2DSound(soundfx, volume, multiple);
}

void Facade::Play3DSound(const Sound& sound, Vec3 position, float volume, int priority, bool loop, float spatialBlend) {
  if (AudioManage) AudioManage->Play3DSound(sound, position, volume, priority, loop, spatialBlend);
}

void Facade::Play3DSoundFollow(const Sound& sound, Ref<Object> following) {
  if (AudioManage) AudioManage->Play3DSoundFollow(sound, following, SFXVolume);
}

void Facade::PlayAtPlayerSound(const Sound& soundfx) {
  if (Player()) Play3DSound(soundfx, Player()->object().Position(), SFXVolume, 0);
}

void Facade::PlayAtPlayerSound(const Sound& soundfx, float volume) {
  if (Player()) Play3DSound(soundfx, Player()->object().Position(), volume);
}

void Facade::SetVolumeListener(float target, bool direct) {
  if (direct && IsPlaying) Audio::SetVolume(0);
  if (gameData && gameData->VolumeController) gameData->VolumeController->TargetVolume = target;
}

void Facade::Haptic(int index) {
  Device::Pulse(index <= 0 ? Device::Haptic::Light : index == 1 ? Device::Haptic::Medium : Device::Haptic::Heavy);
}

void Facade::Haptic(Vec2 rand) {
  const float drawn = Chance::Real(rand.x, rand.y);
  if (drawn == 0 || drawn == 1 || drawn == 2) Haptic(static_cast<int>(drawn));
}

void Facade::PlayBurpSound() {
  if (gameData) gameData->BurpPlaying();
}

void Facade::PlayButtonSound(bool muliply, std::string_view) {
  if (gameData) Play2DSound(gameData->BTSound, muliply);
}
void Facade::PlayClickSound(bool mul) {
  if (gameData) Play2DSound(gameData->ClickSound, mul);
}
void Facade::PlayTickSound(bool mul) {
  if (gameData) Play2DSound(gameData->TickSound, mul);
}
void Facade::PlayPaperSound(bool mul) {
  if (gameData) Play2DSound(Chance::Pick(gameData->PaperSound), mul);
}
void Facade::PlayMoneySound(bool mul) {
  if (gameData) Play2DSound(gameData->MoneySound, mul);
}
void Facade::PlayMoneySpecialSound(bool mul) {
  if (gameData) Play2DSound(gameData->MoneySpecialSound, mul);
}
void Facade::PlayErrorSound(bool mul) {
  if (gameData) Play2DSound(gameData->ErrorSound, mul);
}
void Facade::PlayDoorSound() {
  if (gameData) Play2DSound(Chance::Pick(gameData->DoorSound), true);
}
void Facade::PlayWhistle() {
  if (gameData) Play2DSound(gameData->WhistleSFX, true);
}
void Facade::PlayStateGain(int type) {
  if (!gameData || type < 0 || type > 2) return;
  Play2DSound(type == 0 ? gameData->STRGainSFX : type == 1 ? gameData->AGIGainSFX : gameData->INTGainSFX, true);
}
void Facade::PlayGiveSound() {
  if (gameData) Play2DSound(gameData->GiveSound, true);
}
void Facade::PlayBookSound() {
  if (gameData) Play2DSound(Chance::Pick(gameData->AddingStatusSound), true);
}

// Letter by letter, one key after the other.
void Facade::PlayTypeSound() {
  if (!gameData || gameData->TypeSound.empty()) return;
  const int count = static_cast<int>(gameData->TypeSound.size());
  const int index = IndexSoundTyping >= 0 && IndexSoundTyping < count ? IndexSoundTyping : 0;
  Play2DSound(gameData->TypeSound[static_cast<size_t>(index)], false, SFXVolume / 20);
  IndexSoundTyping = (index + 1) % count;
}

void Facade::PlayRemoveSound(bool) {
  if (gameData) Play2DSound(gameData->RemoveSound, true);
}
