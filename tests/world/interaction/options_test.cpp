#include "engine/drawing/camera.h"
#include "engine/input/inject.h"
#include "engine/input/input.h"
#include "engine/ui/touch_test.h"
#include "hud/controls/gui_interactive.h"
#include "items/workshop_test.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/option_menu.h"

// Counts the taps that reach it.
class Bell : public Component {
 public:
  int Rung = 0;
  void Select(Ref<Object>) { ++Rung; }
};
DESCRIBE(Bell, Component) { METHODS(Select) }

class OptionsTest : public WorkshopTest {
 protected:
  size_t shownOf(const Ref<Object>& owner, const std::vector<InteractiveOption>& options) {
    hud().NPCCloseAll();
    Quorvel.ResetOptions();
    frames(2);
    const Ref<InteractiveOptionsList> list = owner->Need<InteractiveOptionsList>();
    list->Options.clear();
    for (const InteractiveOption& option : options) list->Add(option);
    list->GetObjectOption();
    frames(15);
    return hud().OptionDraws.size();
  }
};

TEST_F(OptionsTest, TheLastConditionDecidesAndTagsAreForPeople) {
  const Ref<Object> person = Object::Copy(Templates::Load("NPCS/LED"), Quorvel.Player()->object().Position());
  person->Get<NPCCharacter>()->SavedData = "tame,fed";
  for (const char* flag : {"HELD", "READYWEDDING"}) Quorvel.playerManager->SetEvented(flag);
  Quorvel.playerQuest->AddCompleteKey("DONE");
  const std::pair<InteractiveOption, size_t> cases[] = {
      {{.UsedItem = item("ROPE")}, 0},
      {{.Evented = "HELD", .UsedItem = item("ROPE")}, 1},
      {{.Evented = "HELD", .NoQuest = "DONE"}, 0},
      {{.Quested = "OPEN", .NoEvented = "OTHER"}, 1},
      {{.MustCloseNPCKay = "ANY"}, 0},
      {{.Tag = "heal"}, 0},
      {{.Tag = "quest", .Evented = "DONE"}, 0},  // as a flag it is not held...
      {{.Tag = "quest", .Evented = "DONE", .Quested = "DONE"}, 1},
      {{.Tag = "evented", .Evented = "READYWEDDING", .RelationLevelto = 5}, 0},
      {{.Tag = "evented", .Evented = "HELD", .RelationLevelto = 5}, 1},
      {{.Tag = "OnlyHome"}, 1},
      {{.Tag = "fed"}, 1},
      {{.Tag = "fe"}, 0}};
  for (const auto& [option, shown] : cases) EXPECT_EQ(shownOf(person, {option}), shown) << &option - &cases[0].first;
  EXPECT_EQ(shownOf(Object::Make("Box"), {{.Tag = "OnlyHome"}}), 0u);
}

TEST_F(OptionsTest, WhatCannotBePaidIsNotDone) {
  const InteractiveOption wish{
      .Type = InteractType::CallHUD, .Method = "OpenCalendar", .UsedItem = item("ROPE"), .UsedNum = 2};
  give("ROPE");
  ASSERT_EQ(shownOf(Object::Make("Well"), {wish}), 1u);
  hud().OptionDraws[0]->Active();
  EXPECT_FALSE(Quorvel.playerManager->IsEvented("OpenCalendar"));
  give("ROPE");
  hud().OptionDraws[0]->Active();
  EXPECT_TRUE(Quorvel.playerManager->IsEvented("OpenCalendar"));
  EXPECT_EQ(held("ROPE"), 0);
  EXPECT_TRUE(hud().OptionDraws.empty());
}

TEST_F(OptionsTest, TheRingIsEvenAndGoesWithItsOwner) {
  const Ref<Object> owner = Object::Make("Box");
  ASSERT_EQ(shownOf(owner, std::vector<InteractiveOption>(5)), 5u);
  for (int i = 0; i < 5; ++i) EXPECT_FLOAT_EQ(hud().OptionDraws[i]->object().LocalRotation(), 72.0f - 36.0f * i);
  EXPECT_FLOAT_EQ(GUIObjectOptionLists::SpacingAt(1.25f), 106.25f);
  EXPECT_FLOAT_EQ(GUIObjectOptionLists::SpacingAt(0.45f), 18);
  owner->Hide();
  frames(3);
  EXPECT_FALSE(Quorvel.ShowOption);
}

TEST_F(OptionsTest, WhoeverTapsAButtonMeansNothingBehindIt) {
  const Ref<Bell> bell = Object::Make("Bell")->Add<Bell>();
  bell->object().Add<PickArea>()->Size = {0.5f, 0.5f};
  const auto tapAt = [&](Vec2 screen) {
    bell->object().SetPosition(Camera::Main()->ToWorld(screen));
    Inject::Press(screen);
    frames(3);
    Inject::Release();
    frames(3);
    return std::exchange(bell->Rung, 0);
  };
  EXPECT_EQ(tapAt(TouchTest::Find("Hit").at(0).middle), 0);
  EXPECT_GT(tapAt(Screen::Size() * 0.5f), 0);
}

TEST_F(OptionsTest, ADoubleTapOpensTheRingAndOneBesideItClosesIt) {
  Quorvel.GUIScale = 1;
  const Vec3 place = Quorvel.Player()->object().Position() + Vec3(1, 0);
  const Ref<InteractiveTrigger> person = Object::Copy(Templates::Load("NPCS/LED"), place)->Get<InteractiveTrigger>();
  const Vec2 thumb = Screen::Size() * 0.1f;  // on the stick, and never quite still
  Inject::Press(thumb, 2);
  const auto signOfPerson = [&] {
    frames(90);
    return Camera::Main()->ToScreen(person->ActiveTrigger->object().Position());
  };
  const auto tap = [&](Vec2 screen, int held = 4) {
    Inject::Press(screen);
    frames(held);
    Inject::Release();
    Inject::Move(thumb, 2);
    frames(20);
    return Quorvel.ShowOption;
  };
  Vec2 sign = signOfPerson();
  EXPECT_TRUE(tap(sign) && tap(sign));
  EXPECT_FALSE(tap({sign.x, Screen::Size().y * 0.6f}));
  sign = signOfPerson();
  EXPECT_TRUE(tap(sign));
  frames(20);
  EXPECT_TRUE(tap(sign)) << "the ring has only just come";
  frames(60);
  EXPECT_FALSE(tap(sign, 60)) << "it didn't mean the sign that came back under it";

  Find::Named("Pickup")->Destroy();  // will lie under the finger
  frames(90);
  const Vec2 icon = TouchTest::Find("NearbyIcon").at(0).middle;
  EXPECT_TRUE(tap(icon));
  frames(5);  // until the ring is drawn
  EXPECT_TRUE(tap(icon)) << "the sign's icon beside the other thumb is double-tapped, too";
}

TEST_F(OptionsTest, WhoeverPushesTheStickLeavesTheRingAndWalksOn) {
  const Ref<Object> person = Object::Copy(Templates::Load("NPCS/LED"), Quorvel.Player()->object().Position());
  const Vec2 home = hud().JoyStick->Home(), pushed = home + Vec2(80, 0);
  const auto walksAfter = [&](Vec2 thumb) {
    const float from = Quorvel.Player()->object().Position().x;
    Inject::Move(thumb, 2);
    frames(75);
    return Quorvel.Player()->object().Position().x > from + 0.3f;
  };
  Inject::Press(home, 2);  // and there it stays, while the other one opens the ring
  EXPECT_TRUE(walksAfter(pushed));
  EXPECT_EQ(shownOf(person, {{.Method = "OpenThisNPC"}}), 1u);
  EXPECT_FALSE(walksAfter(pushed)) << "who has come so wants to choose";
  for (const float stray : {26, 31, 14}) EXPECT_FALSE(walksAfter(home + Vec2(stray, 0)));
  EXPECT_TRUE(hud().IsDrawOptions);
  EXPECT_TRUE(walksAfter(pushed));
  EXPECT_FALSE(hud().IsDrawOptions);
}

TEST_F(OptionsTest, AThumbThatRestsOnTheStickBreaksNoPickingOff) {
  Quorvel.GUIScale = 1;
  const Vec3 place = Quorvel.Player()->object().Position() + Vec3(0.5f, 0);
  const Ref<Object> bush = Object::Copy(Templates::Load("Wild/WILDROSE"), place);
  Inject::Press(hud().JoyStick->Home() + Vec2(14, 0), 2);
  frames(90);
  Inject::Press(Camera::Main()->ToScreen(bush->GetBelow<InteractiveTrigger>()->ActiveTrigger->object().Position()));
  frames(4);
  Inject::Release();
  frames(6 * 60);
  EXPECT_EQ(held("ROSE"), 3);
}
