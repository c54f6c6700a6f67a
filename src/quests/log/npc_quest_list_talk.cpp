#include <algorithm>

#include "characters/looks/character_emotion_manager.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_bikes.h"
#include "quests/unasked.h"

// Offering, reminding and thanking. However a quest is delivered, it is paid first, rewarded only when paid, and
// thanked for only when rewarded.

namespace {
constexpr int kConfused = 2;
constexpr float kEmotionTime = 3, kThanksDelay = 0.1f;

void turnTo(int page) {
  if (const Ref<GUIDialog> window = GUIDialog::OfGame()) window->RunDialogAt(page);
}
}  // namespace

// --- the three ways into a quest

void NPCQuestList::NPCOpenQuest() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!ThisNpc || !log) return;
  Quorvel.NowNPCKey = ThisNpc->NPCKey;
  Quorvel.CurrentTalkingTo = object();
  log->ApplyContact(ThisNpc->NPCKey);
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->AddRelationShip(ThisNpc, 1, false);
  log->OpenNPC(ThisNpc);
  const QuestRef quest = GetFirstQuest();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (player) object().SendUpward("OnFocused", player->object());
  if (!quest || quest->QuestName.empty()) return say(NothingToDo, "nothing");
  if (player && quest->InfectedNeeded > 0)
    Log::Info("Check infected <color=#11ff22>", player->Status.Infected, "</color> / ", quest->InfectedNeeded);

  if (!log->IsQuestInComplete(quest)) return say(quest->Dialog, quest->QuestKey);
  if (log->IsObjectivePassed(quest)) return deliver(quest);
  PlayerQuestsManager::Track(quest);
  remind(*quest);
}

void NPCQuestList::NPCAcceptQuest() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!ThisNpc || !log) return;
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
  log->OpenNPC(ThisNpc);
  log->LatestNPCKey = ThisNpc->NPCKey;
  if (const QuestRef quest = GetFirstQuest()) {
    prepareAcceptance(quest);
    if (log->IsObjectivePassed(quest)) {
      TargetFocus = {};
      ClosePanels();
      deliver(quest, !quest->DontShowSuccess);
    } else if (!log->IsQuestInComplete(quest)) {
      return begin(quest);
    } else if (ContactCount <= 0) {
      ClosePanels();
    } else {
      remind(*quest);
    }
    log->AcceptedQuest(quest);
    if (Quorvel.playerManager) Quorvel.playerManager->SetEvented(quest->QuestKey);
  }
  NPCStopSpeak();
  ++ContactCount;
}

void NPCQuestList::NPCAcceptDoingQuest() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log) return;
  Log::Info("Accepting Quest");
  log->OpenNPC(ThisNpc);
  const QuestRef quest = GetFirstQuest();
  if (!quest) return say(NothingToDo, "nothing");
  if (!log->IsQuestInComplete(quest)) {
    say(quest->Dialog, quest->QuestKey);
    log->ForgetNeededItem(quest);
    log->StartAcceptQuest(quest);
  } else if (!log->IsObjectivePassed(quest) || quest->IsFast()) {
    remind(*quest);
  } else {
    Log::Info("Objective Passed");
    deliver(quest);
  }
}

// --- accepting

void NPCQuestList::prepareAcceptance(const QuestRef& quest) {
  PlayerQuestsManager& log = *Quorvel.playerQuest;
  if (!log.IsQuestInComplete(quest)) {
    log.AbadonnedAllObjectives(quest);
    log.ClearKilledQuest(quest);
    log.ForgetNeededItem(quest);
    log.AcceptingQuest(quest->DelayPassing);
  }
  quest->PlaySoundAcceptQuest(object().Position());
  quest->NPCKey = ThisNpc->NPCKey;
  if (!QuestBikes::Is(quest->ItemNeeded)) return;
  const int bikes = QuestBikes::Count();
  log.AcceptedQuest(quest);
  if (QuestBikes::Count() < bikes) Log::Info("Remove <color=red>", quest->ItemNeeded->Name, "</color>");
}

void NPCQuestList::begin(const QuestRef& quest) {
  Quorvel.playerQuest->AddedDoingQuest(quest->QuestKey, GameNow());
  Quorvel.playerQuest->StartAcceptQuest(quest);
  Quorvel.playerQuest->SaveQuest();
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
  NPCStopSpeak();
  PlayerQuestsManager::Track(quest);
}

// --- delivering

void NPCQuestList::deliver(const QuestRef& quest, bool isTold) {
  if (Quorvel.playerQuest->PayObjective(quest) && JustFinishedQuest(quest, isTold))
    say(quest->CompleteDialog, quest->QuestKey, kThanksDelay);
  else
    remind(*quest);
}

bool NPCQuestList::JustFinishedQuest(QuestRef quest, bool isTold) {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log || !quest) return false;
  Quorvel.NowNPCKey.clear();
  const bool isRewarded = log->GiveReward(quest, ThisNpc);
  if (isRewarded) {
    log->RemoveIncompleteQuest(quest);
    log->AddCompletedQuestToList(quest);
    if (isTold) ShowCompleteText();
    quest->PlaySoundCompleteQuest(object().Position());
    thank(*quest);
    TargetFocus = {};
  }
  log->RemoveObjectivePassedText(quest->QuestKey);
  Show(MyNotiObj, false);
  Quorvel.ResetAllTimeAsking();
  return isRewarded;
}

void NPCQuestList::ShowCompleteText() {
  if (!Quorvel.playerQuest) return;
  Quorvel.playerQuest->CurrentNPC = ThisNpc;
  ContactCount = 0;
  if (Quorvel.HasHaptic) Quorvel.Haptic(1);
  Quorvel.ShowText(Tr("Success", "ภารกิจสำเร็จ"));
  Quorvel.playerQuest->FocusToNextSuccessQuest();
}

void NPCQuestList::NPCAbadonJayQuest() {
  const auto fast = std::ranges::find_if(QuestAll, [](const auto& quest) { return quest && quest->IsFast(); });
  if (fast != QuestAll.end() && Quorvel.playerQuest) Quorvel.playerQuest->QuestAbadonned(fast->record);
  ClosePanels();
  Quorvel.ResetOptions();
}

// --- faces and words

void NPCQuestList::remind(const NPCQuestInstance& quest) {
  if (Quorvel.CharacterEmotions) Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2, 0}, kConfused, kEmotionTime);
  say(quest.IncompleteDialog, quest.QuestKey);
}

void NPCQuestList::thank(const NPCQuestInstance& quest) {
  using enum QuestObjectiveType;
  static constexpr QuestObjectiveType worthThanks[] = {Item, Kill, Complete, Money, Reached, Wait};
  if (std::ranges::count(worthThanks, quest.GetObjectiveType(0)) == 0) return;
  if (!Quorvel.CharacterEmotions) return Log::Info("Quorvel.CharacterEmotions is null");
  Quorvel.CharacterEmotions->AddEmotion(object(), EmotionOffset, quest.EmotionFinish, kEmotionTime);
}

// The log runs it: some leave for good with their last quest, and would take their thanks along.
void NPCQuestList::say(const std::vector<NPCDialog>& dialogs, const std::string& key, float delay) {
  Unasked::Reply = Quorvel.playerQuest->Run(playDialogDelay(dialogs, key, delay));
}

Routine NPCQuestList::playDialogDelay(std::vector<NPCDialog> dialogs, std::string key, float delay) {
  for (const Ref<NPCQuestList>& giver : Find::All<NPCQuestList>())
    if (const QuestRef quest = giver->FindQuest(key))
      if (const Ref<NPCCharacter> speaker = NPCManager::FindSceneNPCByNPCKey(quest->NPCKey))
        Quorvel.playerQuest->CurrentNPC = speaker;
  co_await Seconds(delay);
  if (Quorvel.IsClickToShowOption) co_await NextFrame();
  if (Quorvel.HUD) Quorvel.HUD->OpenOnlyDialog(dialogs, key);
}

// --- turning pages

void NPCQuestList::NPCOpenDialog(int index) {
  Log::Info("Choose ", index);
  turnTo(index);
}

void NPCQuestList::NPCNextDialog() {
  if (const Ref<GUIDialog> window = GUIDialog::OfGame())
    turnTo(std::min(window->DialogIndex + 1, static_cast<int>(window->CurrentDialog.size()) - 1));
}

void NPCQuestList::NPCPrevDialog() {
  const Ref<GUIDialog> window = GUIDialog::OfGame();
  if (!window) return;
  window->NPCObject = object();
  turnTo(std::max(window->DialogIndex - 1, 0));
}

void NPCQuestList::NPCCloseAll() {
  ClosePanels();
  if (Quorvel.playerQuest) Quorvel.playerQuest->CurrentNPC = {};
}
