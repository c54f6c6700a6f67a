#include <set>

#include "engine/animation/animator.h"
#include "outing_test.h"

using AllBeingsTest = OutingTest;

// All at once follow the player up the hill, so that each walks on slopes.
TEST_F(AllBeingsTest, NobodySlidesOrLeavesTheGround) {
  struct Watched {
    Ref<NPCCharacter> npc;
    float x = 0;
    int moved = 0, slid = 0, off = 0;
  };
  travel("hill", "wood_hill");
  player().Immortal = true;
  standAt(40);
  std::vector<Watched> all;
  for (const Ref<NPCCharacter>& kind : Templates::All<NPCCharacter>("NPCS")) {
    const Ref<AIController> brain = kind->Get<AIController>();
    if (!brain || brain->IsStayed || !kind->ApplyGravityScale || kind->MovementType != MoveType::Walk) continue;
    const Ref<NPCCharacter> npc = Object::Copy(kind->object(), groundAt(16))->Get<NPCCharacter>();
    npc->Get<AIController>()->StickThere = npc->Get<AIController>()->CanFight = false;
    npc->SetLeader(player().object());
    all.push_back({npc, 16});
  }
  seconds(1);
  within(6, [&] {
    for (Watched& one : all) {
      if (std::abs(std::exchange(one.x, xOf(*one.npc)) - one.x) < 0.005f) continue;
      static const std::set<std::string> gaits{"walk", "run", "charge", "fly"};
      ++one.moved;
      one.slid += !gaits.contains(one.npc->animator->State());
      one.off += std::abs(one.npc->object().Position().y - groundAt(one.x).y) > 0.25f;
    }
    return false;
  });
  ASSERT_GT(all.size(), 80u);
  for (const Watched& one : all) {
    SCOPED_TRACE(one.npc->NPCKey);
    EXPECT_GT(one.moved, 60);
    EXPECT_LT(one.slid, one.moved / 10);
    EXPECT_LT(one.off, one.moved / 10);
  }
}

TEST_F(AllBeingsTest, WhoeverFightsIsHeardStrikingHurtAndFalling) {
  for (const Ref<NPCCharacter>& npc : Templates::All<NPCCharacter>("NPCS")) {
    if (npc->Immortal) continue;
    const Ref<AIController> brain = npc->Get<AIController>();
    EXPECT_FALSE(npc->HitedSound.empty() || npc->DeadSound.empty()) << npc->NPCKey;
    EXPECT_FALSE(brain && brain->CanFight && npc->AttackSound.empty()) << npc->NPCKey;
  }
}
