#include <algorithm>

#include "characters/status/character_status.h"
#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"

// The moments at which the story can speak.

namespace {
using Para = const std::string&;
struct StoryCondition {
  std::string_view word;
  bool (*holds)(Para);
};

bool isWithin(Para days, int day, int month) {
  const std::vector<std::string> parts = Texts::Split(days, '/');
  const std::vector<std::string> range = Texts::Split(parts[0], '-');
  return parts.size() == 2 && Numbers::IntOr0(parts[1]) == month && day >= Numbers::IntOr0(range.front()) &&
         day <= Numbers::IntOr0(range.back());
}

// On the morning of a festival, the loudspeaker wakes nobody before six.
bool hasDateCome(Para days) {
  if (!Quorvel.timer) return false;
  const GameDate& now = Quorvel.timer->WorldDate;
  return now.deltaHour >= 6 && isWithin(days, now.ShownDay(), now.Month + 1);
}

// "GRASS:12": so many at least.
bool hasItems(Para item) {
  const std::vector<std::string> parts = Texts::Split(item, ':');
  if (parts.size() == 2)
    return Played::Inventory() && Played::Inventory()->CheckItemNumber(parts[0], Numbers::IntOr0(parts[1]));
  return Quorvel.itemManager && Quorvel.itemManager->IsHasItem(item);
}

constexpr StoryCondition kStoryConditions[] = {
    {"first", [](Para) { return true; }},
    {"contact", [](Para npc) { return Quorvel.playerQuest && Quorvel.playerQuest->IsContacted(npc); }},
    {"accepted", [](Para quest) { return Quorvel.playerQuest && Quorvel.playerQuest->GetIncompleteQuest(quest); }},
    {"passed", [](Para quest) { return Quorvel.playerQuest && Quorvel.playerQuest->IsQuestCompleted(quest); }},
    {"kill", [](Para npc) { return Quorvel.playerQuest && Quorvel.playerQuest->CheckKillCount("", npc, 1); }},
    {"event", [](Para flag) { return HasHappened(flag); }},
    {"item", hasItems},
    {"action", [](Para method) { return Quorvel.gameData && Quorvel.gameData->CurrentAction == method; }},
    {"map", [](Para scene) { return Scenes::Current() == scene; }},
    {"time", [](Para share) { return Quorvel.timer && Quorvel.timer->WorldDate.Time >= Numbers::FloatOr0(share); }},
    {"date", hasDateCome},
    {"month", [](Para month) { return Quorvel.timer && Quorvel.timer->MonthInYear + 1 == Numbers::IntOr0(month); }},
    {"level", [](Para level) { return Played::Status() && Played::Status()->Level >= Numbers::IntOr0(level); }},
    {"holds", [](Para) { return Played::Inventory() && Played::Inventory()->GetCarryItem(); }},
    {"hungry",
     [](Para share) {
       const CharacterStatus* status = Played::Status();
       return status && status->Food <= Numbers::FloatOr0(share) * status->FoodMax;
     }},
    {"money", [](Para money) { return Played::Inventory() && Played::Inventory()->Money >= Numbers::IntOr0(money); }},
};

const StoryCondition* conditionOf(std::string_view word) {
  const auto found = std::ranges::find(kStoryConditions, word, &StoryCondition::word);
  return found == std::end(kStoryConditions) ? nullptr : found;
}
}  // namespace

bool StoryDialog::HasKnownCondition() const { return conditionOf(EventActive); }

bool StoryDialog::IsDue() const { return !EventActive.empty() && Moment{EventActive, EventPara}.IsNow(); }

bool Moment::IsNow() const {
  const StoryCondition* condition = conditionOf(When);
  return When.empty() || (condition && condition->holds(Of));
}

bool StoryDialog::IsOnDay(int day, int month) const { return EventActive == "date" && isWithin(EventPara, day, month); }
