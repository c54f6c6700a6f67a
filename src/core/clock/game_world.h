#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class GameAtmosphere;

// The weather: forecasts once a day whether and when it rains, and lets it rain where the scene allows it. Also the way
// in for whoever skips time.
class GameWorld : public Component {
 public:
  Ref<GameAtmosphere> Atmosphere;  // of the scene; registers itself
  bool IsRaining = false, CallRain = false;
  float RainDurationDay = 10;  // seconds of the present rain
  bool raindayCalled = false;  // rain is forecast...
  float timeRain = 0;          // ... for this share of the day
  std::vector<Sound> RainSound;
  Ref<SoundSource> RainSoundPlayer;
  float timeRainCounter = 0;

  void PredictRain();
  void OnNextDay();
  void StartRain(float maxduration, bool randomTime);
  void LetItRain() { CallRain = true; }
  void StopRain() { timeRainCounter = RainDurationDay; }
  bool RainsHere() const;  // under a roof it doesn't
  void SoundRainController(bool raining);
  void SleepHours();
  void SkipDay();
  void SkipMonth();

  void started() override;
  void frame() override;

 private:
  void playRain();
  bool soundrain_ = false;
};
