#include "core/clock/game_world.h"

#include <cmath>

#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "persistence/game_save.h"

DESCRIBE(GameWorld, Component) {
  FIELDS(RainSound, RainSoundPlayer)
  METHODS(OnNextDay, LetItRain, StopRain, SleepHours, SkipDay, SkipMonth)
}

void GameWorld::started() { PredictRain(); }

void GameWorld::OnNextDay() {
  if (Quorvel.IsPlayerLoaded()) PredictRain();
}

// Rain that was foretold and hasn't come stays foretold.
void GameWorld::PredictRain() {
  const MonthPreset* month = Quorvel.timer ? Quorvel.timer->WorldDate.MonthNow() : nullptr;
  if (!month || month->RainRate * 101 < static_cast<float>(Chance::Whole(0, 100))) return;
  raindayCalled = true;
  timeRain = static_cast<float>(Chance::Whole(0, 100)) * 0.01f;
}

void GameWorld::StartRain(float maxduration, bool randomTime) {
  if (!Quorvel.SceneConfig || !Quorvel.SceneConfig->CanRain) {
    if (Quorvel.IsPlaying) Log::Info("This scene <color=red>Can't</color> Rain...");
    return;
  }
  Log::Info("<color=#30beff>Raining...</color>");
  IsRaining = true;
  RainDurationDay = randomTime ? Chance::Real(10, maxduration) : maxduration;
  timeRainCounter = 0;
  if (!Quorvel.save) return;
  Quorvel.save->ChangeObjectDataSaveByTAG("plant", 1, "100");           // watered
  Quorvel.save->ChangeObjectDataSaveByTAG("waterstorage", 0, "10000");  // full
}

bool GameWorld::RainsHere() const { return IsRaining && (!Quorvel.SceneConfig || Quorvel.SceneConfig->HasSky); }

void GameWorld::SoundRainController(bool raining) {
  if (RainSoundPlayer) RainSoundPlayer->Volume = Quorvel.SFXVolume * (raining ? 0.3f : 1);
}

void GameWorld::frame() {
  playRain();
  const float now = Quorvel.timer ? std::fmod(Quorvel.timer->WorldDate.Time, 1.0f) : 0;  // midnight is still 1
  const bool isTime = raindayCalled && Quorvel.timer && now >= timeRain;
  if (isTime || CallRain) {
    StartRain(static_cast<float>(Chance::Whole(60, 180)), true);
    raindayCalled = CallRain = false;
  }
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  const bool isDry = place && place->HasSky && !place->CanRain;  // no rain comes along to the desert
  if (IsRaining && (isDry || timeRainCounter >= RainDurationDay)) {
    timeRainCounter = 0;
    IsRaining = false;
    if (RainSoundPlayer) RainSoundPlayer->Stop();
  }
  timeRainCounter += GameFrameTime();
}

void GameWorld::playRain() {
  if (!RainSoundPlayer) return;
  if (Quorvel.IsPlaying && Quorvel.SceneConfig) SoundRainController(!Quorvel.SceneConfig->HasSky);  // softer indoors
  if (!Quorvel.IsPlaying || !IsRaining) {
    RainSoundPlayer->Stop();
    soundrain_ = false;
  } else if (!soundrain_) {
    soundrain_ = true;
    if (Sound rain = Chance::Pick(RainSound)) {
      RainSoundPlayer->Clip = rain;
      RainSoundPlayer->Loop = true;
      RainSoundPlayer->Play();
    }
  }
}

namespace {
// The first month counts its days from 0; nobody gets up on a day 0.
void showNoDayZero() {
  GameDate& date = Quorvel.timer->WorldDate;
  if (date.Day != 0) return;
  Log::Info("Day is ", date.Day);
  date.Day = 1;
}
}  // namespace

void GameWorld::SleepHours() {
  if (!Quorvel.timer) return;
  Quorvel.timer->SleepHours();
  showNoDayZero();
}

void GameWorld::SkipDay() {
  if (!Quorvel.timer) return;
  Quorvel.timer->NextDay();
  showNoDayZero();
}

void GameWorld::SkipMonth() {
  Log::Info("Next Month");
  if (Quorvel.timer) Quorvel.timer->NextMonth();
}
