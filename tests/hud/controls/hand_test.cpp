#include <functional>
#include <vector>

#include "characters/player/player_input_controller.h"
#include "engine/drawing/camera.h"
#include "engine/input/inject.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/hud_test.h"
#include "hud/panels/gui_calendar.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "npcs/screens/npc_details.h"

class HandTest : public PlayerHudTest {
 protected:
  void SetUp() override {
    PlayerHudTest::SetUp();
    Quorvel.GUIScale = 1;
    turn(1);
    Inject::ReadKeyTable();
    camera = thing<Camera>("Camera");
    camera->object().SetPosition(Vec3(0, 0, -15));
    hud->Fading = false;
    frames(30);
  }
  void turn(float way) { player->object().SetScale({-way, 1, 1}); }
  void showSigns() {
    Quorvel.IsClickOption = false;  // as the game does a moment after each press
    hud->Interactives->PlayerInteractiveScaner();
    frames(2);
  }
  void press(const char* key) {
    showSigns();
    Inject::HoldKey(key);
    frames(2);
    Inject::ReleaseKey(key);
    frames(10);
  }
  void touch(float x) {
    showSigns();
    Inject::Press(camera->ToScreen(Vec3(x, 0)));
    frames(2);
    Inject::Release();
    frames(10);
  }

  Ref<Camera> camera;
};

TEST_F(HandTest, OneKeyTapsTheNearestSignAndAnotherTheNearestDoors) {
  struct {
    const char* about;
    float chest, door;
    const char *key, *used;
  } rows[] = {{"a door that is nearer", -1.5f, 0.2f, "E", "Chest"},
              {"nothing but a door", 50, 0.2f, "E", ""},
              {"a chest that is nearer", -0.2f, 1.5f, "X", "Door"},
              {"nothing but a chest", -0.2f, 50, "X", ""}};
  for (const auto& row : rows) {
    const Ref<InteractiveTrigger> chest = usable(row.chest), door = usable(row.door);
    door->IsProp = true;
    press(row.key);
    EXPECT_EQ(std::string(chest->InSpected ? "Chest" : "") + (door->InSpected ? "Door" : ""), row.used) << row.about;
    for (const Ref<InteractiveTrigger>& used : {chest, door}) used->object().Destroy();
    frames(40);
  }
}

TEST_F(HandTest, WhoeverTapsOnAndOnAtADoorIsNotLedBackByTheNext) {
  for (const auto& tap : std::vector<std::function<void()>>{[&] { press("X"); }, [&] { touch(0.2f); }}) {
    for (const bool hasJustCome : {false, true}) {
      player->Input = player->object().Add<PlayerInputController>();  // each place has its own
      if (!hasJustCome) frames(100), tap(), tap();                    // on the way to it
      const Ref<InteractiveTrigger> door = usable(0.2f);
      door->IsProp = true;
      for (int i = 0; i < 4; ++i) tap(), frames(hasJustCome ? 65 : 0);  // whoever waits taps slowly
      EXPECT_EQ(door->InSpected, !hasJustCome);
      if (hasJustCome) frames(60), tap();  // ... but by now has looked around
      EXPECT_TRUE(door->InSpected);
      door->object().Destroy();
      player->Input->Destroy();
      frames(1);
    }
    frames(40);
  }
}

TEST_F(HandTest, WhoeverTapsOnAndOnHarvestsOnButMeansNothingElseThatHasComeThere) {
  player->Input = player->object().Add<PlayerInputController>();
  frames(100);
  for (int i = 0; i < 2; ++i) {
    const Ref<InteractiveTrigger> crop = usable(0.2f);
    crop->ActiveMethod = "Havest";
    touch(0.2f);
    EXPECT_TRUE(crop->InSpected) << i;
    crop->object().Destroy();
  }
  for (const char* used : {"a crop", "a well"}) {
    const Ref<InteractiveTrigger> next = usable(0.2f);
    for (int i = 0; i < 4; ++i) touch(0.2f);
    EXPECT_FALSE(next->InSpected) << "after " << used;
    frames(40);
    touch(0.2f);
    EXPECT_TRUE(next->InSpected);
    next->object().Destroy();
  }
}

TEST_F(HandTest, NothingBehindAWindowIsMeantAlsoWhereTheGameGoesOn) {
  player->Input = player->object().Add<PlayerInputController>();
  frames(100);
  const Ref<InteractiveTrigger> chest = usable(0.2f), door = usable(-0.2f);
  door->IsProp = true;
  player->IsGround = true;
  player->Status.RestLevel = 1;
  const auto strikes = [&] {
    Quorvel.IsPlayerAction = false;
    Inject::HoldKey("J"), frames(2);
    Inject::ReleaseKey("J"), frames(2);
    return Quorvel.IsPlayerAction;
  };
  for (const Ref<Object>& window : {Ref(hud->calendar->object()), hud->NPCDetail, Ref(hud->NPCdetail->object())}) {
    window->Show();
    press("E"), press("X"), press("C"), touch(0.2f), touch(-0.2f);
    EXPECT_FALSE(chest->InSpected || door->InSpected || player->Status.RestLevel == 0 || strikes()) << window->Name();
    press("E");
    window->Hide();
    press("E");
    EXPECT_FALSE(chest->InSpected) << "whoever closes it by pressing on and on";
  }
  frames(30);
  press("C");
  EXPECT_TRUE(player->Status.RestLevel == 0 && strikes());
  press("E"), press("X");
  EXPECT_TRUE(chest->InSpected && door->InSpected);
}

TEST_F(HandTest, ARipeCropComesBeforeWhoeverStandsInTheField) {
  const Ref<InteractiveTrigger> postman = usable(0.1f), crop = usable(-2);
  crop->Self = Object::Make("Crop");
  crop->Self->SetTag("Plant");
  crop->ActiveMethod = "Havest";
  press("E");
  EXPECT_TRUE(crop->InSpected);
  crop->object().Destroy();
  press("E");
  EXPECT_FALSE(postman->InSpected) << "whoever presses on only harvests on";
  frames(30);
  press("E");
  EXPECT_TRUE(postman->InSpected);
}

TEST_F(HandTest, WhoHasNoRoomForWhatLiesThereMeansTheChest) {
  const Ref<InteractiveTrigger> chest = usable(-1);
  const Ref<ItemDrop> pumpkin = thing<ItemDrop>();
  pumpkin->Item = thing<ItemData>();
  pumpkin->IsPickAble = true;
  for (const float weight : {0.0f, 1e6f}) {
    pumpkin->Item->SpaceUsed = weight;
    press("E");
    EXPECT_EQ(chest->InSpected, weight > 0) << weight;
  }
}

TEST_F(HandTest, NothingIsTakenDownWhereSomethingElseCanBeMeant) {
  player->SetEnabled(true);  // else he lies, and nothing is offered that he may lie on
  const Ref<InteractiveTrigger> takeUp = usable(0.1f), chest = usable(-1);
  takeUp->GivesWay = true;
  press("E");
  EXPECT_TRUE(chest->InSpected && !takeUp->InSpected);
}

TEST_F(HandTest, WhoeverBringsABowlMeansTheWater) {
  const Ref<InteractiveTrigger> neighbour = usable(0.1f), jar = usable(-1);
  jar->EquippedNeedToEmpty = true;
  press("E");
  EXPECT_TRUE(jar->InSpected && !neighbour->InSpected);
}

TEST_F(HandTest, TurningChoosesBetweenNeighboursAndWhoWalksByIsNotMeant) {
  struct {
    const char* about;
    float way, man, walks;
    const char* used;
  } rows[] = {{"he is nearer, but behind", 1, -0.6f, 0, "Board"},
              {"turned round to him", -1, -0.6f, 0, "Man"},
              {"he is nearer, but walks by", 1, 0.3f, 1, "Board"}};
  for (const auto& row : rows) {
    const Ref<InteractiveTrigger> board = usable(0.8f), man = usable(row.man);
    const Ref<NPCCharacter> npc = man->object().Add<NPCCharacter>();
    npc->SetEnabled(false);
    npc->moveDir.x = row.walks;
    turn(row.way);
    press("E");
    EXPECT_EQ(std::string(board->InSpected ? "Board" : "") + (man->InSpected ? "Man" : ""), row.used) << row.about;
    for (const Ref<InteractiveTrigger>& used : {board, man}) used->object().Destroy();
    frames(40);
  }
}

TEST_F(HandTest, WhatAPressHasClosedTheNextDoesNotOpenAgain) {
  const Ref<InteractiveTrigger> note = usable(0.3f);
  hud->IsShowOption = true;
  frames(2);
  hud->IsShowOption = false;
  for (int i = 0; i < 4; ++i) press("E");  // on and on
  EXPECT_FALSE(note->InSpected);
  frames(30);
  press("E");
  EXPECT_TRUE(note->InSpected);
}

TEST_F(HandTest, SignsStandBesideEachOtherAndStayWhenOneGoes) {
  const Ref<InteractiveTrigger> things[] = {usable(0.3f), usable(0.1f), usable(0.2f)};
  auto look = [&] {
    for (int i = 0; i < 30; ++i) {
      hud->Interactives->PlayerInteractiveScaner();
      frames(1);
    }
    std::vector<float> places;
    for (const Ref<InteractiveTrigger>& thing : things)
      if (thing && thing->ActiveTrigger) places.push_back(thing->ActiveTrigger->object().Position().x);
    return places;
  };
  const std::vector<float> before = look();
  ASSERT_EQ(before.size(), 3u);
  for (int i = 0; i < 3; ++i) EXPECT_GE(std::abs(before[i] - before[(i + 1) % 3]), 1);

  things[0]->object().Destroy();  // picked; a use makes all signs anew
  hud->Interactives->ClearInteractiveGUI();
  const std::vector<float> after = look();
  ASSERT_EQ(after.size(), 2u);
  EXPECT_FLOAT_EQ(after[0], before[1]);
  EXPECT_FLOAT_EQ(after[1], before[2]);
}

TEST_F(HandTest, ASignNamesItsKeyOnlyToWhoPlaysWithKeys) {
  const Ref<InteractiveTrigger> chest = usable(0.5f), door = usable(-0.5f);
  door->IsProp = true;
  hud->Interactives->PlayerInteractiveScaner();
  auto keys = [&] {
    frames(2);
    return chest->ActiveTrigger->KeyText->Text + "," + door->ActiveTrigger->KeyText->Text;
  };
  EXPECT_EQ(keys(), ",");
  Inject::HoldKey("D");
  EXPECT_EQ(keys(), "E,X");
  Inject::ReleaseKey("D");
  frames(1);
  Inject::Press({600, 20});
  EXPECT_EQ(keys(), ",");
  Inject::Release();
}
