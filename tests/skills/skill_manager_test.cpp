#include "skills/jobs/fisherman/rope_swing.h"
#include "skills/jobs/hunter/aimed_shot.h"
#include "skills/skill_test.h"

TEST_F(SkillTest, AJobOpensItsSkillsByLevelAndClassAndKeepsThemThroughADoor) {
  EXPECT_FALSE(skills().AddSkillByJobIndex(1, false, 2));
  EXPECT_TRUE(skills().AddSkillByJobIndex(1, false, 1));
  player().Status.JobLevel = 7;
  frames(2);
  EXPECT_TRUE(bag().IsSkillAvariable("SOLDIER2"));
  EXPECT_FALSE(bag().IsSkillAvariable("SOLDIER3"));
  player().Status.JobLevel = 40;
  frames(2);
  EXPECT_FALSE(skills().GetSkillValue("GUARD1"));

  EXPECT_TRUE(skills().AddSkillByJobIndex(1, false, 2));
  EXPECT_FALSE(skills().AddSkillByJobIndex(2, false, 1));
  player().Status.JobPoint = 5;
  for (int press = 0; press < 6; ++press) skills().UpSkill("SOLDIER1", 1);
  frames(2);
  skills().UpSkill("GUARD1", 1);
  const int level = SkillManager::Find("GUARD1")->Level;
  travel("home", "skillfield_home");
  EXPECT_EQ(player().Status.JobClassIndex, 2);
  EXPECT_EQ(SkillManager::Find("SOLDIER1")->Level, 5);
  EXPECT_EQ(SkillManager::Find("GUARD1")->Level, level);
  EXPECT_TRUE(bag().IsSkillAvariable("GUARD1"));

  Quorvel.gameData->ResetJob();
  frames(2);
  EXPECT_FALSE(skills().GetSkillValue("SOLDIER2"));
  EXPECT_FALSE(bag().GetCollector("SOLDIER1"));
}

TEST_F(SkillTest, WhatIsRefusedOrFindsNothingToDoCostsNothing) {
  struct Case {
    int job;
    const char *key, *why;
  };
  bag().Clear();
  for (const Case& c : std::vector<Case>{{1, "GUARD1", "no shield"},
                                         {2, "PREDATOR8", "no gun"},
                                         {3, "MERCHANT5", "no debtor"},
                                         {4, "WIZARD2", "no target"},
                                         {4, "S_CORPEXPLODE", "no skeleton"},
                                         {5, "MAG_4", "there already"},
                                         {5, "MAG_6", "no produce"},
                                         {6, "S_FISH2", "no fish"},
                                         {7, "BERSK_8", "no target"}}) {
    SCOPED_TRACE(Str(c.key, ": ", c.why));
    master(c.job);
    refill();
    const float energy = player().Status.Energy;
    bag().UseSkill(c.key);
    frames(3);
    skills().PayLatestSkillUsed();
    EXPECT_GE(player().Status.Energy, energy - 5);  // living takes a little
    EXPECT_EQ(bag().Money, 100000);
    EXPECT_LE(cooldown(c.key), 0);
  }
}

TEST_F(SkillTest, AnAimCostsNothingUntilItIsFiredAndThenOnce) {
  master(2);
  hold("PISTOL");
  const Ref<NPCCharacter> target = foe(6);
  const float energy = player().Status.Energy;
  ASSERT_TRUE(bag().UseSkill("PREDATOR8"));
  seconds(1);
  ASSERT_TRUE(Find::First<HunterAimToShoot>());
  player().FlipDirectly(-1);
  frames(5);
  EXPECT_FALSE(Find::First<HunterAssessinate>());
  skills().PayLatestSkillUsed();
  EXPECT_NEAR(player().Status.Energy, energy, 2);

  standAt(26, 1);
  ASSERT_TRUE(bag().UseSkill("PREDATOR8"));
  seconds(1);
  ASSERT_TRUE(bag().UseSkill("PREDATOR8"));
  skills().PayLatestSkillUsed();
  EXPECT_NEAR(player().Status.Energy, energy - 120, 2);
  EXPECT_GT(cooldown("PREDATOR8"), 40);
  EXPECT_TRUE(within(2, [&] { return target->HealthPoint < kFoeHealth; }));
}

TEST_F(SkillTest, ThePauseHoldsWhatDrivesAndFliesAndEndsTheSwing) {
  master(6);
  foe(12);
  for (const char* key : {"GUARD8", "PREDATOR2", "FARMER5", "CHEF3", "CAPTAIN_7", "CAPTAIN_5"}) {
    SkillManager::Find(key)->Level = 1;
    refill();
    ASSERT_TRUE(skills().UseSkill(key)) << key;
  }
  seconds(0.5f);
  Quorvel.HUD->OpenPlayerInventory();
  frames(5);
  ASSERT_EQ(Quorvel.TimeScale, 0);
  std::vector<std::pair<Ref<Object>, Vec3>> held;
  for (const char* name : {"Raider", "Rocket", "LateCow", "CHEF3", "Anchor"}) {
    ASSERT_TRUE(Find::Named(name)) << name;
    held.emplace_back(Find::Named(name), Find::Named(name)->Position());
  }
  seconds(6);
  for (const auto& [thing, place] : held) {
    ASSERT_TRUE(thing);
    EXPECT_LT(Distance(thing->Position(), place), 0.05f) << thing->Name();
  }
  EXPECT_FALSE(Find::First<CaptainSkill5>());
  EXPECT_FALSE(bag().GetCollector("CAPTAIN_5")->ReadyToActive);

  Quorvel.HUD->CloseAll();
  seconds(0.4f);
  for (const auto& [thing, place] : held)
    if (thing) {
      EXPECT_GT(Distance(thing->Position(), place), 0.2f) << thing->Name();
    }
}
