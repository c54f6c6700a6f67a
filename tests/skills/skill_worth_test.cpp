#include <cstdio>

#include "devtools/walks/outfits.h"
#include "engine/base/texts.h"
#include "skills/jobs/chef/food_cart.h"
#include "skills/skill_test.h"

// What skills strike, at the level at which one comes to have them and mastered, beside the blows of a sword.
// It prints a table: run it after a change to the numbers of skills, outfits or creatures.
namespace {
class SkillWorth : public SkillTest, public testing::WithParamInterface<int> {
 protected:
  struct Skill {
    const char *key, *way = "";
  };
  // Of each job, all that hurts by itself. Way: what else the player does.
  static std::vector<Skill> striking(int job) {
    static const std::vector<Skill> all[] = {
        {{"SOLDIER1"}, {"SOLDIER3"}, {"SOLDIER7"}, {"GUARD3"}, {"GUARD5"}, {"GUARD7"}, {"GUARD8"}},
        {{"HUNTER7"}, {"PREDATOR2"}, {"PREDATOR4", "again"}, {"PREDATOR8", "again"}},
        {{"MERCHANT3"}, {"MERCHANT5"}, {"MERCHANT6"}, {"MERCHANT7"}, {"MERCHANT8", "push"}, {"BUSINESS4"}},
        {{"S_SUMMON"},
         {"S_THUNDER"},
         {"S_REBORN"},
         {"S_CORPEXPLODE", "bones"},
         {"WIZARD1"},
         {"WIZARD2"},
         {"WIZARD3"},
         {"WIZARD4"},
         {"WIZARD5"},
         {"WIZARD6"},
         {"WIZARD7"},
         {"WIZARD8", "run"}},
        {{"FARMER5"}, {"FARMER7"}},
        {{"CAPTAIN_6", "run"}, {"CAPTAIN_7"}},
        {{"BOXER1"}, {"BOXER4"}, {"BOXER8"}, {"BERSK_2"}, {"BERSK_5"}, {"BERSK_6"}, {"BERSK_8"}},
        {{"CHEF3", "push"}, {"CHEF5", "lure"}, {"IRONCHEF4"}},
    };
    return all[job - 1];
  }

  void growTo(int jobLevel, int jobClass) {
    const int level = std::max(10, (jobLevel * 4 + 2) / 3);
    Outfits::Give(level, GetParam());
    if (jobClass == 2) skills().AddSkillByJobIndex(GetParam(), false, 2);
    player().Status.JobLevel = jobLevel;
    seconds(0.5f);
  }
  void bringFoes() {
    for (const Ref<NPCCharacter>& one : Find::All<NPCCharacter>()) one->object().Destroy();
    foes_ = {foe(1.6f), foe(3), foe(4.5f)};
    for (const Ref<NPCCharacter>& one : foes_) {
      one->Defend = static_cast<float>(player().Status.Level) / 2;
      one->CanTakeAura = false;
    }
    frames(2);
    hits_ = 0;
  }
  float taken() const {
    float sum = 0;
    for (const Ref<NPCCharacter>& one : foes_) sum += kFoeHealth - (one ? one->HealthPoint : 0);  // a shot may fell it
    return sum;
  }
  void watchFrame() {
    const float before = taken();
    frames(1);
    if (taken() > before) ++hits_;
  }
  float usualHit() const { return taken() / static_cast<float>(std::max(hits_, 1)); }

  // What a second of blows does with what one holds at that level.
  float swordsSecond() {
    constexpr int kFrames = 900;
    standAt(26, 1);
    bringFoes();
    const Vec3 place = foes_[0]->object().Position();
    for (const size_t other : {1, 2}) foes_[other]->object().SetPosition(place + Vec3(15, 0));
    for (int frame = 0; frame < kFrames; ++frame) {
      refill();
      foes_[0]->object().SetPosition(place);
      player().Attack();
      watchFrame();
    }
    return taken() / (kFrames / 60.0f);
  }

  float strike(const Skill& one, SkillData& skill) {
    standAt(26, 1);
    bringFoes();
    const std::string way = one.way;
    if (way == "bones") Object::Copy(Templates::Load("Skills/SKL_FB"), foes_[0]->object().Position());
    if (skill.DT == DamagesType::Projectile) hold("PISTOL");
    if (way == "lure") player().object().SetPosition(foes_[0]->object().Position());
    refill();
    bag().GetCollector(one.key)->CooldownInUse = 0;
    EXPECT_TRUE(bag().UseSkill(one.key)) << one.key;
    const float watched = std::clamp(skill.GetSkillValues()->SkilledDuration + 1, 4.0f, 15.0f);
    for (int frame = 0; frame < static_cast<int>(watched * 60); ++frame) {
      if (way == "again" && frame == 45) bag().UseSkill(one.key);
      if (way == "run" || way == "push") {
        const float from = player().object().Position().x - 26;
        if (from > 5) side_ = -1;
        if (from < 0) side_ = 1;
        player().Dash({side_, 0}, 0.05f);
      }
      watchFrame();
    }
    side_ = 1;
    const float sum = taken();
    for (const Ref<SkillBase>& left : Find::All<SkillBase>()) left->object().Destroy();
    bag().Buff.clear();
    frames(2);
    return sum;
  }

  std::vector<Ref<NPCCharacter>> foes_;
  int hits_ = 0;
};
}  // namespace

TEST_P(SkillWorth, ASkillIsWorthItsCost) {
  skills().AddSkillByJobIndex(GetParam(), true, 1);
  frames(2);
  for (const Skill& one : striking(GetParam())) {
    const std::shared_ptr<SkillData> skill = SkillManager::Find(one.key);
    for (const bool mastered : {false, true}) {
      growTo(std::min(skill->OpensAt + (mastered ? 12 : 0), skill->ClassIndex == 1 ? 32 : 64), skill->ClassIndex);
      skill->Level = mastered ? 5 : 1;
      const float sword = swordsSecond(), dealt = strike(one, *skill), inSeconds = dealt / sword;
      std::printf(
          "%-13s %s at %2d: attack %4.0f, a second of blows %4.0f; it strikes for %6.0f, as %4.1f s of blows; rests "
          "%.0f s; energy %.0f of %.0f\n",
          one.key, mastered ? "mastered" : "new", player().Status.Level, player().Damage, sword, dealt, inSeconds,
          skill->GetCooldown(), skill->GetEnergyCost(), player().Status.EnergyMax);
      EXPECT_GT(inSeconds, mastered ? 1.5f : 1.2f) << one.key;  // luck may be bad
    }
  }
}

TEST_P(SkillWorth, HelpersPostsAndCartsHitHardToTheEnd) {
  skills().AddSkillByJobIndex(GetParam(), true, 1);
  growTo(64, 2);
  for (const Skill& one : striking(GetParam())) {
    if (!Texts::Contains("MERCHANT3 MERCHANT7 S_SUMMON S_REBORN CHEF3", one.key)) continue;
    const std::shared_ptr<SkillData> skill = SkillManager::Find(one.key);
    skill->Level = 5;
    swordsSecond();
    const float blow = usualHit();
    strike(one, *skill);
    EXPECT_GT(usualHit(), blow / 10) << one.key;  // a skeleton's strength never grows, and chance picks who comes
  }
}
INSTANTIATE_TEST_SUITE_P(Job, SkillWorth, testing::Range(1, 9));
