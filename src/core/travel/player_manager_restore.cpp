#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game/object_savers.h"
#include "persistence/game_save.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"
#include "world/placed/object_placed_manager.h"

// How a place comes back, after every journey and out of the menu. What belongs to the character is there before
// anything of the place exists (loadCharacter), for the place asks for it from its first moment on. All else follows
// step by step (restoring).
//
// Nothing is saved before the last step (GameSave::IsRestoring): who is killed meanwhile, or goes to the menu, begins
// again from the same save, and a journey waits. The next place ends these steps and begins its own.

// --- the character

void PlayerManager::OpenPlace(const std::string& scene) {
  restoring_.Stop();
  Quorvel.Restoring = RestoreStep::Place;
  if (Quorvel.IsPlaying && Quorvel.save && SceneLoader::IsPlace(scene)) loadCharacter();
}

void PlayerManager::loadCharacter() {
  Quorvel.timer->LoadTime();
  LoadEvent();
  Reached = Ext::ReadList(SaveTool::GetString("ReachedScene_" + PlayerUID));
  Quorvel.playerQuest->LoadQuest();
  Quorvel.story->LoadStory();
  Quorvel.save->loadSuccess();
  Quorvel.save->loadPlayerRelationship();
  Quorvel.npcManger->LoadNPCs();
  object().SendUpward("OnLoad");
}

// Nobody is played any more.
void PlayerManager::RestartGame() {
  loaded = false;
  Evented.clear();
  if (Quorvel.playerQuest) Quorvel.playerQuest->OnMainmenu();
}

// --- the place

void PlayerManager::LoadSaveGame() {
  if (Player && Quorvel.IsPlaying)
    restoring_ = Run(restoring());
  else if (Quorvel.SceneConfig && !Quorvel.SceneConfig->HasPlayer)
    Quorvel.Restoring = RestoreStep::None;  // a dream keeps nothing
}
bool PlayerManager::IsPlayable() const { return Player && Quorvel.IsBack(RestoreStep::Place); }

Routine PlayerManager::restoring() {
  if (Quorvel.HUD) Quorvel.HUD->StartBlack();
  co_await takeRestoreSteps();
  Quorvel.Restoring = RestoreStep::None;
  SaveTool::ClearSaveBuffer();
  co_await Until([] { return Quorvel.IsPlayable; });
  if (Scenes::Current() != "box") dressAfterBoxing();
}

// By whatever way one left the ring.
void PlayerManager::dressAfterBoxing() {
  const std::string key = "ITEMS_BF_BOXING_" + PlayerUID, worn = SaveTool::GetString(key);
  if (worn.empty()) return;
  Log::Info("<color=yellow>Restore</color> saved items");
  ItemBeforeBox = Ext::ReadList(worn);
  RestoreSaveEquip();
  SaveTool::SetString(key, "");
}

// Each step awaits the one before, and its own moment: so many seconds after the first frame of the place.
static WaitFor next(RestoreStep step, float moment) {
  Quorvel.Restoring = step;
  return Seconds(moment + Clock::kFrame - static_cast<float>(Clock::SceneTime()));
}

// From top to bottom. A new step goes behind all that it needs.
Routine PlayerManager::takeRestoreSteps() {
  const Ref<GameSave> save = Quorvel.save;

  co_await next(RestoreStep::Place, 0);  // all has started by now; before, a henhouse doesn't know which one it is
  save->LoadScene();
  Quorvel.npcManger->clearNPCfollowing();
  object().SendUpward("OnGameLoaded");

  co_await next(RestoreStep::Record, 0);  // hunger counts from here on
  save->LoadPlayer();

  co_await next(RestoreStep::Bags, 0.5f);  // after a second the bag looks for the tool that was in hand before
  save->loadAllInventory();

  co_await next(RestoreStep::Things, 1.05f);  // by now the clock has ticked twice; plants would lose a second else
  Quorvel.objectManager->PlaceAll();

  co_await next(RestoreStep::Health, 1.05f);  // at once, for much waits for it; it hangs on what is worn and carried
  save->LoadHealth();
  if (Quorvel.HUD) save->loadShortCut(Quorvel.HUD->shortcuts, Player->Inventory);
  save->LoadBike();
  save->CountScores();

  co_await next(RestoreStep::Figures, 1.2f);  // of companions: they must be gone before the new ones come
  Quorvel.npcManger->ClearNPCFollowingInScene();

  co_await next(RestoreStep::Arrival, 1.6f);  // a second later the dark begins to lift
  arrive();

  co_await next(RestoreStep::Ground, 2);  // while it is dark, and when the plants stand there that have got fertilizer
  save->LoadOjbectsFertilizer();
  save->LoadItemOnScene();
  for (const Ref<ValueSaveObject>& thing : Find::All<ValueSaveObject>()) thing->LoadValue();
  Quorvel.playerQuest->FocusToNextSuccessQuest();

  co_await next(RestoreStep::Company, 2.1f);  // while it is dark, and before the animals eat for the time away
  co_await Quorvel.npcManger->PlaceFollowers(false);

  co_await next(RestoreStep::Stations, 3);  // saving begins after it; sooner, that would cost the player energy
  save->LoadAllCrafter();
  if (std::exchange(ByWarpSkill, false)) Player->Inventory->SetCooldown("BUSINESS5");  // the skill that led here
  if (!SaveTool::HasKey(PlayerUID + "_HP")) Player->SetupFirstValue();
}
