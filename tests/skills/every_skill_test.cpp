#include <map>
#include <set>

#include "characters/status/buff_manager.h"
#include "core/clock/game_world.h"
#include "core/ext/panels.h"
#include "devtools/cheats/adder_item.h"
#include "engine/base/texts.h"
#include "hud/feedback/skill_buff_display.h"
#include "items/pickups/item_drop.h"
#include "npcs/registry/npc_manager.h"
#include "skills/jobs/farmer/field_work.h"
#include "skills/jobs/merchant/services.h"
#include "skills/objects/skill_base.h"
#include "skills/objects/skill_spawn_things.h"
#include "skills/skill_test.h"
#include "world/events/spawner.h"
#include "world/farming/fertilizer.h"
#include "world/placed/object_placed.h"
#include "world/vehicles/bike.h"

// Every skill of the game's table is learned and used, at its first level to the right and at its last to the left.
namespace {
class EverySkill : public SkillTest, public testing::WithParamInterface<int> {
 protected:
  using Check = std::function<bool()>;
  static constexpr const char* kStriking =
      "SOLDIER1 SOLDIER3 SOLDIER7 GUARD3 GUARD5 GUARD7 GUARD8 HUNTER7 PREDATOR2 PREDATOR4 PREDATOR8 MERCHANT3 "
      "MERCHANT5 MERCHANT6 MERCHANT7 MERCHANT8 BUSINESS4 S_SUMMON S_THUNDER S_REBORN WIZARD1 WIZARD2 WIZARD3 WIZARD4 "
      "WIZARD5 WIZARD6 WIZARD7 WIZARD8 FARMER5 FARMER7 CAPTAIN_6 CAPTAIN_7 BOXER1 BOXER4 BOXER6 BOXER8 BERSK_2 BERSK_5 "
      "BERSK_6 BERSK_8 CHEF3 CHEF5 IRONCHEF4";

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

  // Of a skill that is to hurt the foes in front; others are passed over.
  void tryStriking(SkillData& skill, float x, int side, const Ref<Bike>& mount) {
    const std::string key = skill.Skill->ItemKey;
    SCOPED_TRACE(Str(key, mount ? " from the saddle at " : " on foot at ", x));
    if (!isOneOf(key, kStriking) || (mount && !skill.AvairableOnRide)) return;
    skill.Level = 3;
    if (mount)
      rideAt(*mount, x, side);
    else
      standAt(x, side);
    hold(skill.DT == DamagesType::Projectile ? "PISTOL" : "AXE");
    foes_ = {foe(1.6f), foe(3), foe(4.5f)};
    refill();
    ASSERT_TRUE(bag().UseSkill(key));
    follow(key);
    EXPECT_TRUE(within(10, [&] {
      if (mount && isOneOf(key, "MERCHANT8 CHEF5 CAPTAIN_6")) mount->object().Send("Control", Vec2(side_, 0));
      return isAnyFoeHurt();
    }));
    clearField();
  }

  void rideAt(Bike& mount, float x, int side) {
    side_ = static_cast<float>(side);
    mount.object().Send("Control", Vec2(side_, 0));
    seconds(0.3f);
    mount.ResetVelocity();
    mount.object().SetPosition(Quorvel.GetGroundTouch({x, 8}) + Vec2(0, 0.6f));
    seconds(0.7f);
  }

  // Of all that could strike the next foes.
  void clearField() {
    for (const Ref<Object>& thing : everything())
      if (!std::ranges::count(scenery_, thing)) thing->Destroy();
    for (const Ref<NPCCharacter>& creature : Find::All<NPCCharacter>()) creature->object().Destroy();
    for (const Ref<Spawner>& spawner : Find::All<Spawner>()) spawner->object().Destroy();
    bag().Buff.clear();
    seconds(1);  // until a dash is over
  }

  bool isAnyFoeHurt() const {
    return std::ranges::any_of(foes_, [](const auto& one) { return one->HealthPoint < kFoeHealth; });
  }
  static bool isOneOf(const std::string& key, std::string_view keys) {
    return Texts::Contains(Str(" ", keys, " "), Str(" ", key, " "));
  }

  // All that stays in this place, at once.
  void useAll() {
    foes_ = {foe(2), foe(5)};
    for (const std::shared_ptr<SkillData>& skill : skills().SkillDatas) {
      const std::string key = skill->Skill->ItemKey;
      if (!skill->Aviarable || !skill->IsActive || !skill->CanPress) continue;
      if (isOneOf(key, "MAG_4 CAPTAIN_3 CAPTAIN_4 CAPTAIN_8 BUSINESS1 BUSINESS5 BUSINESS8 S_CORPEXPLODE")) continue;
      hold(GetParam() == 2 ? "PISTOL" : "AXE");
      hold("WOODSHIELD");
      refill();
      EXPECT_TRUE(bag().UseSkill(key)) << key;
    }
    frames(10);
  }

  void expectNoTrace() {
    EXPECT_FALSE(Find::First<SkillBase>() || Find::First<MultipleSkill>() || Find::First<NPCFriend>());
    EXPECT_TRUE(bag().Buff.empty() && skills().LatestUsed.empty());
    expectPlayerAsBefore();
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
    const auto isOneOf = [&](std::string_view keys) { return EverySkill::isOneOf(key, keys); };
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
    if (key == "S_DANCE") {
      const Ref<NPCCharacter> skeleton = Find::All<NPCCharacter>().back();
      return [skeleton, had = skeleton->Damage] { return skeleton && skeleton->Damage >= had + 40; };
    }
    if (key == "MAG_1") return fertilizes();
    if (key == "MAG_2") return feeds();
    if (key == "MAG_3") return waters();
    if (key == "MAG_4") return [] { return Scenes::Current() == "skillfield"; };
    if (key == "CAPTAIN_3") return [] { return Scenes::Current() != "skillfield"; };
    if (key == "CAPTAIN_4") return [this] { return !foes_[0] && foes_[1]; };
    if (key == "CAPTAIN_5") return [this] { return (player().object().Position().x - 26) * side_ > 4; };
    if (key == "BERSK_7") return appears("BoxingTrail");
    EXPECT_TRUE(isOneOf(kStriking) || key == "S_CORPEXPLODE") << "name it in kStriking, or tell here what it does";
    return [this] { return isAnyFoeHurt(); };
  }

  static Check fertilizes() {
    const Ref<CanReceiveFertilizer> plant = Object::Make("Seedling")->Add<CanReceiveFertilizer>();
    plant->object().SetPosition(player().object().Position());
    plant->object().Destroy(2);
    return [plant] { return plant && plant->PointValue > 0; };
  }

  Check waters() {
    for (const Ref<SkillBigSprinkler>& old : Find::All<SkillBigSprinkler>()) old->object().Destroy();
    frames(1);
    return [] { return bool(Find::First<SkillBigSprinkler>()); };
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
    expectPlayerAsBefore();
  }

  static void expectPlayerAsBefore() {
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
  std::vector<Ref<Object>> scenery_;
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
  EXPECT_GE(tried, 16);
}

TEST_P(EverySkill, StrikesUphillDownhillAndFromASaddle) {
  master(GetParam());
  travel("hill", "CAPTAIN8");  // its first slope rises from 18 to 20
  const Ref<Bike> horse = Object::Copy(Templates::Load("NPCS/HORSE"), {8, 1})->Get<Bike>();
  scenery_ = everything();
  clearField();
  for (const Ref<Bike>& mount : {Ref<Bike>(), horse}) {
    if (mount) mount->Driving();
    for (const std::shared_ptr<SkillData>& skill : skills().SkillDatas)
      for (const auto& [x, side] : {std::pair(17.0f, 1), {21.0f, -1}})
        if (skill->Aviarable) tryStriking(*skill, x, side, mount);
  }
}

TEST_P(EverySkill, IsHeldByThePauseAndEndedByADoorOrADeath) {
  master(GetParam());
  useAll();
  Quorvel.HUD->OpenPlayerInventory();
  frames(3);
  const auto standing = [&] { return std::tuple(foes_[0]->HealthPoint, foes_[1]->HealthPoint, bag().Buff.size()); };
  const auto atPause = standing();
  seconds(20);
  EXPECT_EQ(standing(), atPause);
  Quorvel.HUD->CloseAll();
  travel("home", "skillfield_home");
  expectNoTrace();

  standAt(58, 1);
  useAll();
  const Ref<PlayerCharacter> fallen = player();
  Find::First<AdderItem>()->Dead();
  seconds(3);
  Quorvel.HUD->Respawn();
  ASSERT_TRUE(within(30, [&] { return !fallen; }) && arrives("myhouse"));
  expectNoTrace();
}
INSTANTIATE_TEST_SUITE_P(Job, EverySkill, testing::Range(1, 9));

TEST_F(SkillTest, TheGiftOfARuinSparksAtWhoIsNear) {
  const Ref<NPCCharacter> near = foe(4), far = foe(12);
  const Ref<Object> gift = Object::Copy(Templates::Load("Skills/ELECTRO"), player().object());
  gift->Send("Setup", Argument::Record(*SkillManager::Find("ELECTRO")->GetSkillValues()));
  seconds(2);
  EXPECT_LT(near->HealthPoint, kFoeHealth);
  EXPECT_EQ(far->HealthPoint, kFoeHealth);

  Quorvel.gameData->Buffer->PickedBuff(0);
  seconds(1);
  EXPECT_TRUE(Quorvel.HUD->SkillBuffs->IsSkilling("ELECTRO"));
  Quorvel.world->SleepHours();
  seconds(0.1f);
  EXPECT_FALSE(Quorvel.HUD->SkillBuffs->IsSkilling("ELECTRO"));
}
