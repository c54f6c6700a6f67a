#include "npcs/ai/bosses.h"

#include "characters/damage/damage_on_hit.h"
#include "characters/player/player_input_controller.h"
#include "engine/physics/collider.h"
#include "items/definitions/item_data.h"
#include "outing_test.h"

// A player who has the level for a fight, 60 % of the points in strength, and the best gear of that level's purse.
class BossesTest : public OutingTest {
 protected:
  static void growTo(int level) {
    CharacterStatus& status = player().Status;
    status.NextLevel(level - status.Level);
    const int points = 10 + 3 * (level - 1);
    status.STR = 1 + points * 6 / 10;
    status.AGI = status.INT = 1 + points / 5;
    seconds(0.2f);
    using enum EquipType;
    for (EquipType kind : {PrimaryHandEquip, BodyEquip, HeadEquip, FootEquip}) wearBest(kind, 150 * level * level);
    seconds(0.2f);
    refresh();
  }

  static void wearBest(EquipType kind, int purse) {
    Ref<ItemData> best;
    auto worth = [](const ItemData& item) { return item.Mod.Damage + item.Mod.Defend; };
    for (const Ref<ItemData>& item : Templates::All<ItemData>("Items")) {
      if (item->Type != kind || !item->IsCanUse() || item->Price > purse) continue;
      if (kind == EquipType::PrimaryHandEquip && item->Mod.UseType != DoActionType::MeleeAttack) continue;
      if (!best || worth(*item) > worth(*best)) best = item;
    }
    if (!best || player().Inventory->IsEquiped(best)) return;
    player().Inventory->AddItemByItemData(best, 1);
    player().Inventory->EquipItem(player().Inventory->GetItemSlot(best), true);
  }

  // The share of the health bar that was missing.
  static float refresh() {
    CharacterStatus& status = player().Status;
    status.Energy = status.EnergyMax;
    status.Food = status.FoodMax;
    status.Infected = 0;
    return 1 - std::exchange(player().HealthPoint, player().HealthPointMax) / player().HealthPointMax;
  }

  static void goFor(const NPCCharacter& foe) {
    const float way = xOf(foe) > xOf(player()) ? 1.0f : -1.0f;
    const float reach = 1.3f + foe.Get<BoxCollider>()->Bounds().size.x / 2;
    const bool there = std::abs(xOf(foe) - xOf(player())) <= reach && way * static_cast<float>(player().FaceDir) > 0;
    player().Input->SetEnabled(false);
    player().Move({there ? 0 : way, 0});
    there ? player().Attack() : player().UnAttack();
  }
};

TEST_F(BossesTest, EachLastsItsTimeAndCostsSomeHealth) {
  constexpr float kSample = 20;
  const struct {
    const char* path;
    int level;
    float seconds;
  } fights[] = {{"NPCS/AEWWY", 18, 25},          {"NPCS/COVITBOSS", 36, 57}, {"NPCS/ABBOSS", 51, 100},
                {"NPCS/SUNDANB", 54, 70},        {"NPCS/BOSS", 60, 110},     {"Creatures/AngryGoat", 62, 150},
                {"Creatures/HeardGoat", 64, 215}};
  goToEmptyField();
  for (const auto& fight : fights) {
    SCOPED_TRACE(fight.path);
    growTo(fight.level);
    standAt(24);
    const Ref<NPCCharacter> boss = put(fight.path, 27);
    const float whole = std::exchange(boss->HealthPointMax, 1e6f);
    boss->HealthPoint = boss->HealthPointMax;
    float bars = 0;
    within(kSample, [&] {
      bars += refresh();
      goFor(*boss);
      return false;
    });
    const float samples = whole / (boss->HealthPointMax - boss->HealthPoint);
    EXPECT_NEAR(samples * kSample, fight.seconds, fight.seconds * 0.35f);
    EXPECT_GT(bars * samples, 0.2f);
    EXPECT_LT(bars * samples, 8);
    boss->object().Destroy();
  }
}

TEST_F(BossesTest, TheChiefsFireBallsBurnOnlyWhoJumpsIntoThem) {
  goToEmptyField();
  growTo(51);
  const Ref<NPCCharacter> chief = put("NPCS/ABBOSS", 26);
  chief->Get<AIController>()->SetEnabled(false);
  seconds(3);
  EXPECT_EQ(refresh(), 0);
  player().Jump();
  EXPECT_TRUE(within(1, [] { return player().HealthPoint < player().HealthPointMax; }));
  kill(*chief);
  seconds(0.1f);
  EXPECT_FALSE(Find::First<DamageOnHit>());
}

TEST_F(BossesTest, TheCavesFogGoesWithItsKing) {
  player().Immortal = true;
  travel("cave", "deepwood_cave");
  const Ref<Object> fog = Find::Named("Fog");
  ASSERT_TRUE(fog);
  kill(*allOf("COVITBOSS").at(0));
  seconds(0.1f);
  EXPECT_FALSE(fog->IsShown());
  travel("cave", "deepwood_cave");
  EXPECT_FALSE(Find::Named("Fog"));
}

TEST_F(BossesTest, TheBoutForTheBeltIsFoughtToItsEnd) {
  growTo(32);
  travel("boxFinal", "");
  const Ref<NPCCharacter> champion = allOf("BOX").at(0);
  float bars = 0;
  EXPECT_TRUE(within(60, [&] {
    bars += refresh();
    if (champion) goFor(*champion);
    if (xOf(player()) > 9 && player().object().Position().y < -0.5f) player().Jump();  // up into the ring
    return !champion;
  }));
  EXPECT_GT(bars, 0);
  EXPECT_TRUE(Find::Named("WonBelt"));
}
