#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Image;
class Joystick;
class Label;
class LevelUp;
class PlayerShip;
class SpaceEnemySpawner;
class ValueBar;

// The dream in space. Score raises the ship's level and with it its damage; time raises the game's level and with it
// all that comes against the ship. When the ship is done for, time stops: try again, or wake up. Nothing is saved.
class SpaceWarGamePlay : public Component {
 public:
  // --- set in the scene
  Ref<Label> ScoreText, KillText, LevelText, EXPText;
  Ref<Label> ScoreTextOld, LevelTextOld, KillTextOld;  // of the run before
  Ref<Label> OverScoreText, OverLevelText, OverKillText;
  Ref<ValueBar> HPBar, EXPBar;
  Ref<Image> BlackTexture;
  Ref<Object> OverPanel, MobileController;
  Ref<Joystick> Joy;
  Ref<PlayerShip> Player;
  Ref<SpaceEnemySpawner> Spawner;
  Ref<Object> UICanvas;
  std::vector<Sound> HitSFX;
  Sound LevelUPSfx;
  float HPMax = 0;
  float EXPPlayingMax = 60;  // seconds a level of the game
  Vec2 LevelOffset;          // of the rank badge, from the ship

  // --- the run
  int32_t Score = 0, Kills = 0, Level = 1, ShipLevel = 0;
  float HP = 0;
  float exp = 0, expMax = 100;  // score toward the ship's next level

  void Hit(float damage);
  void AddScore(int32_t score, int32_t type);  // type 1: a kill
  void TryAgain();
  void Done();
  void AskToWake();

  void enabled() override { beginRun(); }
  void started() override;
  void frame() override;
  void disabled() override;

 private:
  void beginRun();
  void keepTheWayBack() const;
  void countDownToRestart();
  void raiseShipLevel();
  void wearBadge();
  void tuneShip();
  void raiseGameLevel();
  void showReadOuts();
  void resetGame();
  void OverGame();
  static void WakeUp();

  float expPlay = 0, numSpawnTmp = 1, resetTimeTmp = 0;
  bool ended = false, reseting = false;
  double timeTmpSFX = -1;
  Ref<LevelUp> levelUpObj;
  int32_t lastScore = 0, lastevel = 0, lastKill = 0;
  std::string previousScene, previousKey;
};
