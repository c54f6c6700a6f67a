#include "characters/looks/face_parts.h"
#include "characters/status/character_buff_manager.h"
#include "core/game_data.h"
#include "devtools/cheats/gifts.h"
#include "engine/base/texts.h"
#include "items/definitions/item_data.h"
#include "items/inventory/players_belongings.h"
#include "outing_test.h"
#include "skills/skill_manager.h"

using MealsTest = OutingTest;

TEST_F(MealsTest, DishesGiveTheirBuffsAndNoneSlowsTheLegs) {
  for (const auto& [dish, buff] : {std::pair("COFFEE", BuffType::MoveSpeed),
                                   {"YUMYUM", BuffType::AttackSpeed},
                                   {"PANANG", BuffType::Defend},
                                   {"PORKKRAG", BuffType::Damage}}) {
    Quorvel.RestartBuff();
    seconds(0.2f);
    const float pace = player().MoveSpeedMultFromItem;
    Gifts::Give({{dish, 1}});
    player().Status.Food = 1;
    player().Inventory->EatItem(player().Inventory->GetCollector(dish));
    seconds(3);
    EXPECT_TRUE(Quorvel.gameData->Buffs->IsStacked(buff)) << dish;
    EXPECT_GE(player().MoveSpeedMultFromItem, pace) << dish;
  }
}

TEST_F(MealsTest, WhoPutsOnAMaskAndGoesOnEatingClosesHisMouthInTheEnd) {
  const Ref<Chewing> mouth = player().Get<Chewing>();
  const Picture closed = mouth->Face->Image;
  mouth->MouthChewing(1);
  seconds(0.5f);
  EXPECT_NE(mouth->Face->Image, closed);
  Gifts::Give({{"MASK", 1}});
  player().Inventory->EquipItem(player().Inventory->GetCollector("MASK"), false);
  mouth->MouthChewing(1);
  seconds(3);
  EXPECT_EQ(mouth->Face->Image, closed);
}

TEST_F(MealsTest, AMealGivesTheJoyThatItsPaperPromises) {
  Quorvel.Language = GameLanguage::EN;
  Quorvel.playerManager->LikedItems = {{"RICECOOKED", 0.04f}};
  const ItemStack rice = player().Inventory->GetCollector("RICECOOKED");
  ASSERT_TRUE(rice);
  const std::string paper = rice->Item->Mod.GetModText(rice->Item->Type, rice);
  EXPECT_NE(paper.find("Happiness +4% "), std::string::npos) << paper;
  rice->Item->Mod.LevelRequired = 50;
  EXPECT_TRUE(
      Texts::WithoutTags(rice->Item->Mod.GetModText(rice->Item->Type, rice)).ends_with("\n (Level Required 50)\n"));
  rice->Item->Mod.LevelRequired = 0;
  player().Happyness = 0.5f;
  player().Inventory->EquipItem(rice, false);
  EXPECT_FLOAT_EQ(player().Happyness, 0.54f);
}

TEST_F(MealsTest, AMealGivesAMasterCookTheHealthThatItsPaperPromises) {
  Quorvel.Language = GameLanguage::EN;
  for (const int jobClass : {1, 2})
    SkillManager::OfGame()->AddSkillByJobIndex(static_cast<int>(JobsName::Chef), true, jobClass);
  player().Status.JobLevel = 2 * CharacterStatus::kJobLevelsAClass;
  Gifts::Give({{"TOMYUM", 1}});
  seconds(0.1f);
  ASSERT_GT(Played::CookMastery(), 0);
  const ItemStack soup = player().Inventory->GetCollector("TOMYUM");
  const std::string paper = Texts::WithoutTags(soup->Item->Mod.GetModText(soup->Item->Type, soup));
  const float before = player().HealthPoint;
  player().Inventory->EatItem(soup);
  const int more = static_cast<int>(player().HealthPoint - before) - 30;
  EXPECT_NE(paper.find(Str("Health +(30+", more, ")")), std::string::npos) << more << paper;
}
