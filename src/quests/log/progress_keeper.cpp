#include <string>

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/time/clock.h"
#include "persistence/game_save.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"

// Saves the game whenever its story has moved on, so that a game that is killed loses no quest, tally, flag or page. It
// saves the whole game: a boss kept as beaten without his loot, or a boat without its price, would be worse than either
// lost. A run of kills is saved in portions.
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
    bool operator==(const Progress&) const = default;
  };

  static bool isSettled() {
    return Quorvel.IsPlaying && Quorvel.IsPlayerLoaded && !Quorvel.Sleeping && Quorvel.playerQuest && Quorvel.story &&
           Quorvel.playerManager && Quorvel.playerManager->IsPlayable && Quorvel.save && !Quorvel.save->IsRestoring();
  }

  static Progress progress() {
    const PlayerQuestsManager& log = *Quorvel.playerQuest;
    Progress now{log.InCompleteQuest.size(), log.Contact.size(), Quorvel.playerManager->Evented.size(),
                 Quorvel.playerManager->Reached.size(), Quorvel.story->StoryEnded.size()};
    for (const KilledTask& task : log.Killed) now.kills += task.Count;
    return now;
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
