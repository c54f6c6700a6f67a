#include <algorithm>
#include <optional>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/base/numbers.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"
#include "items/definitions/item_collector.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/relationships/relationship_manager.h"
#include "persistence/online/game_services.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"
#include "world/placed/object_placed_manager.h"

// Sees to it that a game which is killed comes back as it was at one moment, and that this moment is not long ago.
//
// The file only ever gets whole games: a boss kept as beaten without his loot, or a boat without its price, would be
// worse than either lost. So what anybody saves by itself (a flag, a bag, a quest) waits until all the rest is saved
// with it.
class ProgressKeeper : public Component {
 public:
  // Seconds from one save to the next.
  float ShortPause = 0.2f;  // when a part has been saved, or the story has moved on
  float Pause = 3;          // when a boss is hurt or belongings have changed: a harvest is saved in portions
  float LongPause = 15;     // in any case

  void appQuitting() override { notePlay(); }

  // The last thing in a frame before the file is written: whoever fell has left his loot by then.
  void beforeWriting() {
    if (!isInCharge()) {
      notePlay();
      whole_ = SaveTool::Changes();
      knowsPlace_ = hasMovedOn_ = false;
    } else if (isSettled() && isDue()) {
      hasMovedOn_ = hasMovedOn_ || progress() != kept_;
      notePlay();
      Quorvel.playerManager->SaveAtOnce();
      remember();
    }
    if (whole_ == SaveTool::Changes())
      waiting_.reset();
    else if (!waiting_)
      waiting_.emplace();
  }

 private:
  struct Story {
    size_t running, talks, flags, places, pages;
    int points;  // still to be spent on strength and skills
    int64_t kills = 0;
    bool operator==(const Story&) const = default;
  };
  struct Progress {
    Story story;
    float bossHealth = 0;
    int64_t money = 0, goods = 0;
    size_t placed = 0;
    size_t records = 0;
    int following = 0;
    float friendship = 0;
    bool rides = false;
    bool operator==(const Progress&) const = default;
  };

  // Not once a journey has saved the game that it leaves; and a death must not be undone by a kill.
  static bool isInCharge() {
    const Ref<PlayerManager> manager = Quorvel.playerManager;
    return Quorvel.IsPlaying && Quorvel.playerQuest && Quorvel.story && Quorvel.Player() && Quorvel.Player()->IsAlive &&
           !(manager->IsTravelling() && manager->IsGameSaved());
  }
  static bool isSettled() {
    return Quorvel.playerManager->CanSaveAtOnce() && !Quorvel.playerManager->IsTravelling() && !Quorvel.Sleeping;
  }

  bool isDue() {
    const double clock = Clock::RealNow();
    const auto since = static_cast<float>(clock - savedAt_);
    if (whole_ != SaveTool::Changes()) return since >= ShortPause;
    if (clock < nextLook_) return false;
    nextLook_ = clock + kLookEvery;
    const Progress now = progress();
    hasMovedOn_ = hasMovedOn_ || now != kept_;  // the next deed may bring the sums back to what they were
    if (now.story != kept_.story) return since >= ShortPause;
    return since >= LongPause || (since >= Pause && hasMovedOn_);
  }

  // By this time one tells which of two devices has the newer save, also where a device's clock is wrong: who plays on
  // is later than what was there. Whoever only looks in hasn't played; nor does it count while the game asks which save
  // is the right one.
  void notePlay() const {
    if (!knowsPlace_ || !hasMovedOn_ || (Quorvel.Services && Quorvel.Services->IsAsking())) return;
    const int64_t before = Numbers::Int64Or0(SaveTool::GetString("LAST_PLAYED"));
    SaveTool::SetString("LAST_PLAYED", Str(std::max(Clock::UnixTime(), before + 1)));
  }

  void remember() {
    kept_ = progress();
    knowsPlace_ = true;
    hasMovedOn_ = false;
    whole_ = SaveTool::Changes();
    savedAt_ = Clock::RealNow();
  }

  static Progress progress() {
    const PlayerQuestsManager& log = *Quorvel.playerQuest;
    const CharacterStatus& status = Quorvel.Player()->Status;
    Progress now{{log.InCompleteQuest.size(), log.Contact.size(), Quorvel.playerManager->Evented.size(),
                  Quorvel.playerManager->Reached.size(), Quorvel.story->StoryEnded.size(),
                  status.Point + status.JobPoint}};
    for (const KilledTask& task : log.Killed) now.story.kills += task.Count;
    for (const Ref<SaveNPCStatus>& boss : Find::All<SaveNPCStatus>())
      if (boss->Npc) now.bossHealth += boss->Npc->HealthPoint;
    now.rides = bool(Quorvel.Player()->object().Parent());
    countBelongings(now);
    countCompany(now);
    return now;
  }

  static void countCompany(Progress& now) {
    if (!Quorvel.npcManger || !Quorvel.relationshipManager) return;
    now.records = Quorvel.npcManger->FollowerList.size();
    now.following = Quorvel.npcManger->GetFollowCount();
    for (const RelationShip& one : Quorvel.relationshipManager->Relationships) now.friendship += one.ExpMax + one.Exp;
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

  static constexpr double kLookEvery = 0.1;  // seconds from one sum of all that counts to the next

  Progress kept_{};
  bool hasMovedOn_ = false, knowsPlace_ = false;
  double savedAt_ = 0, nextLook_ = 0;
  uint64_t whole_ = 0;                         // so many changes the save had when it was last of one moment
  std::optional<SaveTool::Together> waiting_;  // while it is not
};

DESCRIBE(ProgressKeeper, Component) { FIELDS(ShortPause, Pause, LongPause) }

static const bool progressPart = EnginePart::Add([] {
  EnginePart part("progress", PartPlace::Progress);
  part.frameEnd = [] {
    if (const Ref<ProgressKeeper> keeper = Find::First<ProgressKeeper>()) keeper->beforeWriting();
  };
  return part;
}());
