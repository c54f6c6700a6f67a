#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "persistence/game/object_savers.h"
#include "persistence/game_save.h"
#include "persistence/online/game_services.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"
#include "quests/tutorials/tutorial_pages.h"

// A full save is spread over these steps, so that no frame is long. Only one runs at a time, and none before the scene
// has got back what the last save told of it: otherwise fresh, empty things would be written over the stored ones.
namespace SaveStep {
enum : int {
  RecentItem,
  Record,
  Reached,
  Flags,
  Place,
  Quests,
  Story,
  Property,
  Clock,
  PirateShip,
  Message,
  Values,
  Death,
  End
};
}

void PlayerManager::SaveGame() {
  if (saveStep_) {
    saveAgain_ = true;
  } else {
    saveStep_ = 0;
    saving_ = Run(saving());
  }
}
void PlayerManager::SaveGameToCloud() { Run(savingToCloud()); }

static void tellWaiting() { Notice("Please wait", "โปรดรอ...", GameIcon(&GameData::SaveIcon), "savings", 2, false); }
static void tellOutcome(bool written) {
  if (written)
    Notice("Game Saved", "บันทึกเกมแล้ว", GameIcon(&GameData::SaveIcon), "save", 3, true);
  else
    Notice("The game could not be saved. Is the storage full?", "บันทึกเกมไม่สำเร็จ พื้นที่เก็บข้อมูลเต็มหรือเปล่า",
           GameIcon(&GameData::WarningIcon), "save", 8, true);
}

// True when all of it has reached the file. What asks for a save meanwhile gets another round.
Task<bool> PlayerManager::takeSaveSteps() {
  do {
    saveAgain_ = false;
    saveStep_ = 0;
    co_await GameSave::Restored();
    SaveTool::Together together;
    while (*saveStep_ < SaveStep::End && Player) {
      takeSaveStep((*saveStep_)++);
      co_await Seconds(TimeWaiting);
    }
  } while (saveAgain_ && Player);
  saveStep_.reset();
  co_return co_await SaveTool::Written();
}

Routine PlayerManager::saving() {
  Waiting waiting("savegame");
  if (Quorvel.gameData) tellWaiting();
  co_await EndOfFrame();
  if (Player) {
    bool written = co_await takeSaveSteps();
    // After a change of scene the player reads this in the new one.
    co_await Until([] { return Quorvel.IsPlayable || Scenes::Current() == "menu"; });
    if (Quorvel.gameData) tellOutcome(written);
  } else {
    Log::Warning("<color=red>Can't Save, No Player!</color>");
    saveStep_.reset();
  }
  co_await EndOfFrame();
  waiting.Release();
  if (Quorvel.Services) Quorvel.Services->DirectSave();
}

static Routine upload() {
  co_await Quorvel.save->UploadSaveToCloud();
  Log::Info("Upload <color=#3dfc03>Save</color> Game to <color=yellow>Cloud</color>");
}

Routine PlayerManager::savingToCloud() {
  Waiting waiting("cloud");
  if (Quorvel.gameData) tellWaiting();
  co_await EndOfFrame();
  co_await Until([this] { return IsGameSaved(); });
  if (!Player || !Quorvel.gameData) {
    Log::Warning("<color=red>Can't Save, No Player!</color>");
    co_return;
  }
  bool written = co_await takeSaveSteps();
  tellOutcome(written);
  if (written && Quorvel.save) {
    Log::Info("Save to <color=yellow>Cloud</color>");
    Run(upload());
  }
  co_await EndOfFrame();
}

bool PlayerManager::CanSaveAtOnce() const {
  return IsPlayable() && Player->IsAlive && Quorvel.save && !Quorvel.save->IsRestoring() &&
         Scenes::Current() != "spacewar";
}

// All steps in one go, for whoever leaves now. A save that has begun is made again from its first step: half of one
// would be worse than none, since what has left the bag may not lie on the ground yet.
void PlayerManager::SaveAtOnce() {
  const bool hasBegun = saveStep_ && *saveStep_ > 0;
  if (hasBegun || CanSaveAtOnce()) takeAllSaveSteps();
}
void PlayerManager::takeAllSaveSteps() {
  for (int step = 0; step < SaveStep::End && Player; ++step) takeSaveStep(step);
  if (saveStep_) saveStep_ = SaveStep::End;
}

Routine PlayerManager::keepDeath() {
  co_await GameSave::Restored();
  if (!canGoHome()) co_return;
  SaveTool::Together together;
  takeAllSaveSteps();
}
bool PlayerManager::canGoHome() const {
  return Player && !Player->IsAlive && (Player->GameMode == 0 || Player->IsNotPermaDeath);
}

// Whoever leaves the game without going home has died all the same: it begins again at home.
void PlayerManager::saveAsAtHome() const {
  Player->SaveAsReborn();
  if (Quorvel.timer) Quorvel.timer->SaveTime(kWayHome);
  if (Quorvel.sceneLoader) Quorvel.sceneLoader->SaveAsHome();
}
void PlayerManager::appPaused(bool paused) {
  if (!paused) return;
  SaveAtOnce();
  SaveTool::WriteNow();  // the device may end a game that nobody looks at
  if (Quorvel.Services) Quorvel.Services->UploadNews();
}

void PlayerManager::takeSaveStep(int step) {
  Ref<GameSave> save = Quorvel.save;
  switch (step) {
    case SaveStep::RecentItem:
      if (Player->Inventory) SaveTool::SetString("RECENT_ITEM_" + PlayerUID, Player->Inventory->RecentlyItemKey);
      break;
    case SaveStep::Record:
      if (save) save->SaveRecord();
      break;
    case SaveStep::Reached:
      saveReached();
      break;
    case SaveStep::Flags:
      SaveEvent();
      break;
    case SaveStep::Place:
      if (save) save->savePlayerScene();
      break;
    case SaveStep::Quests:
      if (Quorvel.playerQuest) Quorvel.playerQuest->SaveQuest();
      break;
    case SaveStep::Story:
      if (Quorvel.story) Quorvel.story->SaveStory();
      break;
    case SaveStep::Property:
      if (save) save->SaveProperty();  // bags, stations and animals, too: all of one moment
      break;
    case SaveStep::Clock:
      if (Quorvel.timer) Quorvel.timer->SaveTime();
      break;
    case SaveStep::PirateShip:
      if (Ref<Object> ship = Find::Named("PirateShip")) ship->Send("OnSaveGame");
      break;
    case SaveStep::Message:
      object().SendUpward("OnGameSaved");
      break;
    case SaveStep::Values:
      for (const Ref<ValueSaveObject>& thing : Find::All<ValueSaveObject>()) thing->SaveValue();
      if (Quorvel.HUD && Quorvel.HUD->MobileTutorial) Quorvel.HUD->MobileTutorial->SaveTutorial();
      break;
    case SaveStep::Death:
      if (canGoHome()) saveAsAtHome();
      break;
  }
}

// --- saves of a part, at once

void PlayerManager::SaveOnlyInventory() {
  Ref<GameSave> save = Quorvel.save;
  if (!save || save->IsRestoring()) return;
  Log::Info("Save <color=#3dfc03>Inventory</color> and <color=#3dfc03>crafters</color>");
  save->SaveProperty();  // what has left a bag must be somewhere
}
void PlayerManager::SaveAllInventory() {
  if (Quorvel.save) Quorvel.save->SaveProperty();
}
void PlayerManager::SaveAllInventoryAndEnvironment() {
  Ref<GameSave> save = Quorvel.save;
  if (!save || !Player || save->IsRestoring()) return;
  save->SaveProperty();
  if (Quorvel.story) Quorvel.story->SaveStory();
  if (Quorvel.playerQuest) Quorvel.playerQuest->SaveQuest();
}
void PlayerManager::SavePlayerAppearance() {
  Ref<PlayerAppearance> look = Player ? Player->object().GetBelow<PlayerAppearance>() : nullptr;
  if (look) SaveTool::SetString(Player->UID + "_APPEAR", look->GetAppear());
}

void PlayerManager::saveReached() const { SaveTool::SetString("ReachedScene_" + PlayerUID, Ext::WriteList(Reached)); }
