#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/map/mini_map.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/feedback/quest_notification.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/log/quest_focus.h"

// What the screen says of the quests: which one it follows, and when one is met.

static Ref<QuestNotification> tracker() { return Quorvel.HUD ? Quorvel.HUD->Nortification : nullptr; }

static QuestFocus lookAround(const PlayerQuestsManager& quests, Vec3 from) {
  QuestFocus focus{
      .Quests = quests,
      .People = {},
      .IsAbout = [](const std::string& key) { return Quorvel.npcManger && Quorvel.npcManger->IsNPCInTime(key); },
      .IsOnMapHere =
          [](const std::string& key) {
            return Quorvel.HUD && Quorvel.HUD->MiniMap && Quorvel.HUD->MiniMap->MapHasKey(Quorvel.SceneName(), key);
          }};
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
    const Ref<NPCQuestList> giver = npc->Get<NPCQuestList>();
    focus.People.push_back({.Key = npc->NPCKey,
                            .Distance = Distance(npc->object().Position(), from),
                            .ShowsMark = npc->Team == 0 && giver && IsShown(giver->MyNotiObj),
                            .IsAimedAt = npc->Team == 0 && npc->IsAimMe(),
                            .Goods = npc->Inventory});
  }
  return focus;
}

void PlayerQuestsManager::Track(const QuestRef& quest) {
  if (quest && tracker()) tracker()->AddNotificationQuest(quest);
}

void PlayerQuestsManager::FocusToNextSuccessQuest() {
  if (ManualSelectedQuestKey.empty())
    Run(focusNPCDelay());
  else
    Track(GetIncompleteQuest(ManualSelectedQuestKey));
}

Routine PlayerQuestsManager::focusDelay() {
  if (tracker()) tracker()->Clear();
  co_await EndOfFrame();
  FocusToNextSuccessQuest();
}

Routine PlayerQuestsManager::focusNPCDelay() {
  co_await Until([] { return Quorvel.IsPlayable; });
  co_await EndOfFrame();
  // A quest that was given up, or another character's, would stay on the screen for good.
  if (!IsQuestInComplete(QuestTracked)) QuestTracked = {};
  if (const Ref<PlayerCharacter> player = Quorvel.Player())
    Track(lookAround(*this, player->object().Position()).Choose());
}

void PlayerQuestsManager::RemoveManualSelected(std::string_view questKey) {
  if (ManualSelectedQuestKey == questKey) ManualSelectedQuestKey.clear();
}

void PlayerQuestsManager::ReloadSuccessQuestList() {
  if (IsObjectivePassed(GetIncompleteQuest(ManualSelectedQuestKey))) ManualSelectedQuestKey.clear();
}

// --- hints

void PlayerQuestsManager::AddItemKey(std::string_view key, int) {
  if (!ManualSelectedQuestKey.empty()) return;
  const auto asksForIt = [&](const QuestObjective& objective) { return objective.AsksFor(key); };
  for (const QuestRef& quest : Running())
    if (std::ranges::any_of(quest->Objective, asksForIt) && !IsObjectivePassed(quest)) return Track(quest);
}

void PlayerQuestsManager::NPCKilled(std::string_view key) {
  if (!ManualSelectedQuestKey.empty()) return;
  const auto asksForIt = [&](const QuestObjective& o) { return o.Is(QuestObjectiveType::Kill) && o.Key == key; };
  for (const QuestRef& quest : NewestFirst())
    if (std::ranges::any_of(quest->Objective, asksForIt) && !IsObjectivePassed(quest)) return Track(quest);
}

// --- notices

// "The errand is accomplished!", beside the face of whoever gave it.
static void tellOf(const NPCQuestInstance& quest, std::string_view english, std::string_view thai) {
  const NPC* owner = Quorvel.npcManger ? Quorvel.npcManger->GetNPCData(OwnerOf(quest.QuestKey)) : nullptr;
  Notice(Str("<color=#222222>", quest.QuestNameENG, "</color> ", english),
         Str("<color=#222222>", quest.QuestName, "</color> ", thai), owner ? owner->Icon : Quorvel.gameData->QuestIcon,
         quest.QuestKey + "_passed", 10);
}

void PlayerQuestsManager::tellItsMonthIsOver(const NPCQuestInstance& quest) {
  tellOf(quest, "ended with its month", "หมดเขตสิ้นเดือนแล้ว");
}

void PlayerQuestsManager::ShowSuccessObjectiveActionText(const QuestRef& quest) {
  if (!Quorvel.gameData || Quorvel.IsLoadingScene || !quest) return;
  tellOf(*quest, "is accomplished!", "สำเร็จแล้ว!");
  if (Clock::Now() - popSFXTmp <= 1) return;
  Quorvel.Play2DSound(PopSFX);
  popSFXTmp = Clock::Now();
}

void PlayerQuestsManager::RemoveObjectivePassedText(std::string_view key) {
  Ext::RemoveFirst(questKeyObjectivePassed, key);
}
