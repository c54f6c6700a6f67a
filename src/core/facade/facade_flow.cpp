#include <algorithm>

#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/device/device.h"
#include "engine/objects/find.h"
#include "hud/feedback/quest_notification.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "world/interaction/option_menu.h"
#include "world/vehicles/bike.h"

// People, quests, and the flow of the game.

Ref<NPCCharacter> Facade::GetResourceNPCByKey(std::string_view key) {
  for (const Ref<NPCCharacter>& npc : Templates::All<NPCCharacter>("NPCS"))
    if (npc->NPCKey == key) return npc;
  return {};
}

Ref<NPCCharacter> Facade::GetSceneNPCByKey(std::string_view key) {
  Log::Info("Get Scene by NPC Key");
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->NPCKey == key) return npc;
  return {};
}

std::string Facade::GetAllNPCKeys() const { return gameData ? Texts::Join(gameData->NPCKeys, ",") : ""; }

bool Facade::IsNPC(std::string_view key) const { return gameData && Ext::Has(gameData->NPCKeys, key); }

void Facade::AddContectedNPC(std::string_view key) { Ext::AddOnce(ContactedNPC, key); }

bool Facade::NPCContactedInScene(std::string_view key) const { return Ext::Has(ContactedNPC, key); }

std::string Facade::GetDialogID(const NPCDialog& dialog) { return dialog.DialogID; }

void Facade::HayloHavest(Ref<Object> from, float ranged) {
  for (const Ref<Object>& helper : Find::Tagged("Slave"))
    if (from && helper && Distance(helper->Position(), from->Position()) <= ranged) helper->SendUpward("HayLoHavest");
}

void Facade::StartMouth(Ref<Object> npc, float time) {
  if (npc)
    npc->SendUpward("NPCStartSpeaking", time);
  else
    Log::Info("No NPC");
}

void Facade::StopMouth() {
  if (TargetShowedOptions) TargetShowedOptions->SendUpward("NPCStopSpeaking");
}

void Facade::ResetAllTimeAsking() {
  for (const Ref<NPCQuestList>& giver : Find::All<NPCQuestList>()) giver->ResetAskingTime();
}

// Those that give a job, and the last lessons.
void Facade::ClearOtherJobQuest() {
  if (!playerQuest) return;
  std::erase_if(playerQuest->InCompleteQuest, [&](const QuestInProcess& running) {
    const bool isDropped = running.QuestInstance && running.QuestInstance->NoQuestKey.starts_with("JOBBED");
    if (isDropped) playerQuest->RemoveManualSelected(running.QuestInstance->QuestKey);
    return isDropped;
  });
  if (HUD && HUD->Nortification) HUD->Nortification->Clear();
}

namespace {
void destroyTagged(std::string_view tag) {
  for (const Ref<Object>& thing : Find::Tagged(tag)) thing->Destroy();
}
}  // namespace

void Facade::ClearOption() { destroyTagged("Option"); }

void Facade::ClearNPCOption() { destroyTagged("GUIOption"); }

void Facade::ResetOptions() {
  if (HUD && HUD->Options) HUD->Options->ClearOption();
}

void Facade::StopScanOption(float time) {
  timeScanStopTmp = time;
  IsStopOptionScan = true;
}

void Facade::BackToMainmenuScene() {
  if (gameData) gameData->BackToMenu();
}

void Facade::RestartGame() {
  if (gameData) gameData->RestartGame();
  Log::Info("<color=yellow>Restart</color> the Game!");
}

// Pictures go with their place by themselves; what is left is to let the system have the room.
void Facade::RestoreRam() {
  if (IsPlaying) Device::GiveBackMemory();
}

void Facade::EatDelay(std::string_view key) {
  if (gameData) gameData->EatingDelay(key);
}

void Facade::UpdateBikes() {
  if (gameData) gameData->BikesHasAround = Find::All<Bike>();
}

void Facade::SaveSleep() {
  if (!playerManager || !sceneLoader) return;
  SaveTool::SetString(playerManager->PlayerUID + "_PREV_SCENE", sceneLoader->PreviousScene);
  SaveTool::SetString(playerManager->PlayerUID + "_PREV_KEY", sceneLoader->SceneKey);
}

void Facade::RestoreSleep() {
  if (!playerManager || !sceneLoader) return;
  sceneLoader->PreviousScene = SaveTool::GetString(playerManager->PlayerUID + "_PREV_SCENE");
  sceneLoader->SceneKey = SaveTool::GetString(playerManager->PlayerUID + "_PREV_KEY");
}
