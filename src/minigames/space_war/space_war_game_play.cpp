#include "minigames/space_war/space_war_game_play.h"

#include <algorithm>

#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "hud/feedback/emotion_manager.h"
#include "hud/widgets/value_bar.h"
#include "minigames/space_war/enemy_ship.h"
#include "minigames/space_war/player_ship.h"

DESCRIBE(SpaceWarGamePlay, Component) {
  FIELDS(ScoreText, KillText, LevelText, EXPText, ScoreTextOld, LevelTextOld, KillTextOld, OverScoreText, OverLevelText,
         OverKillText, HPBar, EXPBar, BlackTexture, OverPanel, MobileController, Joy, Player, Spawner, UICanvas, HitSFX,
         LevelUPSfx, HPMax, EXPPlayingMax, LevelOffset)
  METHODS(Hit, TryAgain, Done, AskToWake)
}

void SpaceWarGamePlay::beginRun() {
  Score = Kills = ShipLevel = 0;
  Level = 1;
  HP = HPMax;
  exp = expPlay = 0;
  expMax = 100;
  numSpawnTmp = 1;
  ended = false;
  Show(OverPanel, false);
}

void SpaceWarGamePlay::started() {
  const std::string uid = Quorvel.PlayerUID();
  SaveTool::SetString(uid + "_PLAYERMAP", "spacewar");
  previousScene = SaveTool::GetString(uid + "_PREV_SCENE");
  previousKey = SaveTool::GetString(uid + "_PREV_KEY");
  if (const Ref<PlayerManager> manager = Quorvel.playerManager) {
    manager->SleepRespawn = true;
    if (Quorvel.sceneLoader && Quorvel.sceneLoader->SceneKey == "pill") manager->RemoveEvented("EATPILL");
    manager->SaveEvent();
  }
  if (Spawner) Spawner->GamePlay = this;
}

// However the dream ends, the world outside must not stand still.
void SpaceWarGamePlay::disabled() { Clock::SetScale(1); }

void SpaceWarGamePlay::frame() {
  if (!Joy) Joy = Find::First<Joystick>();
  keepTheWayBack();
  countDownToRestart();
  Input::ShowPointer(true);
  raiseShipLevel();
  wearBadge();
  tuneShip();
  if (HP <= 0 && !std::exchange(ended, true)) OverGame();
  raiseGameLevel();
  showReadOuts();
}

void SpaceWarGamePlay::keepTheWayBack() const {
  if (!Quorvel.sceneLoader) return;
  Quorvel.sceneLoader->PreviousScene = previousScene;
  Quorvel.sceneLoader->SceneKey = previousKey;
}

// --- growing

void SpaceWarGamePlay::AddScore(int32_t score, int32_t type) {
  Score += score;
  exp += static_cast<float>(score);
  if (type == 1) Kills++;
}

void SpaceWarGamePlay::raiseShipLevel() {
  for (; exp >= expMax; expMax *= 2) {
    exp -= expMax;
    ShipLevel++;
    Quorvel.Play2DSound(LevelUPSfx, true);
  }
}

void SpaceWarGamePlay::wearBadge() {
  if (!levelUpObj && UICanvas && Player && Player->LevelUp)
    if (const Ref<Object> badge = Object::Copy(Player->LevelUp->object(), UICanvas)) levelUpObj = badge->Get<LevelUp>();
  if (!levelUpObj || !Player) return;
  levelUpObj->GamePlay = this;
  levelUpObj->Level = ShipLevel;
  Object& badge = levelUpObj->object();
  if (HP <= 0) badge.Hide();
  badge.SetParentLocally(&Player->object());
  badge.SetLocalPosition(LevelOffset);
  badge.SetScale(1);
}

void SpaceWarGamePlay::tuneShip() {
  if (!Player) return;
  if (Level >= 3) Player->speed = Level >= 5 ? 7.5f : 6;
  Player->GamePlay = this;
  Player->Level = Level;
  if (ShipLevel > 0) Player->Damage = 10 + 10 * static_cast<float>(std::min(ShipLevel, 4));
}

void SpaceWarGamePlay::raiseGameLevel() {
  if (!CountTo(expPlay, EXPPlayingMax)) return;
  numSpawnTmp += 0.3f;
  Level++;
  if (!Spawner) return;
  Spawner->NumSpawn = Numbers::RoundEven(numSpawnTmp);
  Spawner->GamePlay = this;
  Spawner->Level = static_cast<float>(Level);
}

void SpaceWarGamePlay::showReadOuts() {
  const std::string level = Tr("Level ", "ระดับ ") + Numbers::Grouped(Level);
  SetText(ScoreTextOld, Numbers::Grouped(lastScore));
  SetText(LevelTextOld, Numbers::Grouped(lastevel));
  SetText(KillTextOld, Numbers::Grouped(lastKill));
  SetText(EXPText, Str("Exp ", exp, "/", expMax));
  SetBar(EXPBar, exp, expMax);
  SetBar(HPBar, HP, HPMax);
  SetText(KillText, Numbers::Grouped(Kills));
  SetText(LevelText, level);
  SetText(ScoreText, Numbers::Grouped(Score));
  SetText(OverKillText, Tr("Kills ", "สังหาร ") + Numbers::Grouped(Kills));
  SetText(OverLevelText, level);
  SetText(OverScoreText, Numbers::Grouped(Score));
}

// --- the end of a run

void SpaceWarGamePlay::Hit(float damage) {
  if (reseting) return;
  if (Clock::Now() >= timeTmpSFX + 1) {
    if (Player && !HitSFX.empty()) Quorvel.Play2DSound(Chance::Pick(HitSFX), true, Quorvel.SFXVolume / 2);
    timeTmpSFX = Clock::Now();
  }
  if (Player) Player->OnHit(Colors::Red);
  HP -= damage;
}

void SpaceWarGamePlay::OverGame() {
  Clock::SetScale(0);
  Show(OverPanel);
  Show(MobileController, false);
  if (Joy) Joy->Reset();
}

void SpaceWarGamePlay::TryAgain() {
  if (BlackTexture) BlackTexture->Tint = Colors::Black;
  Quorvel.PlayButtonSound(false, "TryAgain");
  for (const char* tag : {"Dirt", "Skill", "Enemy"})
    for (const Ref<Object>& thing : Find::Tagged(tag)) thing->Destroy();
  for (const Ref<FXTextUp>& text : Find::All<FXTextUp>()) text->object().Destroy();
  reseting = true;
  resetTimeTmp = 1;
}

void SpaceWarGamePlay::countDownToRestart() {
  if (!reseting) {
    if (BlackTexture) BlackTexture->Tint = Lerp(BlackTexture->Tint, Colors::Clear, 0.1f);
    return;
  }
  resetTimeTmp -= Clock::RealFrameTime();
  if (resetTimeTmp > 0) return;
  resetGame();
  reseting = false;
}

void SpaceWarGamePlay::resetGame() {
  lastScore = Score;
  lastevel = Level;
  lastKill = Kills;
  Clock::SetScale(1);
  Quorvel.TimeScale = 1;
  beginRun();
  if (Player && Player->MyRig) Player->ResetGame();
  if (levelUpObj) levelUpObj->object().Show();
  if (Spawner) Spawner->NumSpawn = 1, Spawner->Level = 1;
}

// Back ends no run by itself. Meanwhile the stars stand still.
void SpaceWarGamePlay::AskToWake() {
  const auto wakeUp = [self = Ref(this)] {
    if (self) self->Done();
  };
  const auto dreamOn = [] { Clock::SetScale(1); };
  Clock::SetScale(0);
  Quorvel.Asking(Tr("Wake up already?", "จะตื่นแล้วเหรอ"), wakeUp, Tr("Wake up", "ตื่นเถอะ"), *Color::Parse("#d54848"),
                 dreamOn, Tr("Dream on", "ฝันต่อ"), *Color::Parse("#60c268"), dreamOn, "", {},
                 GameIcon(&GameData::TimeIcon));
}

void SpaceWarGamePlay::Done() {
  Quorvel.PlayButtonSound(false, "Done");
  Clock::SetScale(1);
  WakeUp();
}

void SpaceWarGamePlay::WakeUp() {
  if (const Ref<PlayerManager> manager = Quorvel.playerManager) {
    manager->SetEvented("FROMSPACE");
    std::string slept = SaveTool::GetString(manager->PlayerUID + "_LASTSLEEP");
    if (!SceneLoader::IsPlace(slept) && Quorvel.sceneLoader) slept = Quorvel.sceneLoader->HomeScene;
    manager->Teleport(slept, 0, SaveTool::GetString(manager->PlayerUID + "_PREV_KEY", "fromspace"));
  }
  Quorvel.ResetOptions();
}
