#include "quests/authoring/written_talk.h"

#include "core/quorvel.h"
#include "engine/base/texts.h"

std::vector<WrittenPage> CutTalk(std::string_view text, TalkSyntax syntax) {
  std::vector<WrittenPage> pages;
  for (const std::string& entry : Texts::Split(text, syntax.Pages)) {
    const std::vector<std::string> parts = Texts::Split(entry, ',');
    WrittenPage& page = pages.emplace_back();
    page.IsBlank = entry.empty();
    page.HasOptions = parts.size() > 1;
    if (!page.IsBlank) page.Text = parts[0];
    if (!page.HasOptions) continue;
    for (const std::string& answer : Texts::Split(parts[1], syntax.Options)) {
      const std::vector<std::string> halves = Texts::Split(answer, syntax.Action);
      WrittenOption& option = page.Options.emplace_back();
      option.IsBlank = answer.empty();
      if (!option.IsBlank) option.Text = halves[0];
      if (halves.size() > 1) option.Action = halves[1];
    }
  }
  return pages;
}

void Write(NPCDialog& page, const WrittenPage& written) {
  (Facade::IsThai(written.Text) ? page.TextTH : page.TextENG) = Facade::ConvertText(written.Text);
}

void Write(NPCOption& option, const WrittenOption& written) {
  (Facade::IsThai(written.Text) ? option.TextOption : option.TextOptionENG) = Facade::ConvertText(written.Text);
}

std::optional<NPCOption> NewOption(const WrittenOption& written, std::string_view target) {
  if (!written.Action) return {};
  NPCOption option;
  option.ActionMethod.push_back({*written.Action, std::string(target)});
  Write(option, written);
  return option;
}

std::vector<NPCDialog> CompletePages(std::string_view text, bool needsOptions) {
  std::vector<NPCDialog> pages;
  for (const WrittenPage& written : CutTalk(text)) {
    if (written.IsBlank || (needsOptions && !written.HasOptions)) continue;
    Write(pages.emplace_back(), written);
    for (const WrittenOption& option : written.Options)
      if (!option.Text.empty() && !option.Action.value_or("").empty())
        pages.back().Option.push_back(*NewOption(option));
  }
  return pages;
}

static QuestObjectiveType kindOfWord(const std::string& word, std::string_view wordForComplete) {
  using enum QuestObjectiveType;
  if (word == wordForComplete) return Complete;
  for (const QuestObjectiveType kind : {Kill, Contact, Money, Reached, Event, Relationship, Wait, Follow, Jay})
    if (word == NameOf(kind)) return kind;
  return Item;
}

std::optional<QuestObjective> ReadObjective(std::string_view text, std::string_view wordForComplete) {
  const std::vector<std::string> fields = Texts::Split(text, ',');
  if (fields.size() < 3) return {};
  QuestObjective objective;
  objective.ObjectiveType = kindOfWord(fields[0], wordForComplete);
  objective.Key = objective.Is(QuestObjectiveType::Reached) ? Texts::Lower(fields[1]) : fields[1];
  objective.Item = Quorvel.GetItemByKey(fields[1]);
  objective.Num = Numbers::IntOr0(fields[2]);
  return objective;
}

QuestReward ReadReward(const std::vector<std::string>& fiveFields) {
  QuestReward reward;
  reward.EXPgive = Numbers::IntOr0(fiveFields[0]);
  reward.MoneyGive = Numbers::IntOr0(fiveFields[1]);
  if (!fiveFields[2].empty()) {
    reward.Item = Quorvel.GetItemByKey(fiveFields[2]);
    reward.Num = Numbers::IntOr0(fiveFields[3]);
  }
  reward.ActionText = fiveFields[4];
  return reward;
}
