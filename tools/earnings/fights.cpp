#include "skills/jobs/chef/food_cart.h"
#include "trades.h"

using namespace LateGame::Steps;

namespace {
// Fights in one place all day, and takes what falls.
class Hunting : public Trade {
 public:
  explicit Hunting(int32_t level) : level_(level) {}

  void Prepare() override {
    static const std::map<int32_t, std::string> places = {
        {1, "ricefield"}, {6, "wood"}, {15, "swamp"}, {24, "cave"}, {30, "woodisland"}, {44, "island"}, {52, "desert"}};
    travel(At(places, level_));
  }

  void Work(Takings& day) override {
    const Ref<PlayerCharacter> player = Quorvel.Player();
    if (!player->IsAlive) return standUp(day);
    countFallen(day);
    const Ref<NPCCharacter> foe = Nearest<NPCCharacter>(isFoe);
    if (!foe || WayTo(*foe) > 5) {
      fighter_.Fight({});
      takeLoot(foe ? WayTo(*foe) : 100) || (foe && hands_.WalkTo(foe->object().Position().x, 1));
      return;
    }
    fight(foe, day);
  }

 private:
  static bool isFoe(const NPCCharacter& npc) {
    return npc.IsAlive && npc.object().HasTag("Enemy") && !npc.IsPlayerTeam && !npc.IsBoss;
  }
  void countFallen(Takings& day) {
    for (const Ref<NPCCharacter>& foe : living_)
      if (!foe || !foe->IsAlive) ++day.Foes;
    living_ = Find::All<NPCCharacter>();
    std::erase_if(living_, [](const Ref<NPCCharacter>& npc) { return !isFoe(*npc); });
  }

  int32_t level_;
  std::vector<Ref<NPCCharacter>> living_;
};

// Stands among people. What comes in then, comes by skills alone.
class Idling : public Trade {
 public:
  explicit Idling(int32_t) {}

  void Prepare() override { travel("village"); }
  void Work(Takings&) override {
    fighter_.Fight({});
    if (const Ref<CartSkill> cart = Find::First<CartSkill>())
      hands_.WalkTo(cart->object().Position().x, 1.5f);
    else
      hands_.Hold({});
  }
};

const bool fightsAreKnown = Trade::Add<Hunting>("hunting") && Trade::Add<Idling>("idling");
}  // namespace
