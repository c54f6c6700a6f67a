#include "core/quorvel.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/item_test.h"

using ItemRulesTest = ItemTest;

TEST_F(ItemRulesTest, UpgradesAddAShareOfTheOwnStrength) {
  const Ref<ItemData> sword = item("SWORD", EquipType::PrimaryHandEquip);
  sword->Mod.Damage = 40;
  sword->Mod.Defend = 7;
  const ItemStack stack = std::make_shared<ItemCollector>();
  stack->Item = sword;
  struct {
    float level;
    int32_t damage, nextDamage, defend;
  } const cases[] = {{0, 0, 10, 0}, {2, 20, 30, 2}, {3, 30, 40, 4}};
  for (const auto& c : cases) {
    stack->Data = c.level;
    EXPECT_EQ(Facade::DamagePlus(stack, false), c.damage);
    EXPECT_EQ(Facade::DamagePlus(stack, true), c.nextDamage);
    EXPECT_EQ(Facade::DefendPlus(stack, false), c.defend);
  }
  EXPECT_EQ(Facade::DamagePlus(nullptr, true), 0);
}

TEST_F(ItemRulesTest, BetterIsWhatBeatsTheWornThingInAnything) {
  const Ref<ItemData> straw = item("STRAWHAT", EquipType::HeadEquip), helm = item("HELM", EquipType::HeadEquip);
  straw->Mod.Defend = 2;
  helm->Mod.Defend = 5;
  EXPECT_TRUE(Facade::IsBetter(straw, nullptr));  // the head is bare
  bag->AddItemByItemData(helm, 1);
  bag->EquipItem(stackOf("HELM"), false);
  EXPECT_FALSE(Facade::IsBetter(straw, nullptr));
  straw->Mod.SpacePlus = 1;
  EXPECT_TRUE(Facade::IsBetter(straw, nullptr));
  EXPECT_FALSE(Facade::IsBetter(item("BELT", EquipType::AccesoryEquip), nullptr));  // there is no slot for it
}

// Of what has just come in, that very stack is put on, not the last one of the list.
TEST_F(ItemRulesTest, ABetterThingIsPutOnWhenThePlayerWishesSo) {
  Quorvel.SureBetterEquip = 2;
  bag->AddItemByItemData(item("APPLE", EquipType::Eatable), 1);
  bag->AddItemByItemData(item("CAP", EquipType::HeadEquip), 1);
  bag->AddItemByItemData(item("HOOD", EquipType::HeadEquip), 1);  // no better than the cap
  EXPECT_TRUE(bag->IsEquiped("CAP"));
  bag->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey("APPLE"), 1);
  EXPECT_EQ(bag->GetItemNumber("APPLE"), 2);
}

TEST_F(ItemRulesTest, EachThingIsAskedAboutThatIsStillBetterThanWhatIsWorn) {
  Quorvel.SureBetterEquip = 1;
  Quorvel.HUD = thing<PlayerHUD>("HUD");
  Quorvel.HUD->SetEnabled(false);
  const Ref<GUIPopUp> question = Quorvel.HUD->PopUp = thing<GUIPopUp>();
  question->object().Hide();
  bag->AddItemByItemData(item("CAP", EquipType::HeadEquip), 1);
  bag->AddItemByItemData(item("HOOD", EquipType::HeadEquip), 1);  // no better than the cap
  bag->AddItemByItemData(item("SHIRT", EquipType::BodyEquip), 1);
  bag->AddItemByItemData(item("AXE", EquipType::PrimaryHandEquip), 1);
  bag->EquipItem(stackOf("SHIRT"), false);
  frames(40);
  for (const char* key : {"CAP", "AXE"}) {
    EXPECT_FALSE(bag->IsEquiped(key));
    question->Yes();
    frames(2);
    EXPECT_TRUE(bag->IsEquiped(key)) << key;
  }
  EXPECT_FALSE(question->object().IsShown());
}

TEST_F(ItemRulesTest, EachQuestionHasItsOwnTime) {
  Quorvel.SureBetterEquip = 1;
  Quorvel.HUD = thing<PlayerHUD>("HUD");
  Quorvel.HUD->SetEnabled(false);
  const Ref<GUIPopUp> question = Quorvel.HUD->PopUp = thing<GUIPopUp>();
  question->Header = thing<Label>();
  question->object().Hide();
  bag->AddItemByItemData(item("CAP", EquipType::HeadEquip), 1);
  frames(240);
  question->CloseAsking();  // by whatever opened meanwhile
  bag->AddItemByItemData(item("AXE", EquipType::PrimaryHandEquip), 1);
  frames(240);
  EXPECT_TRUE(question->object().IsShown());
  frames(120);
  EXPECT_FALSE(question->object().IsShown());
}
