#include <string>

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/numbers.h"
#include "engine/time/clock.h"
#include "items/definitions/item_collector.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "persistence/game_save.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"
#include "world/placed/object_placed_manager.h"

// Saves the game whenever its story has moved on or its belongings have changed, so that a game that is killed loses no
// quest, tally, flag or page, and no day's work. It saves the whole game: a boss kept as beaten without his loot, or a
// boat without its price, would be worse than either lost. A run of kills or a harvest is saved in portions.
class ProgressKeeper : public Component {
 public:
  float Pause = 3;  // seconds between two saves at least

  void lateFrame() override {
    if (!Quorvel.IsPlaying) owner_.clear();
    if (!isSettled()) return;
    const Progress now = progress();
    if (std::exchange(owner_, Quorvel.PlayerUID()) != Quorvel.PlayerUID()) kept_ = now;
    if (now == kept_ || Clock::RealNow() < nextSave_) return;
    kept_ = now;
    nextSave_ = Clock::RealNow() + static_cast<double>(Pause);
    Run(saving());
  }

 private:
  struct Progress {
    size_t running, talks, flags, places, pages;
    int64_t kills = 0;
    int64_t money = 0, goods = 0;
    size_t placed = 0;
    bool operator==(const Progress&) const = default;
  };

  static bool isSettled() {
    return Quorvel.IsPlaying && Quorvel.IsPlayerLoaded && !Quorvel.Sleeping && Quorvel.playerQuest && Quorvel.story &&
           Quorvel.playerManager && Quorvel.playerManager->IsPlayable && !Quorvel.playerManager->IsTravelling() &&
           Quorvel.save && !Quorvel.save->IsRestoring();
  }

  static Progress progress() {
    const PlayerQuestsManager& log = *Quorvel.playerQuest;
    Progress now{log.InCompleteQuest.size(), log.Contact.size(), Quorvel.playerManager->Evented.size(),
                 Quorvel.playerManager->Reached.size(), Quorvel.story->StoryEnded.size()};
    for (const KilledTask& task : log.Killed) now.kills += task.Count;
    countBelongings(now);
    return now;
  }

  // Hardly any work leaves these as they were: a seed, a board or a bowl of water leaves the bag, a hole appears.
  static void countBelongings(Progress& now) {
    if (Quorvel.objectManager) now.placed = Quorvel.objectManager->Objects.size();
    const Ref<CharacterInventory> bag = Played::Inventory();
    if (!bag) return;
    now.money = bag->Money;
    for (const ItemStack& stack : bag->Items)
      if (stack) now.goods += int64_t{stack->Num} + Numbers::ToInt(stack->Data);
  }

  static Routine saving() {
    co_await EndOfFrame();  // whoever fell has left his loot by then
    if (isSettled()) Quorvel.playerManager->SaveAtOnce();
  }

  std::string owner_;  // the character whose progress is kept
  Progress kept_{};
  double nextSave_ = 0;
};

DESCRIBE(ProgressKeeper, Component) { FIELDS(Pause) }
