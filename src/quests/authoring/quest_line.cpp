#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "items/definitions/item_data.h"
#include "quests/authoring/written_talk.h"
#include "quests/log/player_quests_manager.h"

// A whole quest as one line of fields, for tools. It carries the Thai texts only, and has no escapes.

namespace {
enum LineField : size_t {
  kLineKey,
  kLineName,
  kLineGiver,
  kLineAfter,
  kLineDuring,
  kLineOffer,
  kLineReminder,
  kLineThanks,
  kLineObjectives,
  kLineRewards,
  kLineAsksFirst,
  kLineMonth = 15,
  kLineShowsMark,
  kLineTakesItem,
  kLineFields
};

std::string lineOf(const std::vector<NPCDialog>& pages) {
  std::string line;
  for (const NPCDialog& page : pages) {
    line += page.TextTH + ",";
    for (const NPCOption& option : page.Option) {
      line += option.TextOption + "/";
      for (const ActionMessager& action : option.ActionMethod) line += action.ActionMethod + "-";
      line += "|";
    }
    line += "&";
  }
  return line;
}

std::string amountsOf(const QuestReward& reward) {
  return Str(reward.EXPgive, ",", reward.MoneyGive, ",", reward.Item ? reward.Item->ItemKey : "", ",", reward.Num, ",");
}
}  // namespace

std::string PlayerQuestsManager::GetQuestText(const QuestRef& quest) {
  if (!quest) return "";
  std::vector<std::string> fields{quest->QuestKey,
                                  quest->QuestName,
                                  quest->NPCKey,
                                  quest->CompleteQuestKey,
                                  quest->ContinueQuestKey,
                                  lineOf(quest->Dialog),
                                  lineOf(quest->IncompleteDialog),
                                  lineOf(quest->CompleteDialog)};
  fields.resize(kLineFields);
  for (const QuestObjective& objective : quest->Objective)
    fields[kLineObjectives] += Str(NameOf(objective.ObjectiveType), ",", objective.Key, ",", objective.Num, "|");
  for (const QuestReward& reward : quest->QuestRewards)
    fields[kLineRewards] += amountsOf(reward) + reward.ActionText + "|";
  fields[kLineAsksFirst] = Str(quest->IsAskYouFirst);
  fields[kLineMonth] = Str(quest->MonthNeeded);
  fields[kLineShowsMark] = Str(quest->IsForceShowMark);
  fields[kLineTakesItem] = Str(quest->RemoveItemAfterNeeded);
  return Texts::Join(fields, "*");
}

QuestRef PlayerQuestsManager::GetQuestFromText(std::string_view text) {
  std::vector<std::string> fields = Texts::Split(text, '*');
  if (fields.size() <= kLineRewards) return {};
  fields.resize(kLineFields);
  const QuestRef quest =
      std::make_shared<NPCQuestInstance>(fields[kLineName], fields[kLineKey], fields[kLineDuring], fields[kLineAfter]);
  (Facade::IsThai(fields[kLineName], 2) ? quest->QuestName : quest->QuestNameENG) = fields[kLineName];
  quest->NPCKey = fields[kLineGiver];
  quest->IsAskYouFirst = fields[kLineAsksFirst] == "True";
  quest->IsForceShowMark = fields[kLineShowsMark] == "True";
  quest->RemoveItemAfterNeeded = fields[kLineTakesItem] == "True";
  quest->MonthNeeded = Numbers::IntOr0(fields[kLineMonth]);
  quest->Dialog = DialogLoaderByText(fields[kLineOffer]);
  quest->IncompleteDialog = DialogLoaderByText(fields[kLineReminder]);
  quest->CompleteDialog = DialogLoaderByText(fields[kLineThanks]);
  for (const std::string& entry : Ext::ReadList(fields[kLineObjectives], '|'))
    if (const std::optional<QuestObjective> objective = ReadObjective(entry, "Complete"))
      quest->Objective.push_back(*objective);
  for (const std::string& entry : Ext::ReadList(fields[kLineRewards], '|'))
    if (const std::vector<std::string> parts = Texts::Split(entry, ','); parts.size() >= 5)
      quest->QuestRewards.push_back(ReadReward(parts));
  return quest;
}

std::vector<NPCDialog> PlayerQuestsManager::DialogLoaderByText(std::string_view text) {
  std::vector<NPCDialog> pages;
  for (const WrittenPage& written : CutTalk(text, {.Pages = '&', .Options = '|', .Action = '/'})) {
    if (written.IsBlank) continue;
    NPCDialog& page = pages.emplace_back();
    page.TextTH = written.Text;
    for (const WrittenOption& option : written.Options)
      if (option.Action) page.Option.emplace_back(Ext::ReadList(*option.Action, '-')).TextOption = option.Text;
  }
  return pages;
}

std::string PlayerQuestsManager::GetDataFromQuest(const QuestRef& quest) {
  if (!quest) return "";
  std::string objectives, rewards;
  for (const QuestObjective& objective : quest->Objective)
    objectives += Str(objective.Key, ",", objective.Num, ",", NameOf(objective.ObjectiveType), ",");
  for (const QuestReward& reward : quest->QuestRewards) rewards += amountsOf(reward);
  return Texts::Join({quest->QuestKey, quest->QuestName, objectives, rewards}, "*");
}
