#include "quests/screens/gui_quest_list.h"

#include "core/quorvel.h"
#include "engine/ui/rows.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"
#include "quests/screens/gui_quest_detail.h"
#include "quests/screens/list_parts.h"

DESCRIBE(GUIQuestListLoader, Component) {
  FIELDS(QuestInstanceObject, ScrollCanvas, Canvas, QuestDetail, Spacing, ManualChoosedImg, ManualChooseText)
  METHODS(LoadQuestList, ToggleManualChoose)
}
DESCRIBE(GUIQuestInstance, Component) {
  FIELDS(PassedIcon, Icon, QuestNameText, Pointer, Timeoff)
  METHODS(SelectQuest)
}

static std::vector<QuestRef> runningQuests() {
  return Quorvel.playerQuest ? Quorvel.playerQuest->Running() : std::vector<QuestRef>();
}

static void trackByHand(const QuestRef& quest) {
  Quorvel.playerQuest->ManualSelectedQuestKey = quest->QuestKey;
  PlayerQuestsManager::Track(quest);
}

// --- the list

void GUIQuestListLoader::enabled() {
  if (QuestDetail) QuestDetail->Clear();
  LoadQuestList();
  QuestRef shown = getQuestByKey(Quorvel.ShowQuestKey);
  if (const std::vector<QuestRef> running = runningQuests(); !shown && !running.empty()) {
    shown = running.front();
    Quorvel.ShowQuestKey = shown->QuestKey;
  }
  LoadQuestData(shown);
}

void GUIQuestListLoader::LoadQuestList() {
  Clear();
  const std::vector<QuestRef> running = runningQuests();
  for (const QuestRef& quest : running) AddQuestList(quest);
  Rows::Arrange(ListOf(Canvas), {.gap = Spacing, .margin = {0, Spacing}});
  if (!Quorvel.ShowQuestKey.empty() || running.empty()) return;
  Quorvel.ShowQuestKey = running.back()->QuestKey;
  Log::Info("Setup Track ", Quorvel.ShowQuestKey);
}

void GUIQuestListLoader::AddQuestList(const QuestRef& quest, int) {
  const Ref<GUIQuestInstance> row = Rows::Add(ListOf(Canvas), QuestInstanceObject);
  if (!row) return;
  QuestInstances.push_back(row);
  WatchRowIn(*row, ScrollCanvas);
  row->QuestInstance = quest;
  row->Loader = *this;
  row->QuestName = quest->NameNow();
  row->QuestKey = quest->QuestKey;
  row->NPCKey = quest->NPCKey.empty() ? OwnerOf(quest->QuestKey) : quest->NPCKey;
  row->Setup();
}

void GUIQuestListLoader::Clear() {
  QuestInstances.clear();
  Rows::Clear(ListOf(Canvas));
}

void GUIQuestListLoader::LoadQuestData(const QuestRef& quest) {
  if (QuestDetail) QuestDetail->DisplayQuest(quest);
}

QuestRef GUIQuestListLoader::getQuestByKey(std::string_view key) {
  return Quorvel.playerQuest ? Quorvel.playerQuest->GetIncompleteQuest(key) : nullptr;
}

void GUIQuestListLoader::ToggleManualChoose() {
  const Ref<PlayerQuestsManager> log = Quorvel.playerQuest;
  if (!log) return;
  Quorvel.PlayButtonSound(false, "ToggleManualChoose");
  if (!log->ManualSelectedQuestKey.empty())
    log->ManualSelectedQuestKey.clear();
  else if (const std::vector<QuestRef> running = runningQuests(); !running.empty())
    trackByHand(running.back());
  log->FocusToNextSuccessQuest();
}

void GUIQuestListLoader::frame() {
  if (ManualChoosedImg)
    ManualChoosedImg->object().Show(Quorvel.playerQuest && !Quorvel.playerQuest->ManualSelectedQuestKey.empty());
  SetText(ManualChooseText, Tr("Manual Track", "ติดตามภารกิจเอง"));
}

// --- a row

void GUIQuestInstance::Setup() { QuestName = Facade::ConvertText(QuestName); }

void GUIQuestInstance::frame() {
  Show(PassedIcon, Quorvel.playerQuest && Quorvel.playerQuest->IsObjectivePassed(QuestInstance));
  SetText(QuestNameText, QuestName);
  if (Pointer) Pointer->object().Show(Quorvel.ShowQuestKey == QuestKey);
  if (!Quorvel.npcManger) return;
  Show(Timeoff, !Quorvel.npcManger->IsNPCInTime(NPCKey));
  const NPC* giver = Quorvel.npcManger->GetNPCData(NPCKey);
  ShowPicture(Icon, giver ? giver->Icon : Picture());
}

void GUIQuestInstance::SelectQuest() {
  if (!QuestInstance || !Quorvel.playerQuest) return;
  trackByHand(QuestInstance);
  if (Loader) Loader->LoadQuestData(QuestInstance);
  Quorvel.PlayButtonSound(false, "SelectQuest");
  Quorvel.ShowQuestKey = QuestKey;
}
