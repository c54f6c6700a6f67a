#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "hud/player_hud.h"
#include "quests/log/npc_quest_list.h"

// Quests that begin with a journey: one press accepts and sets off.

namespace {
struct Trip {
  std::string Scene, Door;
  float Pause = 0;        // between accepting and leaving
  bool IsADream = false;  // it ends in the bed at home
};

void prepareWaking() {
  Log::Info("NPC Quest to <color=yellow>Space War</color>");
  SaveTool::SetString(Quorvel.PlayerUID() + "_PREV_SCENE", "home");
  SaveTool::SetString(Quorvel.PlayerUID() + "_PREV_KEY", "fromspace");
  SaveTool::SetString(Quorvel.PlayerUID() + "_LASTSLEEP", "myhouse");
}

Routine travelling(Ref<NPCQuestList> giver, Trip trip) {
  co_await Seconds(0.5f);
  if (giver) giver->NPCAcceptQuest();
  if (trip.Pause > 0) co_await Seconds(trip.Pause);
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  if (trip.IsADream) {
    prepareWaking();
  } else if (const Ref<SceneLoader> loader = Quorvel.sceneLoader) {
    loader->PreviousScene = loader->SceneLoaded;
    loader->SceneKey = trip.Door;
  }
  Quorvel.playerManager->Teleport(trip.Scene, 0, trip.Door);
}

void setOff(NPCQuestList& giver, Trip trip) {
  if (Quorvel.playerManager) Quorvel.playerManager->SetOff(travelling(giver, std::move(trip)));
}
}  // namespace

void NPCQuestList::NPCTeleportRace() { setOff(*this, {.Scene = "race", .Door = MyNPCKey}); }
void NPCQuestList::NPCTeleportWarSpace() { setOff(*this, {.Scene = "spacewar", .Door = MyNPCKey, .IsADream = true}); }
void NPCQuestList::NPCTeleportBox() { setOff(*this, {.Scene = "box", .Door = MyNPCKey, .Pause = 1}); }
void NPCQuestList::NPCTeleportBoxFinal() { setOff(*this, {.Scene = "boxFinal", .Door = MyNPCKey, .Pause = 1}); }
void NPCQuestList::NPCTeleportUFO() { setOff(*this, {.Scene = "ufo", .Door = "desert_ufo", .Pause = 1}); }
