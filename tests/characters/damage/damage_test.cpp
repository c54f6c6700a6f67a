#include "characters/damage/damage_object.h"
#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "game_test.h"

namespace {
// What a hit does to somebody with 100 health.
struct HitCase {
  const char* name;
  DamagePackage hit;
  float defend = 0;
  DamagesType hurtBy = DamagesType::Any, critical = DamagesType::None;
  float lostAtLeast = 0, lostAtMost = 0;
  int gameMode = 0;
  int attackerTeam = 1;
  float timeScale = 1;
  bool immortal = false;
};
}  // namespace

// Hears of a death for good, as the inventory and the list of characters do.
class Mourner : public Component {
 public:
  int Heard = 0;
  void PermaDeathing(const std::string&) { ++Heard; }
};
DESCRIBE(Mourner, Component) { METHODS(PermaDeathing) }

class DamageTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    Quorvel.Restoring = RestoreStep::None;
  }
  Ref<CharacterSystem> fighter(int team) {
    auto made = thing<CharacterSystem>("Fighter");
    made->SpawnTypeVFX = SpawningVFX::None;
    made->Team = team;
    return made;
  }
};

TEST_F(DamageTest, AHitCostsWhatItsKindAndTheDefenceLetThrough) {
  using enum DamagesType;
  const HitCase cases[] = {
      {.name = "plain", .hit = {.Damage = 30}, .lostAtLeast = 20, .lostAtMost = 30},
      {.name = "never less than one", .hit = {}, .lostAtLeast = 1, .lostAtMost = 1},
      {.name = "defence is taken off", .hit = {.Damage = 10}, .defend = 5, .lostAtLeast = 1.6f, .lostAtMost = 5},
      {.name = "a little passes a great defence",
       .hit = {.Damage = 10, .MinimumDamage = 4},
       .defend = 400,
       .lostAtLeast = 2,
       .lostAtMost = 2},
      {.name = "pure damage passes any",
       .hit = {.Damage = 10, .PureDamage = true},
       .defend = 400,
       .lostAtLeast = 6.6f,
       .lostAtMost = 10},
      {.name = "a kind it does not know", .hit = {.Damage = 50, .Type = Hand}, .hurtBy = Chop | Dig},
      {.name = "one strange kind spoils the hit", .hit = {.Damage = 50, .Type = Chop | Hand}, .hurtBy = Chop | Dig},
      {.name = "a remover empties it all the same",
       .hit = {.Type = Hand, .Remover = true},
       .hurtBy = Chop,
       .lostAtLeast = 100,
       .lostAtMost = 100},
      {.name = "a weak spot",
       .hit = {.Damage = 10, .Type = Chop, .CriticalDamage = 3},
       .critical = Chop,
       .lostAtLeast = 20,
       .lostAtMost = 30},
      {.name = "a share in a harder game",
       .hit = {.Damage = 10, .DamagePercent = 0.2f},
       .lostAtLeast = 20,
       .lostAtMost = 30,
       .gameMode = 1},
      {.name = "no share in the usual one",
       .hit = {.Damage = 9, .DamagePercent = 0.2f},
       .lostAtLeast = 6,
       .lostAtMost = 9},
      {.name = "the own team", .hit = {.Damage = 30}, .attackerTeam = 2},
      {.name = "a miss", .hit = {.Damage = 30, .IsMissing = true}},
      {.name = "a paused game", .hit = {.Damage = 30}, .timeScale = 0.5f},
      {.name = "immortal", .hit = {.Damage = 30}, .immortal = true},
  };
  for (const HitCase& c : cases) {
    SCOPED_TRACE(c.name);
    Quorvel.GameMode = c.gameMode;
    Quorvel.TimeScale = c.timeScale;
    auto victim = thing<DamageManager>("Victim");
    victim->Team = 2;
    victim->Defend = c.defend;
    victim->DestroyType = c.hurtBy;
    victim->DestroyCritical = c.critical;
    victim->Immortal = c.immortal;
    DamagePackage hit = c.hit;
    hit.Attacker = fighter(c.attackerTeam);
    victim->ApplyDamage(hit);
    EXPECT_GE(100 - victim->HealthPoint, c.lostAtLeast);
    EXPECT_LE(100 - victim->HealthPoint, c.lostAtMost);
    EXPECT_EQ(victim->IsAlive, victim->HealthPoint > 0);
  }
}

TEST_F(DamageTest, RepeatedHitsGrowStrongerUntilTheAttackerRests) {
  auto victim = thing<DamageManager>("Victim");
  victim->Immortal = true;
  auto attacker = fighter(1);
  attacker->StackDamage = true;
  attacker->InzDamage = 10;
  for (int i = 0; i < 3; ++i) {
    DamagePackage hit{.Damage = 10, .Attacker = attacker};
    victim->ApplyDamage(hit);
  }
  EXPECT_FLOAT_EQ(attacker->StackedDamage, 6);  // the first one found another target
  frames(200);
  EXPECT_EQ(attacker->StackedDamage, 0);
}

TEST_F(DamageTest, DeathLeavesABodyAndForgetsNobodyElse) {
  write("templates/Body.json", R"({ "tag": "Dead" })");
  auto victim = thing<DamageManager>("Victim");
  victim->DeadReplace = Templates::Load("Body");
  victim->object().SetScale({-1, 1, 1});
  DamagePackage hit{.Damage = 500};
  victim->ApplyDamage(hit);
  EXPECT_FALSE(victim->IsAlive);
  Ref<Object> body = Find::FirstTagged("Dead");
  ASSERT_TRUE(body);
  EXPECT_EQ(body->Scale().x, -1);
  frames(2);
  EXPECT_FALSE(victim);
  EXPECT_TRUE(body);
  frames(200);
  EXPECT_FALSE(body);
}

TEST_F(DamageTest, EveryVictimOfAnArrowGetsItsOwnHit) {
  Quorvel.GameMode = 1;
  auto shooter = fighter(1);
  auto flight = thing<DamageObject>("Arrow");
  flight->Damage =
      std::make_shared<DamagePackage>(DamagePackage{.Damage = 10, .DamagePercent = 0.5f, .Attacker = shooter});
  flight->TargetTags = {"Enemy"};
  flight->Owner = shooter->object();
  auto first = thing<DamageManager>("First");
  first->object().SetTag("Enemy");
  first->Team = 2;
  first->HealthPoint = first->HealthPointMax = 1000;
  Touch touch;
  touch.OtherObject = first->object();
  flight->touchBegan(touch);
  EXPECT_LT(first->HealthPoint, 1000 - 300);
  EXPECT_FLOAT_EQ(flight->Damage->Damage, 10);
  EXPECT_EQ(flight->object().Parent(), Ref<Object>(first->object()));
}

TEST_F(DamageTest, ASecondStopDoesNotForgetTheSpeed) {
  auto walker = fighter(1);
  frames(1);
  walker->MoveSpeed = 3;
  walker->StopMove(0.3f);
  frames(6);
  walker->StopMove(0.3f);
  EXPECT_EQ(walker->MoveSpeed, 0);
  frames(15);
  EXPECT_EQ(walker->MoveSpeed, 0);
  frames(10);
  EXPECT_EQ(walker->MoveSpeed, 3);
}

TEST_F(DamageTest, AStunEndsWithoutAnAnimator) {
  auto walker = fighter(1);
  frames(1);
  walker->Stunned(0.2f);
  frames(5);
  EXPECT_TRUE(walker->IsStuned);
  frames(15);
  EXPECT_FALSE(walker->IsStuned);
}

TEST_F(DamageTest, OnlyARealDeathInAHardGameIsForGood) {
  struct PermaCase {
    int gameMode;
    bool earlierHitWasReal;
    const char* killer;
    bool forGood;
  };
  const PermaCase cases[] = {
      {0, true, "TIGER", false}, {1, true, "TIGER", true}, {1, false, "TIGER", false}, {1, true, "BOX", false}};
  for (const PermaCase& c : cases) {
    auto player = thing<PlayerCharacter>("Player");
    player->UID = "U1";
    player->GameMode = c.gameMode;
    DamagePackage first{.RealDead = c.earlierHitWasReal, .Damage = 1};
    player->ApplyDamage(first);
    auto killer = fighter(7);
    killer->NPCKey = c.killer;
    DamagePackage last{.Damage = 1000, .Attacker = killer};
    auto mourner = player->object().Add<Mourner>();
    player->ApplyDamage(last);
    EXPECT_FALSE(player->IsAlive);
    EXPECT_EQ(mourner->Heard, c.forGood ? 1 : 0) << c.gameMode << c.killer;
  }
}

TEST_F(DamageTest, ABodyKeepsTheWoundsOfTheFight) {
  openGame(false);
  Quorvel.HasBlood = true;
  for (const char* key : {"WILD", "CROC"}) {
    const Ref<Object> creature = Object::Copy(Templates::Load(Str("NPCS/", key)), Vec3(0, 1));
    frames(2);
    creature->Send("Dead");
    frames(3);
    const Ref<BloodMaskLevel> wounds = Find::First<BloodMaskLevel>();
    ASSERT_TRUE(wounds && wounds->object().GetUpward<DeadBody>()) << key;
    EXPECT_TRUE(wounds->self->Image) << key;
    wounds->object().Root()->Destroy();
    frames(1);
  }
}
