#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "devtools/walks/fair_fighter.h"
#include "devtools/walks/hands.h"
#include "engine/data/scenes.h"
#include "engine/input/walk.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"

// The step of written walks that fights by the keys. It fails when the player falls or leaves the place, and logs what
// the fight has cost.
//
//   fight KingCough      the nearest of this name or key, until it has fallen; `within` says how long that may take
//   fight RAT 5          five of them; it waits for those who are still to come
//   fight Enemy 3        any three
//   fight ABBOSS for 10  only so many seconds, for a picture of the fight
namespace {
class FightStep {
 public:
  explicit FightStep(std::vector<std::string> words) {
    words.resize(3);
    name_ = words[0];
    wanted_ = Numbers::ParseInt(words[1]).value_or(1);
    seconds_ = Numbers::ParseFloat(words[2]);
  }

  Walk::Progress Take() {
    if (Scenes::Current() != place_) return {Walk::Progress::Failed, "the player has left the place, " + report()};
    const Ref<PlayerCharacter> player = Quorvel.Player();
    if (!player) return {.why = "there is no player"};
    if (!player->IsAlive) return {Walk::Progress::Failed, "the player has fallen, " + report()};
    if (engaged_ && !(foe_ && foe_->IsAlive)) ++fallen_;
    if (seconds_ ? fighter_.Tally().Seconds >= *seconds_ : fallen_ >= wanted_) {
      Log::Info("Fought ", name_, " at level ", player->Status.Level, ": ", report());
      return {Walk::Progress::Done, ""};
    }
    if (!foe_ || !foe_->IsAlive) foe_ = nearest(name_, player->object().Position());
    engaged_ = bool(foe_);
    waited_ = foe_ ? 0 : waited_ + Clock::FrameTime();
    fighter_.Fight(foe_ ? foe_ : whoeverIsThere(player->object().Position()));
    if (hands_.Continue() || DealWithInterruption(hands_) || Quorvel.TimeScale <= 0)
      return {.why = "a window holds the game up"};
    return {.why = foe_ ? Str("it has ", Numbers::ToInt(foe_->HealthPoint), " health left") : "there is no such foe"};
  }

 private:
  // Who waits for a foe lets no other one bite. And a spawner that is full of others brings nobody new.
  Ref<NPCCharacter> whoeverIsThere(Vec3 place) const {
    constexpr float kPatience = 45, kNear = 3;
    const Ref<NPCCharacter> other = nearest("Enemy", place);
    if (!other || other->IsBoss) return {};
    return waited_ > kPatience || Distance(other->object().Position(), place) < kNear ? other : nullptr;
  }

  static Ref<NPCCharacter> nearest(const std::string& name, Vec3 place) {
    Ref<NPCCharacter> found;
    for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
      const Object& body = npc->object();
      if (!npc->IsAlive || npc->IsPlayerTeam) continue;
      if (body.Name() != name && npc->NPCKey != name && !body.HasTag(name)) continue;
      if (!found || Distance(body.Position(), place) < Distance(found->object().Position(), place)) found = npc;
    }
    return found;
  }

  std::string report() const {
    const FightTally& tally = fighter_.Tally();
    return Str(fallen_, " down in ", Numbers::Short(tally.Seconds, 1), " s, ", tally.Swings, " swings, ", tally.Wounds,
               " wounds, ", Numbers::Short(tally.BarsLost, 2), " health bars, ", tally.Meals, " meals");
  }

  std::string name_, place_ = Scenes::Current();
  int32_t wanted_ = 1, fallen_ = 0;
  std::optional<float> seconds_;
  Ref<NPCCharacter> foe_;
  float waited_ = 0;
  bool engaged_ = false;
  FairFighter fighter_;
  Hands hands_;
};

const bool fightIsTaught = Walk::Teach("fight", [](const std::vector<std::string>& words) -> Walk::TaughtStep {
  return [step = std::make_shared<FightStep>(words)] { return step->Take(); };
});
}  // namespace
