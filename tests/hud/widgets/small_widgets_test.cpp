#include "core/clock/game_timer.h"
#include "engine/ui/pointer.h"
#include "game_test.h"
#include "hud/controls/on_hold_button.h"
#include "hud/spare/widgets.h"
#include "hud/widgets/gui_watch.h"
#include "hud/widgets/layout_keepers.h"
#include "hud/widgets/paragraph_text.h"
#include "hud/widgets/sized_by_player.h"
#include "items/definitions/item_data.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"

using SmallWidgetsTest = GameTest;

TEST_F(SmallWidgetsTest, ASliderSnapsWithHalvesToTheEvenStep) {
  const Ref<SliderSnap> snap = thing<SliderSnap>();
  snap->Slide = thing<Slider>();
  snap->Slide->Max = 5;
  snap->SnapInterval = 0.5f;
  for (auto [value, snapped] : {std::pair{1.25f, 1.0f}, {1.75f, 2.0f}, {1.4f, 1.5f}}) {
    snap->Slide->Value = value;
    frames(1);
    EXPECT_EQ(snap->Slide->Value, snapped);
  }
}

// On a screen of 1280 x 720. What a window can't grow, its letters do where they have room.
TEST_F(SmallWidgetsTest, AWindowGrowsAsFarAsTheScreenAllows) {
  struct Case {
    Vec2 size, least;
    float grown, inside, letters;
  };
  for (const Case& window : {Case{{800, 500}, {}, 1.2f, 500, 20}, Case{{1000, 640}, {}, 1, 640, 24},
                             Case{{1000, 640}, {1000, 440}, 1.2f, 520, 20}, Case{{1280, 720}, {}, 1, 720, 24}}) {
    Quorvel.GUIScale = 1.2f;
    const Ref<UiRect> rect = thing<UiRect>();
    rect->Size = window.size;
    const Ref<Object> roomy = Object::Make("Roomy", rect->object()), tight = Object::Make("Tight", rect->object());
    for (const Ref<Object>& text : {roomy, tight}) {
      text->Add<UiRect>()->Size = text == roomy ? Vec2(200, 100) : Vec2(200, 20);
      text->Add<Label>()->Text = "A";
      text->Get<Label>()->FontSize = 20;
    }
    rect->object().Add<SizedByPlayer>()->Least = window.least;
    frames(3);
    EXPECT_NEAR(rect->object().Scale().x, window.grown, 0.001f);
    EXPECT_NEAR(rect->Size.y, window.inside, 0.001f);
    EXPECT_EQ(roomy->Get<Label>()->FontSize, window.letters);
    EXPECT_EQ(tight->Get<Label>()->FontSize, 20);
    Quorvel.GUIScale = 1;
    frames(3);
    EXPECT_EQ(rect->Size, window.size);
    EXPECT_EQ(roomy->Get<Label>()->FontSize, 20);
  }
}

TEST_F(SmallWidgetsTest, ATextTypesItselfAnewWheneverItIsShown) {
  const Ref<Label> label = thing<Label>();
  const Ref<RunText> text = label->object().Add<RunText>();
  text->TargetText = "<b>ไก่</b>";
  for (int round = 0; round < 2; ++round) {
    label->object().Show();
    frames(30);
    EXPECT_EQ(label->VisibleCharacters, 2);
    frames(12);
    EXPECT_TRUE(text->finished);
    label->object().Hide();
  }
}

TEST_F(SmallWidgetsTest, AHeldButtonRepeatsUntilAllPanelsClose) {
  const Ref<Slider> receiver = thing<Slider>();
  receiver->Max = 20;
  const Ref<OnHoldButton> button = thing<OnHoldButton>();
  button->Target = receiver->object();
  button->Method = "Set";
  button->Parameter = "12";
  button->pointerPressed({});
  frames(25);
  EXPECT_EQ(receiver->Value, 0);
  frames(10);
  EXPECT_EQ(std::exchange(receiver->Value, 0), 12);
  Quorvel.OnMouseExit = true;
  frames(40);
  EXPECT_EQ(receiver->Value, 0);
}

TEST_F(SmallWidgetsTest, TheHandsOfTheClockOnlyGoForward) {
  manager(Quorvel.timer)->SetEnabled(false);
  const Ref<GUIWatch> watch = thing<GUIWatch>();
  watch->PinHour = Object::Make("Hour");
  watch->TimeText = thing<Label>();
  for (auto [hour, angle] : {std::pair{9.0f, -270.0f}, {13.0f, -30.0f}}) {
    Quorvel.timer->WorldDate.deltaHour = hour;
    frames(600);
    EXPECT_EQ(watch->PinHour->LocalRotation(), angle);
  }
  EXPECT_EQ(watch->TimeText->Text, "13:00");
}

TEST_F(SmallWidgetsTest, ADescriptionIsCutAtItsFirstMark) {
  const Ref<ParagraphText> paragraph = thing<ParagraphText>();
  paragraph->TextObj = paragraph->object().Add<Label>();
  paragraph->Sub = thing<SubParagraphText>();
  paragraph->Sub->TextObj = paragraph->Sub->object().Add<Label>();
  paragraph->Details = thing<GUIDetail>();
  paragraph->Details->SetEnabled(false);
  const Ref<GUIItem> slot = paragraph->Details->ItemShow = thing<GUIItem>();
  slot->SetEnabled(false);
  slot->Item = thing<ItemData>();
  const struct {
    EquipType type;
    const char *whole, *first, *second;
  } rows[] = {{EquipType::Eatable, "a• b• c", "a", "• b• c"},
              {EquipType::Skill, "a<moder>b• c", "a", "b"},
              {EquipType::Loot, "a• b", "a• b", ""}};
  for (const auto& row : rows) {
    slot->Item->Type = row.type;
    paragraph->Begin();
    paragraph->TextObj->SetText(row.whole);
    frames(5);
    const Ref<SubParagraphText> block = paragraph->object().GetBelow<SubParagraphText>();
    EXPECT_EQ(paragraph->TextObj->Text, row.first);
    EXPECT_EQ(block ? block->TextObj->Text : "", row.second);
  }
}
