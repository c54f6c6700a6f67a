#include "quests/screens/journal.h"

#include <algorithm>

#include "characters/status/character_status.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/data/templates.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "items/inventory/players_belongings.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"
#include "quests/log/job_quests.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/list_parts.h"

DESCRIBE(GUIKilledInstance, Component) { FIELDS(Icon, Name, KilledNum) }
DESCRIBE(GUICompletedInstance, Component) { FIELDS(NPCIcon, NPCName, QuestName) }
DESCRIBE(GUISucessInstance, Component) { FIELDS(Icon, Name, Num) }
DESCRIBE(GUILoadCompletedThings, Component) {
  FIELDS(ShowHeader, Indicators, Canvas, KilledObj, CompletedObj, SuccessObj, Spacing, SortIndicators, Empty)
  METHODS(ShowKilled, ShowQuestCompleted, ShowThingsSuccess, OrderKills, CloseThis)
}

namespace {
enum Tab { kKills, kQuests, kSuccesses };

std::string lastTabKey() { return Quorvel.PlayerUID() + "_LASTOPENNED"; }

void showOnly(const std::vector<Ref<Object>>& marks, size_t index) {
  for (size_t i = 0; i < marks.size(); ++i) Show(marks[i], i == index);
}

const NPC* getNPC(std::string_view npcKey) {
  if (!Quorvel.npcManger) return nullptr;
  const auto found = std::ranges::find(Quorvel.npcManger->NPCDatas, npcKey, &NPC::NPCKey);
  return found == Quorvel.npcManger->NPCDatas.end() ? nullptr : &*found;
}

// One entry a kind of creature, from the tallies that belong to no quest.
std::vector<KillsOrder> killsByKind() {
  std::vector<KillsOrder> kills;
  if (!Quorvel.playerQuest) return kills;
  for (const KilledTask& task : Quorvel.playerQuest->Killed) {
    const NPC* creature = task.QuestKey.empty() ? getNPC(task.TargetKey) : nullptr;
    if (creature && std::ranges::count(kills, creature, &KillsOrder::Mon) == 0)
      kills.push_back({creature, task.Count, static_cast<int>(kills.size()) + 1});
  }
  return kills;
}
}  // namespace

// --- the window

void GUILoadCompletedThings::enabled() {
  Log::Info("All NPC was Loaded ", Templates::Paths("NPCS").size());
  if (Quorvel.HUD) Quorvel.HUD->ShowInterface(false, false);
  LatestOpen = SaveTool::GetInt(lastTabKey(), kSuccesses);
  if (LatestOpen == kKills) {
    ShowKilled();
    order = -1;
    OrderKills();
  } else if (LatestOpen == kQuests) {
    ShowQuestCompleted();
  } else {
    ShowThingsSuccess();
  }
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
}

void GUILoadCompletedThings::disabled() {
  SaveTool::SetInt(lastTabKey(), LatestOpen);
  if (Quorvel.HUD) Quorvel.HUD->ShowInterface(true, true);
}

void GUILoadCompletedThings::CloseThis(bool btSound) {
  if (btSound) Quorvel.PlayButtonSound(false, "CloseThis");
  object().Hide();
}

void GUILoadCompletedThings::openTab(int tab) {
  Quorvel.PlayButtonSound(false, "Journal");
  LatestOpen = tab;
  showOnly(ShowHeader, static_cast<size_t>(tab));
  showOnly(Indicators, static_cast<size_t>(tab));
  if (tab == kKills) loadKilledToRaw();
  if (tab == kQuests) loadCompletedQuest();
  if (tab == kSuccesses) loadSuccessThings();
  Show(Empty, Canvas && Canvas->object().ChildCount() == 0);
}

void GUILoadCompletedThings::ShowQuestCompleted() { openTab(kQuests); }
void GUILoadCompletedThings::ShowThingsSuccess() { openTab(kSuccesses); }

// --- kills

void GUILoadCompletedThings::ShowKilled() {
  order = 0;
  openTab(kKills);
  showSortIcon(0);
}

void GUILoadCompletedThings::loadKilledToRaw() {
  std::vector<KillsOrder> kills = killsByKind();
  std::ranges::reverse(kills);
  listKills(kills, true);
}

void GUILoadCompletedThings::OrderKills() {
  static constexpr size_t markOfOrder[] = {0, 2, 1};
  Quorvel.PlayButtonSound(false, "OrderKills");
  order = (order + 1) % 3;
  std::vector<KillsOrder> kills = killsByKind();
  if (order == 0) std::ranges::reverse(kills);
  if (order == 1) std::ranges::stable_sort(kills, std::greater(), &KillsOrder::Count);
  if (order == 2) std::ranges::stable_sort(kills, std::less(), &KillsOrder::Count);
  showSortIcon(markOfOrder[order]);
  listKills(kills, false);
}

void GUILoadCompletedThings::listKills(const std::vector<KillsOrder>& kills, bool isNumbered) {
  int number = 0;
  const auto fill = [&](GUIKilledInstance& row, const KillsOrder& kill) {
    ShowPicture(row.Icon, kill.Mon->Icon);
    SetText(row.Name, Str(isNumbered ? Str(++number, ".") : "", " ", Tr(kill.Mon->NameENG, kill.Mon->Name)));
    SetText(row.KilledNum, Str(kill.Count));
  };
  Rows::Build(ListOf(Canvas), KilledObj, kills, fill, {.gap = Spacing, .margin = {0, Spacing}});
}

void GUILoadCompletedThings::showSortIcon(size_t index) { showOnly(SortIndicators, index); }

// --- quests

// Taking a job marks the quests of all other jobs as completed.
bool GUILoadCompletedThings::isCanShow(const QuestRef& quest) {
  if (!quest || !quest->NoQuestKey.starts_with("JOBBED")) return true;
  return Played::Status() && Played::Status()->JobIndex != 0 &&
         Played::Status()->JobIndex == JobOfQuest(quest->QuestKey);
}

std::vector<QuestRef> GUILoadCompletedThings::doneQuests() {
  std::vector<QuestRef> done;
  if (Quorvel.playerQuest)
    for (const std::string& key : Quorvel.playerQuest->Completed)
      if (const QuestRef quest = getNPC(OwnerOf(key)) ? NPCQuestList::Defined(key) : nullptr; quest && isCanShow(quest))
        done.push_back(quest);
  return done;
}

void GUILoadCompletedThings::loadCompletedQuest() {
  if (Played::Status()) Log::Info("<color=yellow>Job Index</color> ", Played::Status()->JobIndex);
  std::vector<QuestRef> done = doneQuests();
  std::ranges::reverse(done);
  size_t number = done.size();
  const auto fill = [&](GUICompletedInstance& row, const QuestRef& quest) {
    const NPC& giver = *getNPC(OwnerOf(quest->QuestKey));
    ShowPicture(row.NPCIcon, giver.Icon);
    SetText(row.NPCName, Str(number--, ". ", Tr(giver.NameENG, giver.Name)));
    SetText(row.QuestName, quest->NameNow());
  };
  Rows::Build(ListOf(Canvas), CompletedObj, done, fill, {.gap = Spacing, .margin = {0, Spacing}});
}

// --- successes

void GUILoadCompletedThings::loadSuccessThings() {
  if (Quorvel.save) Quorvel.save->CountScores();
  std::vector<GameScore> scores = Quorvel.Scores;
  for (GameScore& score : scores)
    if (score.Key == "quest") score.Score = static_cast<int>(doneQuests().size());
  std::erase_if(scores, [](const GameScore& score) { return score.Score <= 0 || !getTempalte(score.Key); });
  Rows::Build(ListOf(Canvas), SuccessObj, scores, setupSuccess, {.gap = Spacing, .margin = {0, Spacing}});
}

void GUILoadCompletedThings::setupSuccess(GUISucessInstance& row, const GameScore& score) {
  const ScoreTemplete& look = *getTempalte(score.Key);
  ShowPicture(row.Icon, look.Icon);
  SetText(row.Name, Tr(look.Text, look.TextTH));
  SetText(row.Num, Facade::ToMoneyFormat(score.Score));
}

const ScoreTemplete* GUILoadCompletedThings::getTempalte(std::string_view key) {
  if (!Quorvel.gameData) return nullptr;
  const std::vector<ScoreTemplete>& all = Quorvel.gameData->ScoreTemplates;
  const auto found = std::ranges::find(all, key, &ScoreTemplete::Key);
  return found == all.end() ? nullptr : &*found;
}
