#include <algorithm>
#include <string_view>

#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "persistence/game/character_manager.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/side_scroll_camera.h"
#include "world/vehicles/bike.h"

// Travel runs in this order: the door's step, the clock moves on, the game is saved, the scene changes (SceneLoader),
// player and camera are made, and the place comes back (player_manager_restore.cpp), which also sets the player down at
// the door of arrival.

// --- leaving

// What begins a journey may vanish meanwhile: a row of a list, a guide, a door. The manager lasts.
void PlayerManager::SetOff(Routine way) {
  if (!isSettingOff_ && !isTravelling_) Run(settingOff(std::move(way)));
}

Routine PlayerManager::settingOff(Routine way) {
  isSettingOff_ = true;
  Quorvel.StartPreload();
  co_await way;
  isSettingOff_ = false;
  Quorvel.ResetOptions();
  if (!isTravelling_) stay();
}

// The way leads nowhere, or whoever was to take it has fallen.
void PlayerManager::stay() {
  isTravelling_ = false;
  Quorvel.EndPreload();
  Quorvel.IsLoadingScene = false;
  ByWarpSkill = false;
}

static Routine throughDoor(Ref<TeleportOnPress> door) {
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (bike->IsFreeBike) bike->Pop();
  co_await Seconds(0.3f);
  if (!door) co_return;
  if (Quorvel.story && Quorvel.story->CurrentStory && Quorvel.story->CurrentStory->story)
    Quorvel.story->CurrentStory->story->ClearStoryWaiting();
  if (Ref<SceneLoader> loader = Quorvel.sceneLoader) {
    loader->PreviousScene = Scenes::Current();
    bool leaves = door->EnterWay == EnterTypeWay::Exit && Quorvel.SceneConfig;
    loader->SceneKey = leaves ? Quorvel.SceneConfig->SceneKey : door->EnterSceneKey;
  }
  Quorvel.playerManager->Teleport(door->EnterScene, door->TimeTravel, door->EnterSceneKey);
}

void PlayerManager::Teleporting(Ref<TeleportOnPress> teleport) {
  if (!teleport) return;
  if (teleport->spawner && SceneLoader::IsPlace(teleport->EnterScene))
    SetOff(throughDoor(teleport));
  else
    Log::Warning("The door ", teleport->object().Name(), " leads nowhere");
}

void PlayerManager::Teleport(std::string_view sceneName, float timetralvel, std::string_view sceneKey) {
  if (Quorvel.gameData) Quorvel.gameData->ClearSkilled();
  ChangeScene(sceneName, timetralvel, sceneKey);
}
void PlayerManager::ChangeScene(std::string_view sceneName, float timetravel, std::string_view sceneKey) {
  // One journey at a time: a second press must neither pay nor save again. And who has fallen goes nowhere.
  if (!isTravelling_ && (!Player || Player->IsAlive))
    Run(changeScene(std::string(sceneName), timetravel, std::string(sceneKey)));
}

Routine PlayerManager::changeScene(std::string scene, float time, std::string key) {
  isTravelling_ = Quorvel.IsLoadingScene = true;  // what is still on its way into the bag comes at once
  if (Player) {
    Ref<Object> ridden = Player->object().Parent();
    Quorvel.PlayerFace = Numbers::ToInt((ridden ? *ridden : Player->object()).Scale().x);
  }
  if (Quorvel.timer) Quorvel.timer->TimeTravel(time);
  if (Scenes::Current() != "spacewar" && Player) {
    SaveGame();
    co_await Until([&] { return IsGameSaved() || !Player; });
  }
  const bool hasFallen = Player && !Player->IsAlive;
  if (!Quorvel.sceneLoader || scene.empty() || hasFallen) co_return stay();
  co_await Quorvel.sceneLoader->ChangeScene(scene, time, key);
  isTravelling_ = false;
}

void PlayerManager::EnterGame() {
  Ref<SceneLoader> loader = Quorvel.sceneLoader;
  if (!loader) return;
  if (loader->StayingScene.empty() || Quorvel.IsNewPlayer) loader->StayingScene = loader->HomeScene;
  if (loader->SceneKey.empty() || Quorvel.IsNewPlayer) loader->SceneKey = loader->HomeSceneKey;
  Quorvel.IsNewPlayer = false;
  Run(loader->ChangeScene(loader->StayingScene, 0, loader->SceneKey));
  Quorvel.IsStartingGame = true;
}

void PlayerManager::Respawn() {
  SleepRespawn = respawned = true;
  if (Player) {
    Player->ReSpawn(false);
    Player->Reborn();
  }
  Quorvel.Cheated = false;
  Quorvel.ResetOptions();
  if (!Quorvel.sceneLoader) return;
  Ref<SceneLoader> loader = Quorvel.sceneLoader;
  loader->SceneKey = loader->HomeSceneKey;
  Log::Info("<color=yellow>Respawn...</color> Set Home Scene Key to <color=yellow>", loader->SceneKey, "</color>");
  Teleport(loader->HomeScene, kWayHome, loader->HomeSceneKey);
}

// --- told by the scene loader

void PlayerManager::StartLoadScene(const std::string& scenename) {
  if (scenename != "menu") SaveEvent();
  if (Quorvel.Achievements) Quorvel.Achievements->AchievementKilledScore();
}

void PlayerManager::LevelWasLoaded(const std::string& scenename) {
  if (scenename == "menu") {
    RestartGame();
  } else {
    if (Quorvel.SceneConfig && Quorvel.SceneConfig->HasPlayer) SpawnPlayer();
    SpawnCamera();
  }
  if (Quorvel.gameData) Quorvel.gameData->SceneLoadedForSave(scenename);
}

// --- arriving

static Ref<TeleportOnPress> findDoor(auto&& fits) {
  for (const Ref<TeleportOnPress>& door : Find::All<TeleportOnPress>())
    if (door->spawner && fits(*door)) return door;
  return {};
}
static Vec3 Arrival(const Ref<TeleportOnPress>& door) { return door->spawner->object().Position() + Vec3{0, 2, 0}; }

void PlayerManager::SpawnPlayer() {
  if (Player || !CharacterObject) return;
  Vec3 at;
  if (Ref<SceneLoader> loader = Quorvel.sceneLoader) {
    Ref<TeleportOnPress> door = findDoor([&](const TeleportOnPress& d) {
      return d.EnterScene == loader->PreviousScene && d.EnterSceneKey == loader->SceneKey;
    });
    if (door) at = door->spawner->object().Position();
  }
  Ref<Object> copy = Object::Copy(CharacterObject->object(), at);
  if (!copy) return;
  Player = copy->Get<PlayerCharacter>();
  Player->GameMode = CharacterManager::GameModeOf(PlayerUID);
  Player->UID = PlayerUID;
  if (Ref<CharacterInventory> inventory = Player->Get<CharacterInventory>()) inventory->ApplyUID(PlayerUID);
  Player->IsWarStand = Quorvel.SceneConfig && Quorvel.SceneConfig->WarZone;
  if (Ref<PlayerAppearance> look = copy->GetBelow<PlayerAppearance>()) look->ApplyAppear(true);
}

void PlayerManager::arrive() {
  faceTheRightWay();
  putAtArrival();
  if (Player->Status.JobIndex != 0 && Quorvel.playerQuest) Quorvel.playerQuest->AddCompleteKey("JOBBED");
  if (const Ref<SideScrollCamera> camera = Facade::FindSSCamera()) camera->FocusPlayer(true);
  if (Quorvel.HUD) Quorvel.HUD->BeginFade();
}

void PlayerManager::faceTheRightWay() {
  if (Quorvel.sceneLoader && Quorvel.sceneLoader->LastSceneEntered == "spacewar") Player->SitRest(false);
  if (Ref<Object> ridden = Player->object().Parent())
    ridden->SendUpward("Control", Vec2{Quorvel.PlayerFace >= 1 ? -1.0f : 1.0f, 0});
  else if (Quorvel.PlayerFace != 0)
    Player->Flip(-Quorvel.PlayerFace);
}

void PlayerManager::SpawnCamera() {
  if (!SSCamera || Find::First<SideScrollCamera>()) return;
  Vec3 at = Player ? Player->object().Position() : Vec3{};
  if (Ref<Object> camera = Object::Copy(SSCamera->object(), at + SSCamera->CameraOffset))
    camera->Get<SideScrollCamera>()->FocusPlayer(true);
}

Vec3 PlayerManager::SpawningPoint() {
  if (IsFirstPlay(PlayerUID))
    if (Ref<Object> first = Find::Named("FirstSpawner")) return first->Position() + Vec3{0, 2, 0};
  std::vector<Ref<TeleportOnPress>> doors = Find::All<TeleportOnPress>();
  Ref<SceneLoader> loader = Quorvel.sceneLoader;
  if (doors.empty() || !loader) return {};
  if (loader->PreviousScene.empty() || Quorvel.IsNewPlayer) {
    loader->PreviousScene = loader->HomeScene;
    loader->SceneKey = loader->HomeSceneKey;
  }
  Ref<TeleportOnPress> door;
  if (std::exchange(respawned, false)) {
    loader->PreviousScene = loader->HomeScene;
    door = findDoor([&](const TeleportOnPress& d) { return d.EnterScene == loader->HomeScene; });
  } else {
    door = findDoor([&](const TeleportOnPress& d) { return d.EnterSceneKey == loader->SceneKey; });
  }
  if (!door) door = Chance::Pick(doors);
  return door->spawner ? Arrival(door) : Vec3{};
}

void PlayerManager::putAtArrival() {
  const Vec2 ground = Facade::GetGroundTouch(SpawningPoint().xy(), 1);
  if (Ref<Object> ridden = Player->object().Parent()) {
    if (Ref<Bike> bike = ridden->Get<Bike>()) bike->ResetVelocity();
    ridden->SetPosition(Vec3{ground.x, ground.y + 3, 0});
    ridden->SetRotation(-30 * ridden->Scale().x);
  } else {
    timeDuration = 0;
    playerMustStay = {ground.x, ground.y + 0.2f, 0};
  }
}

// Whoever has fallen out of the world comes in through the door again.
void PlayerManager::catchFalling() {
  constexpr float kBelowAnyGround = -100;
  if (IsPlayable() && Player->object().Position().y < kBelowAnyGround) putAtArrival();
}

// For half a second the player stays where it was put: the ground may still be settling.
void PlayerManager::holdAfterPlacement() {
  constexpr float kHold = 0.5f;
  if (timeDuration > kHold || !IsPlayable() || Player->object().Parent()) return;
  if (playerMustStay == Vec3{}) return;
  if (Player->riggidBody) Player->riggidBody->SetVelocity({});
  Player->object().SetPosition(playerMustStay);
  timeDuration += Clock::FrameTime();
}

void PlayerManager::holdAfterWaking() {
  if (!SleepRespawn || !Player) {
    deadCooldown = 0;
    return;
  }
  std::string slept = SaveTool::GetString(PlayerUID + "_LASTSLEEP");
  std::string key = SaveTool::GetString(PlayerUID + "_LASTSCENEKEY");
  if (!slept.empty() && deadCooldown == 0) Log::Info("Wakeup at <color=yellow>", slept, "</color>");
  // The bed and its door belong to the scene one slept in: nowhere else may a door change where it leads.
  if (!slept.empty() && slept == Scenes::Current()) {
    if (Ref<TeleportOnPress> door = Find::First<TeleportOnPress>(); door && !key.empty()) door->EnterSceneKey = key;
    const std::vector<BedPlace>& beds = Kinds::Get().Beds;
    if (auto bed = std::ranges::find(beds, slept, &BedPlace::Scene); bed != beds.end())
      Player->object().SetPosition(bed->Place);
  }
  Player->Rest(1);
  if (deadCooldown >= 3 && Quorvel.IsPlayable) {
    deadCooldown = 0;
    SleepRespawn = false;
  } else {
    deadCooldown += Clock::FrameTime();
  }
}
