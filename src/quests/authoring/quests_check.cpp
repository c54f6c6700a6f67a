// The data check's look at quests, talk and the story: nothing in them may name what doesn't exist, and
// the map must know where to find all that a quest asks for.

#include <set>

#include "core/map/mini_map.h"
#include "engine/base/texts.h"
#include "engine/data/data_files.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "npcs/character/npc_character.h"
#include "npcs/character/npc_dialog_list.h"
#include "quests/dialog/action_text.h"
#include "quests/log/job_quests.h"
#include "quests/log/npc_quest_list.h"
#include "quests/story/event_scripts.h"
#include "quests/story/story_line.h"
#include "world/interaction/interactive_trigger.h"

namespace {
class QuestCheck {
 public:
  QuestCheck() {
    for (const std::string& path : Templates::Paths("")) gather(*Templates::Load(path));
    for (const Ref<NPCQuestList>& giver : Templates::All<NPCQuestList>("NPCS")) {
      givers_.insert(keyOf(*giver));
      for (const auto& quest : giver->QuestAll) gatherReopened(*quest);
    }
    for (const std::string& scene : Scenes::List()) Scenes::Inspect(scene, [this](const Object& top) { gather(top); });
  }

  void Check(const NPCQuestList& giver) {
    file_ = "templates/Quests/" + giver.object().Name() + ".json";
    where_ = "talk";
    check(giver.NothingToDo, &giver);
    if (const Ref<NPCDialogList> greeter = giver.Get<NPCDialogList>()) check(greeter->AllDialog, &giver);
    for (const auto& quest : giver.QuestAll) check(*quest, giver);
  }

  void Check(const StoryDialog& story) {
    file_ = "templates/Game/Story.json";
    where_ = story.StoryKey;
    const std::string& word = story.EventActive;
    expect(story.HasKnownCondition(), "condition", word);
    if (word == "map") place(story.EventPara);
    if (word == "event") flag(story.EventPara);
    if (word == "passed") quest(story.EventPara);
    if (word == "kill") victim(story.EventPara);
    if (word == "contact") person(story.EventPara);
    check(story.Dialogs, nullptr);
  }

 private:
  void gather(const Object& top) {
    for (const auto& setter : top.GetAllBelow<AddEvent>()) flags_.insert(setter->EventKey);
    for (const auto& setter : top.GetAllBelow<AddingEvent>()) flags_.insert(setter->Evented);
    for (const auto& setter : top.GetAllBelow<FinishEvent>()) flags_.insert(setter->Evented);
    for (const auto& setter : top.GetAllBelow<OnDeadEvent>()) flags_.insert(setter->Event);
    for (const auto& setter : top.GetAllBelow<InteractiveTrigger>()) flags_.insert(setter->EventAfterActive);
    for (const auto& point : top.GetAllBelow<MapPoint>()) mapped_.insert(point->HasKeys.begin(), point->HasKeys.end());
    for (const auto& counter : top.GetAllBelow<KilledAction>())
      if (const Ref<DamageManager> being = counter->Get<DamageManager>()) victims_.insert(being->NPCKey);
  }

  void check(const NPCQuestInstance& one, const NPCQuestList& giver) {
    where_ = one.QuestKey;
    checkKey(one, keyOf(giver));
    checkPay(one);
    for (const std::string& key : {one.CompleteQuestKey, one.ContinueQuestKey, one.NoQuestKey}) quest(key);
    onTheMap(OwnerOf(one.QuestKey));
    flag(one.PassedEventKey);
    if (one.EventNeeded != "noevent") flag(one.EventNeeded);
    place(one.MapReached);
    victim(one.KillNeeded);
    for (const QuestObjective& objective : one.Objective) check(objective);
    for (const QuestReward& reward : one.QuestRewards)
      if (!reward.ActionText.empty()) method(&giver.object(), ActionText::OfReward(reward.ActionText).Method);
    for (const auto* pages : {&one.Dialog, &one.IncompleteDialog, &one.CompleteDialog}) check(*pages, &giver);
  }

  // A giver takes each running quest that has his key in its own for one of his.
  void checkKey(const NPCQuestInstance& one, const std::string& giver) {
    const std::string owner = OwnerOf(one.QuestKey);
    const bool isOfSamePerson = giver != owner && Texts::Contains(giver, owner);  // Dan, when he has calmed down
    if (!isOfSamePerson && NPCQuestList::Defined(one.QuestKey).get() != &one)
      DataFiles::Mistake(
          file_, 0,
          Str(where_, ": a QuestKey is its giver's key, here ", giver, ", and a number that none of his others has"));
    for (const std::string& other : givers_)
      if (other != owner && Texts::Contains(one.QuestKey, other))
        DataFiles::Mistake(file_, 0, Str(where_, ": ", other, " would take it for his own: write a digit inside"));
  }

  // An errand can ask for others to be done first. Whoever takes it, or gives it up, may do those again, and whoever
  // resigns from a job may do the errand again that gave it. If such an errand paid, it would pay without end.
  void gatherReopened(const NPCQuestInstance& one) {
    // News is only listened to, never accepted.
    if (!one.Dialog.empty() && std::ranges::count(one.Dialog.back().Option, "Goodbye", &NPCOption::OptionID) > 0)
      return;
    for (const QuestObjective& objective : one.Objective)
      if (objective.Is(QuestObjectiveType::Complete)) reopened_.insert(objective.Key);
  }
  void checkPay(const NPCQuestInstance& one) {
    if (!reopened_.contains(one.QuestKey) && std::ranges::count(kJobQuests, one.QuestKey, &JobQuestPair::First) == 0)
      return;
    for (const QuestReward& reward : one.QuestRewards)
      if (reward.Item || reward.MoneyGive > 0 || reward.EXPgive > 0 || reward.EXPJobGive > 0)
        DataFiles::Mistake(file_, 0, Str(where_, " can be done again: let another errand pay"));
  }

  void check(const QuestObjective& objective) {
    using enum QuestObjectiveType;
    if (objective.Is(Item)) expect(static_cast<bool>(objective.Item), "item", objective.Key);
    if (objective.Is(Kill)) victim(objective.Key);
    if (objective.Is(Contact) || objective.Is(Relationship) || objective.Is(Follow)) person(objective.Key);
    if (objective.Is(Complete)) quest(objective.Key);
    if (objective.Is(Reached)) place(objective.Key);
    if (objective.Is(Event)) flag(objective.Key);
    if (!objective.Is(Reached) && !objective.Is(Follow))
      onTheMap(objective.Is(Item) ? objective.Key : OwnerOf(objective.Key));
  }

  void check(const std::vector<NPCDialog>& pages, const NPCQuestList* speaker) {
    for (const NPCDialog& page : pages) {
      expect(!page.TextTH.empty() && !page.TextENG.empty(), "second language for", page.TextTH + page.TextENG);
      expect(!page.Option.empty(), "answer to", page.TextENG);
      for (const NPCOption& option : page.Option)
        for (const auto& [action, target] : option.ActionMethod)
          method(speaker && Texts::Contains(action, "NPC") ? &speaker->object() : Templates::Load("HUD/HUD").get(),
                 ActionText::OfAnswer(action).Method);
    }
  }

  static std::string keyOf(const NPCQuestList& giver) {
    const Ref<NPCCharacter> person = giver.Get<NPCCharacter>();
    return person ? person->NPCKey : "";
  }
  void person(const std::string& key) { expect(Templates::Exists("NPCS/" + key), "person", key); }
  void victim(const std::string& key) {
    expect(key.empty() || victims_.contains(key), "creature with a KilledAction", key);
  }
  void place(const std::string& key) { expect(key.empty() || Scenes::Exists(key), "place", key); }
  void onTheMap(const std::string& key) {
    expect(key.empty() || mapped_.contains(key), "place in GUI/Map.json whose HasKeys name", key);
  }
  void flag(const std::string& key) {
    expect(key.empty() || flags_.contains(key) || NPCQuestList::Defined(key), "flag", key);
  }
  void quest(const std::string& key) {
    expect(key.empty() || key == "JOBBED" || key == "JOBBED2" || NPCQuestList::Defined(key), "quest", key);
  }
  void method(const Object* receiver, const std::string& name) {
    if (!receiver) return;  // that is told already
    bool isHeard = false;
    receiver->EachComponent([&](const Component& part) { isHeard = isHeard || part.Class().HasMethod(name); });
    expect(isHeard, "method", name);
  }
  void expect(bool exists, std::string_view what, const std::string& name) {
    if (!exists) DataFiles::Mistake(file_, 0, Str(where_, ": there is no ", what, " \"", name, "\""));
  }

  // At first those that the rules set by themselves.
  std::set<std::string> flags_{"BUILDBOAT",  "BUYFIELD", "COMPLETEDSHIP", "FROMSPACE", "GIFT",
                               "KRATONG_ME", "UPGRADED", "WEDDED",        "WEDDEDCHIN"};
  std::set<std::string> victims_, mapped_, givers_, reopened_;
  std::string file_, where_;
};

const bool questsAreChecked = DataFiles::AddReader("templates/Quests/", [] {
  QuestCheck check;
  for (const Ref<NPCQuestList>& giver : Templates::All<NPCQuestList>("NPCS"))
    if (Templates::Exists("Quests/" + giver->object().Name())) check.Check(*giver);
  if (const Ref<StoryLine> table = Templates::Load<StoryLine>("Game/Story"))
    for (const StoryDialog& story : table->Storys) check.Check(story);
});
}  // namespace
