#include "core/travel/scene_loader.h"

#include "core/ext/ext.h"
#include "core/ext/later.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/map/mini_map.h"
#include "core/map/root_nodes.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/ui/graphics.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/item_manager.h"
#include "persistence/online/game_services.h"
#include "quests/achievements/achievement_system.h"
#include "quests/story/story_line.h"
#include "quests/tutorials/warp_tutorial.h"

DESCRIBE(SceneLoader, Component) { FIELDS(SceneCountMax, HomeScene, HomeSceneKey, MapRoot, RuinForPick) }

// The journey's keys in the save; one of them has no underscore, and stays so.
static std::string keyOf(std::string_view name) { return Str(name, Quorvel.PlayerUID()); }

bool SceneLoader::FromBuilding(std::string_view scene) { return Ext::Has(Kinds::Get().BuiltScenes, scene); }

std::string SceneLoader::OutsideOf(const std::string& scene) const {
  if (!FromBuilding(scene)) return scene;
  return BuildedPreviiusScene.empty() ? PreviousScene : BuildedPreviiusScene;
}

bool SceneLoader::IsPlace(std::string_view scene) {
  return Ext::Has(Scenes::List(), scene) && !Ext::Has(Kinds::Get().Backstage, scene) && Scenes::Exists(scene);
}

void SceneLoader::enabled() {
  listeners_ = {Scenes::OnOpening([](const std::string& scene) {
                  if (Quorvel.playerManager) Quorvel.playerManager->OpenPlace(scene);
                }),
                Scenes::OnLoaded([this](const std::string& scene) { OnLevelFinishedLoading(scene); })};
}
void SceneLoader::disabled() {
  for (int listener : listeners_) Scenes::Forget(listener);
}

void SceneLoader::frame() {
  processBarValue += (processBarValueTarget - processBarValue) * 0.1f;
  if (!CurrentLevelConfig) CurrentLevelConfig = Find::First<LevelConfig>();
}

// --- leaving

Routine SceneLoader::ChangeScene(std::string enterScene, float, std::string sceneKey) {
  std::string left = Scenes::Current();
  leave(enterScene);
  bool fromMenu = left == "menu";
  if (fromMenu) takeUpJourney(enterScene, sceneKey);
  if (!IsPlace(enterScene) || !Scenes::LoadInBackground(enterScene)) {
    Log::Error("There is no place \"", enterScene, "\"");
    // The game goes on where it was.
    Quorvel.IsLoadingScene = Quorvel.IsLoadingLevel = false;
    Quorvel.SetVolumeListener(1, false);
    Quorvel.EndPreload();
    co_return;
  }
  // No door leads back into a dream.
  if (!fromMenu) recordJourney(left == "spacewar" ? PreviousScene : left, enterScene, sceneKey);
  SceneKey = sceneKey == "minimap" ? doorOnMap(enterScene) : sceneKey;
  while (Scenes::IsLoading()) {
    float progress = Scenes::Progress();
    processBarValueTarget = progress > 0.8f ? 1 : progress;
    if (Quorvel.HUD) Quorvel.HUD->OnChangeScene();
    Quorvel.IsLoadingLevel = true;
    co_await NextFrame();
  }
  processBarValueTarget = 1;
  arrive(fromMenu);
}

void SceneLoader::leave(const std::string& enterScene) {
  Quorvel.IsPlayable = false;
  Quorvel.SetVolumeListener(0, true);
  Run(Later(1, [] {
    if (Quorvel.gameData) Quorvel.gameData->VarTravel += 1;
  }));
  LastSceneEntered = LastScene = Scenes::Current();
  Quorvel.RestoreRam();
  Quorvel.IsLoadingScene = true;
  if (Quorvel.HUD) SetText(Quorvel.HUD->TextCenter, "");
  if (Ref<Object> ship = Find::Named("PirateShip")) ship->SendUpward("OnSaveGame");
  Reached = Ext::ReadList(SaveTool::GetString(keyOf("REACHED_OF_")));
  Ext::AddOnce(Reached, enterScene);
  if (Quorvel.playerManager) Quorvel.playerManager->StartLoadScene(enterScene);
  if (Quorvel.StoryLine) Quorvel.StoryLine->counterTmp = 0;
  Quorvel.ResetOptions();
  processBarValue = processBarValueTarget = 0;
  if (SaveTool::HasKey(keyOf("PreviousBuildedScene_")))
    BuildedPreviiusScene = SaveTool::GetString(keyOf("PreviousBuildedScene_"));
}

// Out of the menu the save tells where the character is.
void SceneLoader::takeUpJourney(std::string& enterScene, std::string& sceneKey) {
  LastSceneEntered = SaveTool::GetString(keyOf("LastSceneEntered"));
  StayingScene = SaveTool::GetString(keyOf("StayingScene_"));
  PreviousScene = SaveTool::GetString(keyOf("PreviousScene_"));
  std::string savedKey = SaveTool::GetString(keyOf("PreviousSceneKey_"));
  if (StayingScene.empty()) {
    Log::Info("<color=yellow>Load First Start!!!</color> Spawn at ", enterScene, " Scene Key is <color=#3dfc03>",
              sceneKey, "</color>");
  } else {
    sceneKey = savedKey;
    enterScene = StayingScene;
  }
  if (!PreviousScene.empty() && !IsPlace(PreviousScene)) PreviousScene = HomeScene;
  if (IsPlace(enterScene)) return;
  enterScene = StayingScene = HomeScene;  // also when a save comes from a game that knows more places
  sceneKey = HomeSceneKey;
}

void SceneLoader::recordJourney(const std::string& left, const std::string& enterScene, const std::string& sceneKey) {
  if (FromBuilding(enterScene)) {
    BuildedPreviiusScene = left;
    SaveTool::SetString(keyOf("PreviousBuildedScene_"), left);
  }
  StayingScene = enterScene;
  PreviousScene = left;
  SaveTool::SetString(keyOf("LastSceneEntered"), left);
  SaveTool::SetString(keyOf("StayingScene_"), enterScene);
  SaveTool::SetString(keyOf("PreviousScene_"), left);
  SaveTool::SetString(keyOf("PreviousSceneKey_"), sceneKey);
}

void SceneLoader::SaveAsHome() {
  recordJourney(Scenes::Current(), HomeScene, HomeSceneKey);
  SaveTool::SetString(Quorvel.PlayerUID() + "_PLAYERMAP", HomeScene);
}

// A journey over the map ends at the door that joins the last two scenes of the way.
std::string SceneLoader::doorOnMap(const std::string& enterScene) {
  std::string key = MapRoot ? MapRoot->FindDoorSceneEntered(OutsideOf(PreviousScene), enterScene) : "";
  SaveTool::SetString(keyOf("PreviousSceneKey_"), key);
  return key;
}

// --- arriving

void SceneLoader::arrive(bool fromMenu) {
  Run(Later(3, [] { Quorvel.IsLoadingScene = false; }));
  if (Quorvel.HUD && Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->ReloadAllTrigger();
  if (fromMenu) EnterGame();
  SaveTool::SetString(keyOf("REACHED_OF_"), Ext::WriteList(Reached));
  if (static_cast<int>(Reached.size()) >= SceneCountMax) Achieve("ACHIEVEMENT_1_24");
  Quorvel.StopWaiting("all");
  Run(Later(3, [] {
    if (Quorvel.HUD) Quorvel.HUD->ResetClosedNPC();
  }));
}

void SceneLoader::EnterGame() {
  object().SendUpward("OnEnterGame");
  if (Quorvel.HUD) Quorvel.HUD->object().SendUpward("OnEnterGame");
}

// Runs after every load, by whatever way it came.
void SceneLoader::OnLevelFinishedLoading(const std::string& scene) {
  bool isMenu = scene == "menu";
  Quorvel.CheckMaterials();
  Quorvel.IsChangingSceneLight = true;
  Run(Later(3, [this] { SpawningRuin(); }));
  Run(Later(1.5f, [] { Quorvel.SetVolumeListener(1, false); }));
  Run(Later(0.5f, [isMenu] {
    if (Quorvel.HUD && !isMenu) Quorvel.HUD->NPCCloseAll();  // the menu may be asking which save is the right one
  }));
  if (Quorvel.HUD) Quorvel.HUD->OnLevelWasLoadedHUD();
  if (Quorvel.StoryLine) Quorvel.StoryLine->counterTmp = 0;
  if (Quorvel.itemManager) Quorvel.itemManager->LoadItemOnceDrop();
  if (Quorvel.HUD && !isMenu) {
    Quorvel.HUD->NPCCloseAll();
    Quorvel.HUD->CloseAll();
  }
  if (const Ref<GUIMiniMap> map = Quorvel.HUD ? Quorvel.HUD->MiniMap : nullptr; isMenu && map && map->WarpTip)
    map->WarpTip->ResetOnMenuLoad();
  Quorvel.MyQuestKey.clear();
  SceneLoaded = scene;
  CurrentLevelConfig = Find::First<LevelConfig>();
  object().SendUpward("LevelWasLoaded", scene);
  if (Quorvel.playerManager) Quorvel.playerManager->LoadSaveGame();
  if (Quorvel.StoryLine) Quorvel.StoryLine->ResetTimeStory();
  Run(Later(1, [] {
    Quorvel.IsLoadingLevel = false;
    Quorvel.BossKilled = HasHappened("BOSSKILLED");
  }));
  Run(Later(2, [] {
    if (std::exchange(Quorvel.Wedding, false) && Quorvel.gameData) Quorvel.gameData->StartPlayWeddingSong();
  }));
  Quorvel.StopWaiting("all");
}

// --- by other ways

void SceneLoader::BackToPermaDeath() {
  if (Quorvel.Services) Run(Quorvel.Services->UploadSaveFile(true, true));
  DirectlyChangeScene("permadeath");
}
void SceneLoader::DirectlyChangeScene(std::string_view sceneName) { Scenes::Load(sceneName); }
void SceneLoader::DirectlyChangeScene(int index) {
  if (index >= 0 && index < std::ssize(Scenes::List())) DirectlyChangeScene(Scenes::List()[static_cast<size_t>(index)]);
}

Routine SceneLoader::setPreviousSceneDelay(std::string scene, float time) {
  co_await Seconds(time);
  BuildedPreviiusScene = scene;
  Log::Info("Set Previous scen delay ", scene);
}

// Now and then a blessing stands somewhere under the open sky.
void SceneLoader::SpawningRuin() {
  Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!RuinForPick || !place || !place->HasSky || !place->RuinPointL || !place->RuinPointR) return;
  int chance = Chance::Whole(0, 101);
  bool appears = place->SpawnRuinRate != 0 && place->SpawnRuinRate * 100 > static_cast<float>(chance);
  if (!appears && !Quorvel.IsGod) return;
  float x = Chance::Real(place->RuinPointL->Position().x, place->RuinPointR->Position().x);
  Vec2 ground = Facade::GetGroundTouch({x, 100}, 1000);
  Ref<Object> ruin = Object::Copy(RuinForPick, Vec3{ground.x, ground.y + 3, 0}, 0);
  if (!ruin) return;
  ruin->SendUpward("OnStart");
  if (!place->SpawnRuinParrent) return;
  ruin->SetParentLocally(place->SpawnRuinParrent);
  ruin->SetLocalPosition(Vec3(ruin->LocalPosition().xy(), 0));
}
