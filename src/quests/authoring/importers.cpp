#include "quests/authoring/importers.h"

#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/net/web.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/ui/controls.h"
#include "npcs/character/npc_character.h"
#include "npcs/character/npc_dialog_list.h"
#include "quests/authoring/sheet_readers.h"
#include "quests/log/npc_quest_list.h"
#include "quests/story/story_line.h"
#include "world/interaction/interactive_options.h"

DESCRIBE(LoadStoryLineSet, Component) { METHODS(RequestStory) }
DESCRIBE(QuestAdderManager, Component) {
  FIELDS(Story, Icons)
  METHODS(LoadStoryText, LoadName, LoadOptionText, LoadOptionTextResource, LoadQuestText, LoadAllFormWeb, LoadNameAll,
          LoadingOptionsAll, LoadAllQuests, LoadEnabled)
}
DESCRIBE(LoaderQuest, Component) {
  FIELDS(WhoText, questadd)
  METHODS(Adder)
}

namespace {
// The records of a sheet; none when it doesn't come.
Task<std::vector<std::string>> fetchRecords(std::string url, std::string setting, char separator) {
  if (url.empty()) url = Storage::Setting(setting);
  WebAnswer answer;
  answer.error = "no address";
  if (!url.empty()) answer = co_await Web::Get(url);
  if (!answer.ok) Log::Warning("Nothing is imported from the ", setting, ": ", answer.error);
  co_return Ext::ReadList(answer.ok ? answer.body : "", separator);
}

// "map$village$WELCOME=Hello,Bye-StoryCloseAll"
struct WrittenStory {
  std::string condition, parameter, key, pages;
};
std::optional<WrittenStory> cutStory(std::string_view text) {
  const std::vector<std::string> halves = Texts::Split(text, '=');
  const std::vector<std::string> head = Texts::Split(halves.empty() ? "" : halves[0], '$');
  if (halves.size() < 2 || head.size() < 3) return {};
  return WrittenStory{head[0], head[1], Texts::Upper(head[2]), halves[1]};
}

std::vector<Ref<NPCCharacter>> withKey(std::vector<Ref<NPCCharacter>> npcs, std::string_view key) {
  std::erase_if(npcs, [&](const Ref<NPCCharacter>& npc) { return npc->NPCKey != key; });
  return npcs;
}

void translateQuest(NPCQuestInstance& quest, const std::vector<std::string>& fields) {
  using namespace QuestField;
  if (fields.size() > Month) quest.MonthNeeded = Numbers::IntOr0(fields[Month]);
  (Facade::IsThai(fields[Name]) ? quest.QuestName : quest.QuestNameENG) = fields[Name];
  Facade::ReadDialog(quest.Dialog, fields[Offer], quest.QuestKey);
  Facade::ReadDialog(quest.IncompleteDialog, fields[Reminder], quest.QuestKey);
  Facade::ReadDialog(quest.CompleteDialog, fields[Thanks], quest.QuestKey);
}
}  // namespace

// --- stories

Routine LoadStoryLineSet::RequestStory(std::string url) {
  const Ref<StoryLine> table = Templates::Load<StoryLine>("Game/Root");
  if (!table) co_return;
  Quorvel.StoryLine = table;
  const std::vector<std::string> records = co_await fetchRecords(url, "storyFile", '&');
  for (const std::string& record : records) {
    const std::vector<std::string> fields = Texts::Split(record, '#');
    if (const std::optional<WrittenStory> story = fields.size() < 3 ? std::nullopt : cutStory(fields[1]);
        story && table)
      DialogReader::ApplyingDialog(*table, story->pages, "HUD", story->key, story->condition, story->parameter,
                                   fields[2]);
  }
  if (!records.empty()) Log::Info("Must save story line");
}

StoryDialog* QuestAdderManager::GetStoryHas(std::string_view key) const {
  return Story ? Story->GetStory(key) : nullptr;
}

Routine QuestAdderManager::LoadStoryText(std::string url) {
  const std::vector<std::string> records = co_await fetchRecords(url, "storySheet", '&');
  for (const std::string& record : records) {
    const std::optional<WrittenStory> written = cutStory(record);
    if (!written || !Story) continue;
    std::vector<NPCDialog> pages;
    if (StoryDialog* known = GetStoryHas(written->key))
      Facade::DialogReader(known->Dialogs, written->pages);
    else if (Facade::DialogReader(pages, written->pages))
      Story->Storys.push_back({written->key, pages, written->condition, written->parameter});
  }
}

// --- names and options

Routine QuestAdderManager::LoadName(std::string url) {
  const std::vector<std::string> records = co_await fetchRecords(url, "nameSheet", '&');
  for (const std::string& record : records)
    if (const std::vector<std::string> fields = Texts::Split(record, ','); fields.size() >= 2)
      for (const Ref<NPCCharacter>& npc : withKey(Templates::All<NPCCharacter>("NPCS"), fields[0]))
        (Facade::IsThai(fields[1]) ? npc->Name : npc->NameENG) = fields[1];
}

Routine QuestAdderManager::LoadOptionText(std::string url) {
  const std::vector<std::string> records = co_await fetchRecords(url, "optionSheet", '^');
  ApplyOption(Find::All<NPCCharacter>(), records);
}

Routine QuestAdderManager::LoadOptionTextResource(std::string url) {
  const std::vector<std::string> records = co_await fetchRecords(url, "optionSheet", '^');
  ApplyOption(Templates::All<NPCCharacter>("NPCS"), records);
}

void QuestAdderManager::ApplyOption(const std::vector<Ref<NPCCharacter>>& npcs,
                                    const std::vector<std::string>& records) const {
  for (const std::string& record : records) {
    const std::vector<std::string> halves = Texts::Split(record, '-');
    if (halves.size() < 2) continue;
    for (const Ref<NPCCharacter>& npc : withKey(npcs, halves[0])) {
      const Ref<InteractiveOptionsList> list = npc->Get<InteractiveOptionsList>();
      if (!list) continue;
      list->Options.clear();
      for (const std::string& option : Ext::ReadList(halves[1], '&'))
        list->Options.push_back(readOption(option, npc->object()));
    }
  }
}

// "OpenGive/evented/WEDDED/2": method, tag, what the tag asks for, icon.
InteractiveOption QuestAdderManager::readOption(std::string_view text, Object& owner) const {
  std::vector<std::string> fields = Texts::Split(text, '/');
  fields.resize(4);
  InteractiveOption option;
  option.HasSound = false;
  option.Method = fields[0];
  option.Tag = fields[1];
  if (option.Tag == "evented") option.Evented = fields[2];
  option.RelationLevelto = Numbers::IntOr0(fields[2]);
  if (const size_t icon = static_cast<size_t>(Numbers::ParseInt(fields[3]).value_or(-1)); icon < Icons.size())
    option.Icon = Icons[icon];
  const bool opensScreen =
      option.Method == "OpenGive" || option.Method == "OpenCraftObject" || option.Method == "OpenRepair";
  option.Type = opensScreen ? InteractType::CallHUD : InteractType::CallSelf;
  option.ActionTarget = owner;
  return option;
}

void QuestAdderManager::ClearOption() {
  for (const Ref<InteractiveOptionsList>& list : Templates::All<InteractiveOptionsList>("NPCS"))
    if (list->Get<NPCCharacter>()) list->Options.clear();
}

// --- quests and talk

Routine QuestAdderManager::LoadQuestText(std::string url) {
  const std::vector<std::string> records = co_await fetchRecords(url, "questSheet", '&');
  for (const std::string& record : records)
    if (const std::vector<std::string> fields = Texts::Split(record, '+'); fields.size() >= 5)
      (fields[4] == "normal" ? ApplyingTalkingDialog : ApplyingQuestDialog)(fields[2]);
}

void QuestAdderManager::ApplyingTalkingDialog(std::string_view payload) {
  const std::vector<std::string> fields = Texts::Split(payload, '*');
  if (fields.size() < 3) return;
  for (const Ref<NPCCharacter>& npc : withKey(Find::All<NPCCharacter>(), Facade::GetText(fields[0]))) {
    if (const Ref<NPCDialogList> greeter = npc->Get<NPCDialogList>())
      Facade::ReadDialog(greeter->AllDialog, fields[1], npc->NPCKey);
    if (const Ref<NPCQuestList> giver = npc->Get<NPCQuestList>())
      Facade::ReadDialog(giver->NothingToDo, fields[2], npc->NPCKey);
  }
}

void QuestAdderManager::ApplyingQuestDialog(std::string_view payload) {
  const std::vector<std::string> fields = Texts::Split(payload, '*');
  if (fields.size() <= QuestField::Giver) return;
  for (const Ref<NPCCharacter>& npc : withKey(Find::All<NPCCharacter>(), fields[QuestField::Giver])) {
    const Ref<NPCQuestList> giver = npc->Get<NPCQuestList>();
    if (!giver) continue;
    if (const QuestRef known = giver->FindQuest(fields[QuestField::Key]))
      translateQuest(*known, fields);
    else if (const QuestRef quest = Facade::ReadQuest(payload))
      giver->QuestAll.push_back({quest});
  }
}

void LoaderQuest::Adder() {
  questadd = Find::First<QuestAdderManager>();
  if (!questadd) return;
  if (WhoText) questadd->Who = WhoText->Text;
  questadd->LoadAllFormWeb();
}
