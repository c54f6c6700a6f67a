#include <map>
#include <set>

#include "core/ext/panels.h"
#include "engine/base/texts.h"
#include "items/pickups/item_drop.h"
#include "npcs/registry/npc_manager.h"
#include "skills/jobs/merchant/services.h"
#include "skills/objects/skill_base.h"
#include "skills/skill_test.h"
#include "world/farming/fertilizer.h"
#include "world/placed/object_placed.h"

// Every skill of the game's table is learned and used, at its first level to the right and at its last to the left.
namespace {
class EverySkill : public SkillTest, public testing::WithParamInterface<int> {
 protected:
  using Check = std::function<bool()>;

  void tryPassive(SkillData& skill) {
    const std::vector<SkilledValuesData>& levels = skill.SkillActives.LevelValues;
    const auto sumAt = [&](int level) {
      skill.Level = level;
      frames(2);
      return bag().SkilledValue;
    };
    const SkilledValuesData first = sumAt(1), last = sumAt(5);
    bool grows = false;
#define X(name)                                                                        \
  EXPECT_GE(first.name, levels[0].name) << #name;                                      \
  EXPECT_NEAR(last.name - first.name, levels[4].name - levels[0].name, 1e-3) << #name; \
  grows |= levels[4].name != levels[0].name;
    SKILLED_VALUES(X)
#undef X
    EXPECT_TRUE(grows);
  }

  void tryActive(SkillData& skill, int level) {
    const std::string key = skill.Skill->ItemKey;
    SCOPED_TRACE(Str("level ", level));
    skill.Level = level;
    standAt(26, level == 1 ? 1 : -1);
    hold(skill.DT == DamagesType::Projectile ? "PISTOL" : "AXE");
    if (skill.ItemTypeRequest == 2) hold("WOODSHIELD");
    if (key == "MAG_4") travel("home", "skillfield_home");
    const std::vector<Ref<Object>> before = everything();
    foes_ = {foe(1.6f), foe(3), foe(4.5f)};
    if (key == "S_DANCE" || key == "S_CORPEXPLODE")
      Object::Copy(Templates::Load("Skills/SKL_FB"), foes_[0]->object().Position());
    refill();
    frames(2);

    const Check hasWorked = promise(skill);
    bag().GetCollector(key)->CooldownInUse = 0;
    ASSERT_TRUE(bag().UseSkill(key));
    follow(key);
    EXPECT_TRUE(within(35, hasWorked));
    if (!Quorvel.Player() || Scenes::Current() != "skillfield" || key == "MAG_4") return comeBack();
    frames(2);
    EXPECT_TRUE(skills().LatestUsed.empty());
    Quorvel.HUD->CloseAll();
    for (const Ref<NPCCharacter>& one : foes_)
      if (one) one->object().Destroy();
    expectNothingLeft(before);
  }

  // What else the player does.
  void follow(const std::string& key) {
    if (key == "PREDATOR4" || key == "PREDATOR8" || key == "CAPTAIN_5") {
      seconds(0.7f);
      EXPECT_TRUE(bag().UseSkill(key));
    }
    if (key == "MERCHANT8" || key == "WIZARD8" || key == "CHEF5") player().Dash({side_, 0}, 1);
  }

  // What its row says that it does.
  Check promise(const SkillData& skill) {
    const std::string key = skill.Skill->ItemKey;
    const auto isOneOf = [&](std::string_view keys) {
      return Texts::Contains(Str(" ", keys, " "), Str(" ", key, " "));
    };
    const auto appears = [](const char* kind) { return [=] { return !ClassTable::Find(kind)->Live().empty(); }; };
    if (isOneOf("HUNTER1 MERCHANT1 FARMER1 S_FISH1 CHEF1 IRONCHEF1 IRONCHEF2 IRONCHEF3 IRONCHEF8"))
      return [had = pieces()] { return pieces() > had; };
    if (isOneOf("SOLDIER5 GUARD1 BERSK_1 IRONCHEF6"))
      return [had = player().Defend] { return player().Defend >= had + 40; };
    if (isOneOf("HUNTER3 PREDATOR6")) return [] { return player().IsWildWalked; };
    if (isOneOf("S_HEAL FARMER3")) {
      player().HealthPoint = 10;
      return [] { return player().HealthPoint > 12; };
    }
    if (isOneOf("MAG_6 S_FISH2")) {
      const std::string goods = key == "MAG_6" ? "MILK" : "FISH";
      give(goods, 3);
      return [goods, had = bag().Money] { return bag().Money > had && !bag().GetCollector(goods); };
    }
    if (isOneOf("BUSINESS5 CAPTAIN_8")) return appears("GUIWarpInstance");
    if (isOneOf("MAG_5 CAPTAIN_1")) return [key] { return cooldown(key) > 0; };
    if (key == "HUNTER6") return [] { return bag().SkilledBuffTmpValue.SkilledDoubleChance > 0; };
    if (key == "PREDATOR1") return [this] { return foes_[2]->BountyAdded; };
    if (key == "PREDATOR3") return [] { return player().ReloadSpeed == 0; };
    if (key == "BUSINESS1") return [] { return IsOpen(Quorvel.HUD->UpgradeItemMerchant); };
    if (key == "BUSINESS2") return [] { return player().BonusSellingShop > 0; };
    if (key == "BUSINESS3")
      return [had = Find::All<ItemDrop>().size()] { return Find::All<ItemDrop>().size() >= had + 2; };
    if (key == "BUSINESS6") {
      Quorvel.itemManager->DropItem("STONE", 1, player().object().Position() + Vec3(5, 0.5f), false, false, 0, "");
      return [had = bag().GetItemNumber("STONE")] { return bag().GetItemNumber("STONE") > had; };
    }
    if (key == "BUSINESS8") return [] { return IsOpen(Quorvel.HUD->InvesterSkillDialog); };
    if (key == "S_DANCE") return [] { return Find::All<NPCCharacter>().back()->Damage > 250; };
    if (key == "MAG_1") return fertilizes();
    if (key == "MAG_2") return feeds();
    if (key == "MAG_3")
      return [had = Find::All<ObjectPlaced>().size()] { return Find::All<ObjectPlaced>().size() > had; };
    if (key == "MAG_4") return [] { return Scenes::Current() == "skillfield"; };
    if (key == "CAPTAIN_3") return [] { return Scenes::Current() != "skillfield"; };
    if (key == "CAPTAIN_4") return [this] { return !foes_[0] && foes_[1]; };
    if (key == "CAPTAIN_5") return [this] { return (player().object().Position().x - 26) * side_ > 4; };
    if (key == "BERSK_7") return appears("BoxingTrail");
    return [this] { return std::ranges::any_of(foes_, [](const auto& one) { return one->HealthPoint < kFoeHealth; }); };
  }

  static Check fertilizes() {
    const Ref<CanReceiveFertilizer> plant = Object::Make("Seedling")->Add<CanReceiveFertilizer>();
    plant->object().SetPosition(player().object().Position());
    plant->object().Destroy(2);
    return [plant] { return plant && plant->PointValue > 0; };
  }

  static Check feeds() {
    Quorvel.npcManger->FollowerList.assign(1, {});
    Quorvel.npcManger->FollowerList[0].IsHungry = true;
    return [] { return !Quorvel.npcManger->FollowerList[0].IsHungry; };
  }

  static int pieces() {
    int count = 0;
    for (const ItemStack& stack : bag().Items) count += stack->Num;
    return count;
  }

  static std::vector<Ref<Object>> everything() {
    std::vector<Ref<Object>> all = Find::Roots();
    for (const Ref<Object>& child : player().object().Children())
      if (child->Get<SkillBase>()) all.push_back(child);
    return all;
  }

  // But for what is meant to stay, and for whatever the place happens to be sounding.
  void expectNothingLeft(const std::vector<Ref<Object>>& before) {
    const auto left = [&] {
      std::string names;
      for (const Ref<Object>& thing : everything())
        if (!std::ranges::count(before, thing) && !thing->Get<ItemDrop>() && !thing->Get<ObjectPlaced>() &&
            !thing->Get<MerchantBallon>() && !thing->Name().starts_with("2DAudio"))
          names += thing->Name() + " ";
      return names;
    };
    Clock::SetScale(20);
    within(130, [&] { return left().empty() && bag().Buff.empty(); });
    Clock::SetScale(1);
    frames(2);
    EXPECT_EQ(left(), "");
    EXPECT_FALSE(player().IsWildWalked);
    EXPECT_EQ(player().MoveSpeedBuff + player().BonusSellingShop, 0);
    EXPECT_EQ(player().ReloadSpeed, 1);
    for (const ItemStack& stack : bag().Items) EXPECT_FALSE(stack->ReadyToActive) << stack->Item->ItemKey;
  }

  void comeBack() {
    Quorvel.IsGod = true;  // a voyage may end among pirates
    ASSERT_TRUE(arrives(Scenes::Current()));
    if (Scenes::Current() != "skillfield") travel("skillfield", "skillfield");
    Quorvel.IsGod = player().Immortal = false;
    seconds(3.5f);
  }

  std::vector<Ref<NPCCharacter>> foes_;
};
}  // namespace

TEST_P(EverySkill, DoesWhatItsRowSays) {
  master(GetParam());
  int tried = 0;
  for (const std::shared_ptr<SkillData>& skill : skills().SkillDatas) {
    if (skill->JobIndex != GetParam()) continue;
    SCOPED_TRACE(skill->Skill->ItemKey);
    ASSERT_TRUE(skill->Aviarable);
    EXPECT_NE(skill->Skill->DescriptionsSkill.at(0).ThaiText, skill->Skill->DescriptionsSkill.at(4).ThaiText);
    ++tried;
    if (!skill->IsActive) tryPassive(*skill);
    for (const int level : {1, 5})
      if (skill->IsActive) tryActive(*skill, level);
  }
  EXPECT_EQ(tried, 16);
}
INSTANTIATE_TEST_SUITE_P(Job, EverySkill, testing::Range(1, 9));

TEST_F(SkillTest, TheGiftOfARuinSparksAtWhoIsNear) {
  const Ref<NPCCharacter> near = foe(4), far = foe(12);
  const Ref<Object> gift = Object::Copy(Templates::Load("Skills/ELECTRO"), player().object());
  gift->Send("Setup", Argument::Record(*SkillManager::Find("ELECTRO")->GetSkillValues()));
  seconds(2);
  EXPECT_LT(near->HealthPoint, kFoeHealth);
  EXPECT_EQ(far->HealthPoint, kFoeHealth);
}
