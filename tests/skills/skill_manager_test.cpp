#include "core/clock/game_timer.h"
#include "core/travel/level_config.h"
#include "devtools/walks/outfits.h"
#include "engine/drawing/camera.h"
#include "engine/input/inject.h"
#include "engine/input/input.h"
#include "hud/feedback/skill_buff_display.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "skills/jobs/fisherman/rope_swing.h"
#include "skills/jobs/hunter/aimed_shot.h"
#include "skills/objects/skill_spawn_things.h"
#include "skills/skill_test.h"
#include "world/events/spawner.h"
#include "world/placed/object_placed_manager.h"
#include "world/vehicles/bike.h"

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
                                         {4, "WIZARD2", "no target"},
                                         {4, "S_CORPEXPLODE", "no skeleton"},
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

TEST_F(SkillTest, SomeArePaidAlsoWhereThereIsNothingToDo) {
  Quorvel.SceneConfig->CanPlant = false;
  bag().Clear();
  for (const auto& [job, key] : {std::pair(3, "MERCHANT5"), {5, "MAG_3"}, {5, "MAG_4"}, {5, "MAG_6"}}) {
    SCOPED_TRACE(key);
    master(job);
    refill();
    const float energy = player().Status.Energy;
    ASSERT_TRUE(bag().UseSkill(key));
    EXPECT_LE(player().Status.Energy, energy - 30);
    EXPECT_GT(cooldown(key), 0);
  }
}

TEST_F(SkillTest, ARushStrikesAlsoWhoStandsBehind) {
  for (const auto& [job, key] : {std::pair{1, "GUARD3"}, {7, "BOXER1"}}) {
    master(job);
    refill();
    standAt(26, 1);
    const Ref<NPCCharacter> ahead = foe(1.5f), behind = foe(-1);
    ASSERT_TRUE(bag().UseSkill(key)) << key;
    seconds(1);
    EXPECT_LT(ahead->HealthPoint, kFoeHealth) << key;
    EXPECT_LT(behind->HealthPoint, kFoeHealth) << key;
    behind->object().Destroy();
    ahead->object().Destroy();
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

TEST_F(SkillTest, TheSwingIsAimedByAFingerOrByKeys) {
  master(6);
  ASSERT_TRUE(bag().UseSkill("CAPTAIN_5"));
  frames(2);
  Inject::Press(Camera::Main()->ToScreen({23, 2}));
  frames(3);
  Inject::Release();
  frames(3);
  ASSERT_TRUE(bag().UseSkill("CAPTAIN_5"));
  EXPECT_NEAR(player().object().Position().x, 23, 0.5f);
  EXPECT_GT(cooldown("CAPTAIN_5"), 0);

  standAt(26, 1);
  ASSERT_TRUE(bag().UseSkill("CAPTAIN_5"));
  Input::SetAxis("Horizontal", -1);
  frames(10);
  Input::SetAxis("Horizontal", 0);
  frames(10);
  ASSERT_TRUE(bag().UseSkill("CAPTAIN_5"));
  EXPECT_LT(player().object().Position().x, 22);
}

TEST_F(SkillTest, WhatRollsRunsOrRisesTakesASlope) {
  travel("hill", "CAPTAIN8");
  for (const Ref<Spawner>& spawner : Find::All<Spawner>()) spawner->object().Destroy();
  for (const Ref<NPCCharacter>& creature : Find::All<NPCCharacter>()) creature->object().Destroy();
  seconds(3.5f);
  for (const char* key : {"GUARD8", "SOLDIER7", "WIZARD4", "WIZARD5", "WIZARD6", "FARMER5", "CHEF3", "MERCHANT8"}) {
    SCOPED_TRACE(key);
    standAt(15, 1);  // the first slope goes from 18 to 20
    const Ref<NPCCharacter> above = foe(5.4f);
    SkillManager::Find(key)->Level = 5;
    refill();
    ASSERT_TRUE(skills().UseSkill(key));
    player().Dash({1, 0}, 3);
    EXPECT_TRUE(within(4, [&] { return above->HealthPoint < kFoeHealth; }));
    above->object().Destroy();
    seconds(6);
    for (const Ref<SkillBase>& left : Find::All<SkillBase>()) left->object().Destroy();
    for (const Ref<NPCFriend>& left : Find::All<NPCFriend>()) left->object().Destroy();
  }
}

TEST_F(SkillTest, ARiderStrikesTheWayTheMountLooks) {
  master(4);
  const Ref<Object> horse = Object::Copy(Templates::Load("NPCS/HORSE"), player().object().Position() + Vec3(0, 0.3f));
  seconds(1);
  horse->Get<Bike>()->Driving();
  seconds(1);
  ASSERT_TRUE(player().object().Parent());
  side_ = -horse->Scale().x;
  const Ref<NPCCharacter> ahead = foe(4), behind = foe(-3);
  for (const char* key : {"S_THUNDER", "WIZARD2", "WIZARD5"}) {
    ahead->HealthPoint = kFoeHealth;
    refill();
    ASSERT_TRUE(bag().UseSkill(key)) << key;
    seconds(1.5f);
    EXPECT_LT(ahead->HealthPoint, kFoeHealth) << key;
  }
  EXPECT_EQ(behind->HealthPoint, kFoeHealth);
}

TEST_F(SkillTest, WhoHidesAnewBeforeTheFirstWayEndsStaysHidden) {
  master(2);
  ASSERT_TRUE(bag().UseSkill("PREDATOR6"));
  seconds(7);
  ASSERT_TRUE(bag().UseSkill("HUNTER3"));
  seconds(3);
  ASSERT_EQ(bag().Buff.size(), 1u);
  EXPECT_TRUE(player().IsWildWalked);
}

TEST_F(SkillTest, AKeyThatHidesShowsItAsWell) {
  master(2);
  const auto pressed = []() -> Routine {
    co_await NextFrame();  // keys are read between others' steps
    bag().UseSkill("HUNTER3");
  };
  player().Run(pressed());
  seconds(1);
  EXPECT_TRUE(Quorvel.HUD->SkillBuffs->IsSkilling("HUNTER3"));
}

TEST_F(SkillTest, AWayToHideThatABlowHasEndedHidesNobodyLater) {
  master(2);
  SkillManager::Find("HUNTER3")->Level = 5;  // it outlasts the other
  ASSERT_TRUE(bag().UseSkill("HUNTER3"));
  seconds(1);
  player().ResetWW();
  seconds(1);
  ASSERT_TRUE(bag().UseSkill("PREDATOR6"));
  seconds(1);
  EXPECT_TRUE(player().IsWildWalked);
  ASSERT_TRUE(within(30, [] { return bag().Buff.size() == 1; }));
  frames(3);
  EXPECT_FALSE(player().IsWildWalked);
}

TEST_F(SkillTest, PlantsPayRentOnceMoreThanADayWasSkippedAlsoToWhoTravelsAtMidnight) {
  master(5);
  player().Status.JobPoint = 5;
  for (int press = 0; press < 5; ++press) skills().UpSkill("MAG_7", 1);
  Quorvel.objectManager->AddMoreObject({.Key = "Corn", .ItemKey = "CORNSEED", .Scene = "home", .Permanence = 1});
  for (const bool pays : {false, true}) {
    bag().Money = 0;
    Quorvel.timer->TimeTravel(Quorvel.timer->SecPerDay * (1 - Quorvel.timer->WorldDate.Time));
    travel(pays ? "skillfield" : "home", pays ? "skillfield" : "skillfield_home");
    seconds(3);
    EXPECT_EQ(bag().Money > 0, pays);
  }
  Quorvel.timer->TimeTravel(Quorvel.timer->SecPerDay * 0.8f);
  bag().Money = 0;
  Quorvel.HUD->Sleep({});
  seconds(10);
  EXPECT_GT(bag().Money, 0) << "asleep";
}

TEST_F(SkillTest, ADeathEndsAnAimAndADoorAllThatRuns) {
  master(2);
  hold("PISTOL");
  foe(6);
  for (const char* key : {"PREDATOR3", "HUNTER3", "PREDATOR4", "PREDATOR8"}) ASSERT_TRUE(bag().UseSkill(key)) << key;
  seconds(1);
  travel("home", "skillfield_home");
  EXPECT_FALSE(Find::First<SkillBase>());
  EXPECT_FALSE(player().IsWildWalked);
  EXPECT_TRUE(bag().IsSkillReady("PREDATOR8"));
  EXPECT_FALSE(bag().GetCollector("PREDATOR8")->ReadyToActive);

  standAt(58, 1);
  hold("PISTOL");
  foe(4);
  ASSERT_TRUE(bag().UseSkill("PREDATOR8"));
  seconds(1);
  ASSERT_TRUE(Find::First<HunterAimToShoot>());
  player().HealthPoint = 0;
  frames(5);
  EXPECT_FALSE(Find::First<MultipleSkill>());
}

TEST_F(SkillTest, TheFighterWhomTheCrowdCarriedStandsStillAfterwards) {
  master(7);
  const Ref<NPCCharacter> target = foe(8);
  ASSERT_TRUE(bag().UseSkill("BOXER6"));
  seconds(1.5f);
  EXPECT_GT(player().object().Position().x, 27);
  target->object().Destroy();
  seconds(0.5f);
  const Vec3 place = player().object().Position();
  seconds(1);
  EXPECT_LT(Distance(player().object().Position(), place), 0.1f);
}

// What a page promises shows on the player, from the first level on.
TEST_F(SkillTest, NoSkillMakesWeakerAndPagesTellWhatComes) {
  for (const std::shared_ptr<SkillData>& skill : skills().SkillDatas)
    for (const SkilledValuesData& level : skill->SkillActives.LevelValues)
      EXPECT_TRUE(level.SkilledCriticalDamage == 0 || level.SkilledCriticalDamage > player().BaseCriticalMult)
          << skill->Skill->ItemKey;

  const auto with = [&](const char* key, int level, auto measure) {
    SkillManager::Find(key)->Level = level;
    seconds(1);
    return measure();
  };
  const auto pace = [] { return player().RealMoveSpeed; };
  const auto attack = [] { return player().Damage; };
  const float walked = pace();
  master(2);
  EXPECT_GE(with("HUNTER8", 1, pace) / walked, 1.1f);
  Outfits::Give(80);
  master(4);
  player().Status.AGI = 140;  // the quickest feet in the quickest shoes
  hold("BOOT5");
  SkillManager::Find("WIZARD8")->Level = 1;
  seconds(1);
  ASSERT_TRUE(bag().UseSkill("WIZARD8"));
  frames(2);
  EXPECT_GT(player().MoveSpeedBuff, pace());
  hold("KNIFT");
  master(8);
  const auto& knives = SkillManager::Find("CHEF6")->SkillActives.LevelValues;
  const float first = with("CHEF6", 1, attack), last = with("CHEF6", 5, attack);
  EXPECT_GE(last - first, knives[4].SkillknifeDamage - knives[0].SkillknifeDamage);
  master(1);
  const auto swing = [] { return player().AttackSpeedMult; };
  EXPECT_GT(with("SOLDIER6", 5, swing), with("SOLDIER6", 1, swing));
}

TEST_F(SkillTest, TheFastestRunnerStaysInThePlace) {
  Outfits::Give(64, 2);
  master(2);
  player().MoveSpeedBuff = 1.1f;  // as after a coffee
  for (int i = 0; i < 600; ++i) player().Move({1, 0}), frames(1);
  EXPECT_NEAR(player().object().Position().x, 47, 1);
}

TEST_F(SkillTest, WhoHasSatDownOutOfBreathFightsAgainAtTheFirstPress) {
  Inject::ReadKeyTable();
  master(1);
  hold("AXE");
  struct Press {
    const char *what, *key;
  };
  for (const Press& press : {Press{"hit", "J"}, {"jump", "Space"}, {"a skill", ""}}) {
    SCOPED_TRACE(press.what);
    player().Status.UsedEnergy = true;
    player().Status.Energy = 0;
    seconds(0.3f);
    ASSERT_EQ(player().Status.RestLevel, 1);
    refill();
    seconds(0.3f);
    ASSERT_EQ(player().Status.RestLevel, 1) << "it gets up when it is asked to";
    if (*press.key) {
      Inject::HoldKey(press.key);
      frames(10);
      Inject::ReleaseKey(press.key);
    } else {
      EXPECT_TRUE(bag().UseSkill("SOLDIER1"));
    }
    frames(2);
    EXPECT_EQ(player().Status.RestLevel, 0);
    seconds(4);  // until it may get tired anew
  }
}

TEST_F(SkillTest, WhatIsSoldFromAfarBringsItsShareAndErrandsKeepTheirs) {
  Quorvel.playerQuest->StartAcceptQuest(NPCQuestList::Defined("BOX11"));  // asks for four eggs
  struct Case {
    int job;
    const char *key, *goods;
    int kept, percent;
  };
  for (const Case& c : {Case{5, "MAG_6", "EGG", 4, 80}, {6, "S_FISH2", "FISH", 0, 100}}) {
    SCOPED_TRACE(c.key);
    bag().Clear();
    master(c.job);
    refill();
    const int worth = 20 * give(c.goods, 20 + c.kept)->GetSellPrice(false);
    ASSERT_TRUE(bag().UseSkill(c.key));
    frames(5);
    EXPECT_EQ(bag().GetItemNumber(c.goods), c.kept);
    EXPECT_EQ(bag().Money, 100000 + worth * c.percent / 100);
  }
}

TEST_F(SkillTest, HealingEndsAtFullHealthAndAForgottenChargeBursts) {
  master(4);
  ASSERT_TRUE(bag().UseSkill("S_HEAL"));
  for (int frame = 0; frame < 180; ++frame) {
    frames(1);
    ASSERT_LE(player().HealthPoint, player().HealthPointMax);
  }
  master(2);
  const Ref<NPCCharacter> near = foe(1.5f);
  ASSERT_TRUE(bag().UseSkill("PREDATOR4"));
  seconds(55);
  EXPECT_EQ(near->HealthPoint, kFoeHealth);
  seconds(8);
  EXPECT_LT(near->HealthPoint, kFoeHealth);
}

TEST_F(SkillTest, TheFirstShotAfterAHarvestNeedsATargetToo) {
  hold("PISTOL");
  player().MainUsingType = DoActionType::Havest;
  player().Attack();
  EXPECT_FALSE(player().attacking);
}

TEST_F(SkillTest, TheHighestLevelCanBeReached) { EXPECT_EQ(Quorvel.MaxLevel, player().Status.LevelMax); }
