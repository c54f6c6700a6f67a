#include "quests/log/npc_quest_list.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/data/templates.h"
#include "hud/player_hud.h"
#include "hud/widgets/signs_and_switches.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/job_quests.h"
#include "quests/log/player_quests_manager.h"
#include "quests/unasked.h"

DESCRIBE(NPCQuestList, Component) {
  FIELDS(EmotionOffset, WaitingAskOffset, QuestAll, NothingToDo, InteractiveDistance, MyNotiObj, NotificationOffset,
         AskingDelay)
  METHODS(NPCOpenQuest, NPCAcceptQuest, NPCAcceptDoingQuest, ShowCompleteText, NPCOpenDialog, NPCNextDialog,
          NPCPrevDialog, NPCCloseAll, NPCStopSpeak, NPCAbadonJayQuest, NPCAddFollower, OnHit, ResetAskingTime)
  METHODS(NPCTeleportRace, NPCTeleportWarSpace, NPCTeleportBox, NPCTeleportBoxFinal, NPCTeleportUFO)
}

// --- its quests

QuestRef NPCQuestList::Defined(std::string_view questKey) {
  const Ref<NPCQuestList> giver = NPCManager::GetNPCQuestList(OwnerOf(questKey));
  return giver ? giver->GetQuestByQuestKey(questKey) : nullptr;
}

QuestRef NPCQuestList::GetQuestByQuestKey(std::string_view key) const {
  for (const auto& quest : QuestAll)
    if (quest && quest->QuestKey == key) return quest.record;
  return {};
}

void NPCQuestList::AddNPCKeytoQuest(std::string_view key) {
  for (const auto& quest : QuestAll)
    if (quest) quest->NPCKey = key;
}

bool NPCQuestList::QuestCompletedCount(int max) const {
  const auto isDone = [](const auto& quest) { return quest && Quorvel.playerQuest->IsCompleted(quest->QuestKey); };
  return Quorvel.playerQuest && std::ranges::count_if(QuestAll, isDone) >= max;
}

bool NPCQuestList::GetObjectivePassedQuest(const QuestRef& quest) const {
  return Quorvel.playerQuest && Quorvel.playerQuest->IsObjectivePassed(quest);
}

// --- life

void NPCQuestList::enabled() {
  timeAskingFirstDelayTmp = 0;
  if (!MyNotiObj) makeMark();
  Show(MyNotiObj, false);
  ThisNpc = Get<NPCCharacter>();
  if (ThisNpc) AddNPCKeytoQuest(ThisNpc->NPCKey);
  if (!waitingAsk) makeAskingSign();
}

void NPCQuestList::makeMark() {
  MyNotiObj = Object::Copy(Templates::Load("Icon/notification"), object());
  if (!MyNotiObj || object().Scale().x <= 1) return;
  MyNotiObj->SetLocalPosition(NotificationOffset);
  MyNotiObj->SetScale(0.5f);
}

void NPCQuestList::makeAskingSign() {
  const Ref<Object> sign = Object::Copy(Templates::Load("GUI/WaitingAsk"), object().Position());
  waitingAsk = sign ? sign->Get<WaitingAsk>() : nullptr;
  if (waitingAsk) waitingAsk->MyQuest = *this;
}

void NPCQuestList::started() {
  if (ThisNpc) MyNPCKey = ThisNpc->NPCKey;
  if (Quorvel.Player() && Quorvel.playerQuest) closeWhatCannotBeAskedAnyMore();
}

void NPCQuestList::closeWhatCannotBeAskedAnyMore() const {
  PlayerQuestsManager& quests = *Quorvel.playerQuest;
  if (Quorvel.Player()->Status.JobIndex != 0)
    for (const JobQuestPair& job : kJobQuests) quests.AddCompleteKey(job.First);
  for (const auto& [wedding, other] : {std::pair{"WEDDEDCHIN", "JAY11"}, {"WEDDED", "CHIN9"}}) {
    if (!Quorvel.playerManager->IsEvented(wedding)) continue;
    quests.AddCompleteKey(other);
    quests.RemoveIncompltedKey(other);
    quests.RemoveManualSelected(other);
  }
}

void NPCQuestList::frame() {
  if (MyNotiObj) MyNotiObj->SetLocalPosition(NotificationOffset);
  if (Quorvel.TimeScale < 1) timeAskingFirstDelayTmp = 0;
  if (!Quorvel.IsPlayerLoaded() || Quorvel.TimeScale < 1) return;
  if (TargetFocus && ThisNpc && ThisNpc->AI) ThisNpc->AI->OnFocused(TargetFocus);

  FirstQuest = GetFirstQuest();
  const bool isMet = GetObjectivePassedQuest(FirstQuest);
  Show(MyNotiObj, FirstQuest && (FirstQuest->IsForceShowMark || isMet));
  if (!isPlayerNear()) return ResetAskingTime();
  const bool asksFirst =
      FirstQuest && FirstQuest->IsAskYouFirst && (isMet || !Quorvel.playerQuest->IsQuestInComplete(FirstQuest));
  if (asksFirst && Unasked::CanSpeakNow()) countDownToAsking();
}

void NPCQuestList::lateFrame() {
  if (waitingAsk) waitingAsk->object().SetPosition(object().Position() + WaitingAskOffset);
}

// --- asking first

bool NPCQuestList::isPlayerNear() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player && (hitted || Distance(player->object().Position(), object().Position()) <= InteractiveDistance);
}

void NPCQuestList::ResetAskingTime() {
  timeAskingFirstDelayTmp = 0;
  isWorking = false;
}

void NPCQuestList::countDownToAsking() {
  if (Quorvel.HUD->IsShowOption || Quorvel.IsClickOption || !Quorvel.Player()->IsAlive) return;
  TargetFocus = Quorvel.Player()->object();
  if (isWorking) return;
  if (waitingAsk) waitingAsk->SetEnabled(Quorvel.MyQuestKey != FirstQuest->QuestKey);
  if (CountTo(timeAskingFirstDelayTmp, AskingDelay)) UpdateQuest(QuestRef(FirstQuest));
}

void NPCQuestList::UpdateQuest(const QuestRef& quest) {
  quest->PlaySoundAcceptQuest(object().Position());
  const bool isNews = Quorvel.MyQuestKey != quest->QuestKey || quest->IsHighPriolity;
  if (isNews && !Quorvel.playerQuest->IsQuestCompleted(quest)) {
    Quorvel.AddContectedNPC(ThisNpc->NPCKey);
    NPCOpenQuest();
    Quorvel.MyQuestKey = quest->QuestKey;
  }
  isWorking = true;
}
