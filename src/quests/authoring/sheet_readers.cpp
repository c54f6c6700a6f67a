#include "quests/authoring/sheet_readers.h"

#include <algorithm>

#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "npcs/character/npc_character.h"
#include "quests/authoring/written_talk.h"
#include "quests/log/npc_quest_list.h"
#include "quests/story/story_line.h"

namespace {
using Fields = std::vector<std::string>;

bool unreadable(std::string_view text) {
  Log::Warning("This can't be read: ", text);
  return false;
}

template <class Entry>
size_t countWritten(const std::vector<Entry>& entries) {
  return static_cast<size_t>(std::ranges::count(entries, false, &Entry::IsBlank));
}

// Answers that are there get their other language, further ones are added.
bool mergeOptions(NPCDialog& page, const WrittenPage& written) {
  for (size_t i = 0; i < countWritten(written.Options); ++i) {
    if (i < page.Option.size()) {
      Write(page.Option[i], written.Options[i]);
    } else if (const std::optional<NPCOption> option = NewOption(written.Options[i])) {
      page.Option.emplace_back(*option).OptionID = Str(page.DialogID, "_op_", i);
    } else {
      return false;
    }
  }
  return true;
}

bool translatePage(NPCDialog& page, const WrittenPage& written) {
  for (size_t i = 0; i < written.Options.size(); ++i) {
    const WrittenOption& option = written.Options[i];
    if (option.IsBlank) continue;
    if (i >= page.Option.size() || (page.Option[i].ActionMethod.empty() && !option.Action)) return false;
    Write(page.Option[i], option);
    if (page.Option[i].ActionMethod.empty()) page.Option[i].ActionMethod.push_back({.ActionMethod = *option.Action});
  }
  Write(page, written);
  return true;
}

std::optional<NPCDialog> newPage(const WrittenPage& written) {
  NPCDialog page;
  Write(page, written);
  if (!page.TextTH.empty()) page.TextTH = written.Text;
  if (!mergeOptions(page, written)) return {};
  for (NPCOption& option : page.Option) option.OptionID.clear();
  return page;
}

// What both readers of a quest's record take from it.
QuestRef questOf(const Fields& fields) {
  using namespace QuestField;
  const QuestRef quest = std::make_shared<NPCQuestInstance>(fields[Name], fields[Key], fields[During], fields[After]);
  quest->IsAskYouFirst = fields[AsksFirst] == "true";
  quest->IsForceShowMark = fields.size() > ShowsMark && fields[ShowsMark] == "true";
  if (fields.size() > Relation) {
    quest->ItemNeeded = Quorvel.GetItemByKey(fields[Item]);
    quest->ItemNeededCount = Numbers::IntOr0(fields[ItemCount]);
    quest->RelationNeeded = Numbers::IntOr0(fields[Relation]);
  }
  for (const std::string& entry : Ext::ReadList(fields[Objectives], '!')) {
    const std::optional<QuestObjective> objective = ReadObjective(entry, "Passed");
    if (!objective) return {};
    quest->Objective.push_back(*objective);
  }
  for (const std::string& entry : Ext::ReadList(fields[QuestField::Rewards], '!')) {
    const Fields parts = Texts::Split(entry, ',');
    if (parts.size() == 3 || parts.size() == 4) return {};
    if (parts.size() >= 5) quest->QuestRewards.push_back(ReadReward(parts));
  }
  return quest;
}

void readConditions(NPCQuestInstance& quest, const Fields& fields) {
  using namespace QuestField;
  if (fields.size() > Month) quest.MonthNeeded = Numbers::IntOr0(fields[Month]);
  if (fields.size() > Kill) {
    quest.EventNeeded = fields[QuestField::Event];
    quest.KillNeeded = fields[Kill] == "0" ? "" : fields[Kill];
  }
  if (fields.size() > KillCount) quest.KillCountNeeded = Numbers::IntOr0(fields[KillCount]);
  if (fields.size() > Map) quest.MapReached = fields[Map];
  if (fields.size() > ShowsMark)
    quest.RemoveItemAfterNeeded = fields.size() > TakesItem && Numbers::ParseBool(fields[TakesItem]).value_or(false);
}
}  // namespace

// --- the facade's readers

std::string Facade::ConvertText(std::string text) {
  static constexpr std::pair<std::string_view, std::string_view> escapes[] = {
      {"(q)", "?"}, {"(colon)", "'"}, {"(comma)", ","}, {"(slash)", "/"}, {"(decrease)", "-"}};
  for (const auto& [word, sign] : escapes) text = Texts::Replace(std::move(text), word, sign);
  return text;
}

bool Facade::IsNumberic(std::string_view text) { return Numbers::ParseInt(text).has_value(); }

QuestRef Facade::ReadQuest(std::string_view text) {
  using namespace QuestField;
  const Fields fields = Texts::Split(text, '*');
  const bool isCutOff = fields.size() <= Giver || fields.size() == Relation || fields.size() == Month;
  const QuestRef quest = isCutOff ? nullptr : questOf(fields);
  const auto reads = [&](std::vector<NPCDialog>& pages, size_t field) {
    return fields[field].empty() || ReadDialog(pages, fields[field], quest->QuestKey);
  };
  if (!quest || !reads(quest->Dialog, Offer) || !reads(quest->IncompleteDialog, Reminder) ||
      !reads(quest->CompleteDialog, Thanks)) {
    unreadable(text);
    return {};
  }
  readConditions(*quest, fields);
  return quest;
}

bool Facade::ReadDialog(std::vector<NPCDialog>& owner, std::string_view text, std::string_view id) {
  if (text.empty()) return false;
  const std::vector<WrittenPage> written = CutTalk(text);
  const bool isFirstReading = owner.empty();
  if (isFirstReading) owner.resize(countWritten(written));
  for (size_t j = 0; j < std::min(countWritten(written), owner.size()); ++j) {
    owner[j].DialogID = Str(id, "_dialog_", j);
    Write(owner[j], written[j]);
    if (mergeOptions(owner[j], written[j])) continue;
    if (isFirstReading) owner.clear();
    return unreadable(text);
  }
  return true;
}

bool Facade::DialogReader(std::vector<NPCDialog>& old, std::string_view text) {
  const std::vector<WrittenPage> written = CutTalk(text);
  if (written.size() < old.size()) return unreadable(text);
  for (size_t i = 0; i < old.size(); ++i)
    if (!written[i].IsBlank && !translatePage(old[i], written[i])) return unreadable(text);
  if (!old.empty()) return true;

  std::vector<NPCDialog> pages;
  for (const WrittenPage& entry : written) {
    if (!entry.HasOptions) continue;
    const std::optional<NPCDialog> page = newPage(entry);
    if (!page) return unreadable(text);
    pages.push_back(*page);
  }
  old = std::move(pages);
  return true;
}

// --- pages of the story

void DialogReader::Applying(std::string_view text) { DialogAll = CompletePages(text, true); }

static bool mergeStoryOptions(NPCDialog& page, const WrittenPage& written, const std::string& key,
                              std::string_view target) {
  for (size_t i = 0; i < written.Options.size(); ++i) {
    const std::string id = Str(key, "_op_", i);
    if (written.Options[i].IsBlank) continue;
    if (NPCOption* known = page.GetOption(id))
      Write(*known, written.Options[i]);
    else if (const std::optional<NPCOption> option = NewOption(written.Options[i], target))
      page.Option.emplace_back(*option).OptionID = id;
    else
      return false;
  }
  return true;
}

bool DialogReader::ApplyingDialog(StoryLine& storyLine, std::string_view text, std::string_view target,
                                  std::string_view storyKey, std::string_view eventActive, std::string_view eventPara,
                                  std::string_view) {
  const std::string key = Texts::Upper(storyKey);
  if (!storyLine.GetStory(key))
    storyLine.Storys.push_back(
        {.StoryKey = key, .Dialogs = {}, .EventActive = std::string(eventActive), .EventPara = std::string(eventPara)});
  StoryDialog& story = *storyLine.GetStory(key);
  const std::vector<WrittenPage> written = CutTalk(text);
  for (size_t j = 0; j < written.size(); ++j) {
    if (written[j].IsBlank) continue;
    if (!written[j].HasOptions) return unreadable(text);
    const std::string id = Str(key, j);
    if (!story.GetNPCDialog(id)) story.Dialogs.emplace_back().DialogID = id;
    NPCDialog& page = *story.GetNPCDialog(id);
    Write(page, written[j]);
    if (!mergeStoryOptions(page, written[j], key, target)) return unreadable(text);
  }
  return true;
}

// --- a record for a giver

void DialogLoader::Applying(std::string_view text) {
  using namespace QuestField;
  const Fields fields = Texts::Split(text, '*');
  if (fields.size() < Giver || !CurrentNPCQuest) return;
  const QuestRef quest = fields.size() == Giver || fields.size() == Relation ? nullptr : questOf(fields);
  if (!quest) {
    unreadable(text);
    return;
  }
  QuestKey = fields[Key];
  QuestName = fields[Name];
  if (fields.size() > TakesItem) quest->RemoveItemAfterNeeded = fields[TakesItem] == "true";
  quest->Dialog = GetDialog(fields[Offer]);
  quest->IncompleteDialog = GetDialog(fields[Reminder]);
  quest->CompleteDialog = GetDialog(fields[Thanks]);
  CurrentNPCQuest->QuestAll.push_back({quest});
  CurrentNPCQuest->AddNPCKeytoQuest(OwnerOf(QuestKey));
}

std::vector<NPCDialog> DialogLoader::GetDialog(std::string_view text) { return CompletePages(text, false); }

QuestRef DialogLoader::GetQuestbyQuestKey(Ref<NPCCharacter> npc, std::string_view questKey) {
  const Ref<NPCQuestList> giver = npc ? npc->Get<NPCQuestList>() : nullptr;
  return giver ? giver->GetQuestByQuestKey(questKey) : nullptr;
}

bool DialogLoader::IsNumberic(std::string_view text) { return Facade::IsNumberic(text); }
int DialogLoader::GetNumber(std::string_view text) { return Numbers::IntOr0(text); }
