#include <algorithm>

#include "characters/status/character_status.h"
#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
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

constexpr StoryCondition kStoryConditions[] = {
    {"first", [](Para) { return true; }},
    {"contact", [](Para npc) { return Quorvel.playerQuest && Quorvel.playerQuest->IsContacted(npc); }},
    {"passed", [](Para quest) { return Quorvel.playerQuest && Quorvel.playerQuest->IsQuestCompleted(quest); }},
    {"kill", [](Para npc) { return Quorvel.playerQuest && Quorvel.playerQuest->CheckKillCount("", npc, 1); }},
    {"event", [](Para flag) { return HasHappened(flag); }},
    {"item", [](Para item) { return Quorvel.itemManager && Quorvel.itemManager->IsHasItem(item); }},
    {"action", [](Para method) { return Quorvel.gameData && Quorvel.gameData->CurrentAction == method; }},
    {"map", [](Para scene) { return Scenes::Current() == scene; }},
    {"time", [](Para share) { return Quorvel.timer && Quorvel.timer->WorldDate.Time >= Numbers::FloatOr0(share); }},
    {"month", [](Para month) { return Quorvel.timer && Quorvel.timer->MonthInYear + 1 == Numbers::IntOr0(month); }},
    {"level", [](Para level) { return Played::Status() && Played::Status()->Level >= Numbers::IntOr0(level); }},
    {"money", [](Para money) { return Played::Inventory() && Played::Inventory()->Money >= Numbers::IntOr0(money); }},
};

const StoryCondition* conditionOf(std::string_view word) {
  const auto found = std::ranges::find(kStoryConditions, word, &StoryCondition::word);
  return found == std::end(kStoryConditions) ? nullptr : found;
}
}  // namespace

bool StoryDialog::HasKnownCondition() const { return conditionOf(EventActive); }

bool StoryDialog::IsDue() const {
  const StoryCondition* condition = conditionOf(EventActive);
  return condition && condition->holds(EventPara);
}
