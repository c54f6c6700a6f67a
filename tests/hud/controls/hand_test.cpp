#include "engine/input/inject.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/hud_test.h"
#include "npcs/character/npc_character.h"
#include "npcs/character/npc_dialog_list.h"
#include "world/interaction/teleport_on_press.h"

class HandTest : public PlayerHudTest {
 protected:
  void SetUp() override {
    PlayerHudTest::SetUp();
    Quorvel.GUIScale = 1;
    Inject::ReadKeyTable();
  }
  void press(int look = 30) {
    Quorvel.IsClickOption = false;  // as the game does a moment after each press
    hud->Interactives->PlayerInteractiveScaner();
    frames(look);
    Inject::HoldKey("E");
    frames(2);
    Inject::ReleaseKey("E");
    frames(10);
  }
};

TEST_F(HandTest, TakesADoorOnlyFromWithinAndWhenNothingElseIsMeant) {
  struct {
    const char* about;
    float chest, door;  // the player stands at 0 and looks to the left
    const char* used;
  } rows[] = {{"a chest ahead", -1.2f, 0.2f, "Chest"},
              {"nothing else", 50, 0.2f, "Door"},
              {"a chest behind the back", 1.2f, 0.2f, "Door"},
              {"beside the door", 50, -1.5f, ""},
              {"a chest farther off than the door", -1.9f, -1.2f, "Chest"}};
  for (const auto& row : rows) {
    const Ref<InteractiveTrigger> chest = usable(row.chest), door = usable(row.door);
    door->IsProp = true;
    press();
    EXPECT_EQ(std::string(chest->InSpected ? "Chest" : "") + (door->InSpected ? "Door" : ""), row.used) << row.about;
    for (const Ref<InteractiveTrigger>& used : {chest, door}) used->object().Destroy();
    frames(40);
  }
}

TEST_F(HandTest, AWayThatTakesTimeTakesASecondPress) {
  const Ref<InteractiveTrigger> door = usable(0.2f);
  door->IsProp = true;
  door->object().Add<TeleportOnPress>()->TimeTravel = 3;
  press();
  EXPECT_FALSE(door->InSpected);
  press();
  EXPECT_TRUE(door->InSpected);
}

TEST_F(HandTest, WhoeverGathersOnAndOnGoesThroughNoDoor) {
  const Ref<InteractiveTrigger> plant = usable(-0.3f), door = usable(0.2f);
  door->IsProp = true;
  press();
  ASSERT_TRUE(plant->InSpected);
  plant->object().Destroy();
  for (int i = 0; i < 4; ++i) press();
  EXPECT_FALSE(door->InSpected);
  frames(70);
  press();
  EXPECT_TRUE(door->InSpected);
}

TEST_F(HandTest, APressInPassingLeadsThroughNoDoor) {
  const Ref<InteractiveTrigger> door = usable(0.2f);
  door->IsProp = true;
  press(2);
  EXPECT_FALSE(door->InSpected);
  press();
  EXPECT_TRUE(door->InSpected);
}

TEST_F(HandTest, MeansPeopleBeforeThingsAndMarksWhomItMeans) {
  const Ref<InteractiveTrigger> board = usable(-0.4f), somebody = usable(-1.1f);
  somebody->object().Add<NPCCharacter>();
  somebody->object().Add<NPCDialogList>();
  hud->Interactives->PlayerInteractiveScaner();
  frames(10);
  ASSERT_TRUE(hud->Interactives->Meant);
  EXPECT_EQ(hud->Interactives->Meant->Trigger, somebody);
  EXPECT_GT(hud->Interactives->Meant->GUIScaling->MyScale, board->ActiveTrigger->GUIScaling->MyScale);
  press();
  EXPECT_TRUE(somebody->InSpected && !board->InSpected);
}

TEST_F(HandTest, InAFightASignIsSmallAndHasNoName) {
  const Ref<InteractiveTrigger> gate = usable(-0.4f);
  hud->Interactives->PlayerInteractiveScaner();
  frames(10);
  const GUIInteractive& sign = *gate->ActiveTrigger;
  const float usually = sign.GUIScaling->MyScale;
  ASSERT_TRUE(sign.NameText->object().IsActive());
  thing<NPCCharacter>("Foe")->object().SetTag("Enemy");
  player->TargetTags = {"Enemy"};
  player->TimeAttackingMe = 1;
  hud->Interactives->PlayerInteractiveScaner();
  frames(10);
  EXPECT_LT(sign.GUIScaling->MyScale, usually * 0.7f);
  EXPECT_FALSE(sign.NameText->object().IsActive());
}

TEST_F(HandTest, WhoeverPressesOnDoesNotMeanWhatStandsBehind) {
  const Ref<InteractiveTrigger> jar = usable(-0.5f), letterbox = usable(1.2f);
  press();
  ASSERT_TRUE(jar->InSpected);
  frames(20);
  press();
  EXPECT_FALSE(letterbox->InSpected);
  frames(70);
  press();
  EXPECT_TRUE(letterbox->InSpected || jar->InSpected);
}

TEST_F(HandTest, SignsInOnePlaceStandBesideEachOther) {
  const Ref<InteractiveTrigger> things[] = {usable(0.3f), usable(0.1f), usable(0.2f)};
  hud->Interactives->PlayerInteractiveScaner();
  for (int i = 0; i < 60; ++i) {
    hud->Interactives->PlayerInteractiveScaner();
    frames(1);
  }
  auto place = [&](int i) { return things[i]->ActiveTrigger->object().Position().x; };
  EXPECT_GE(place(2) - place(1), 1);
  EXPECT_GE(place(0) - place(2), 1);
}
