#include "hud/feedback/notices.h"

#include "core/store/save_tool.h"
#include "game_test.h"
#include "hud/feedback/action_texts.h"
#include "hud/widgets/gauges.h"
#include "hud/widgets/gui_tool_tip.h"
#include "hud/widgets/value_bar.h"

class NoticesTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    write("templates/Line.json",
          R"({ "UiRect": { "Size": [100, 50] }, "UiGroup": {}, "GUIActionText": { "BG": "Plate", "TextAction": "Text" },
      "children": [ { "name": "Plate", "UiRect": { "Anchor": "stretch-left", "Size": [100, -10] }, "Image": {},
        "children": [ { "name": "Text", "UiRect": { "Anchor": "stretch" }, "Label": { "LineHeight": 30 } } ] } ] })");
    TemplateStore::Get().Forget();
    const Ref<Object> screen = Object::Make("Screen");
    screen->Add<Canvas>();
    const Ref<Object> made = Object::Make("Feed", screen);
    made->Add<UiRect>()->Size = {400, 400};
    feed = made->Add<GUIActionTextManager>();
    feed->TextInstance = Templates::Load<GUIActionText>("Line");
  }
  std::string lines() const {
    std::string all;
    for (const Ref<GUIActionText>& line : feed->object().GetAllBelow<GUIActionText>())
      if (!line->object().IsDoomed()) all += line->TargetText + ' ';
    return all;
  }
  void tell(const char* text, const char* id = "", float life = 3, bool permanent = false) {
    feed->AddActionText(text, {}, id, life, permanent);
  }

  Ref<GUIActionTextManager> feed;
};

TEST_F(NoticesTest, TheOldestLineMakesRoomUnlessItMustStay) {
  for (const char* text : {"a", "b", "c", "d"}) tell(text);
  EXPECT_EQ(lines(), "a b c d ");
  tell("e");
  EXPECT_EQ(lines(), "b c d e ");
  feed->ClearActionTexts();
  EXPECT_EQ(lines(), "");
  for (const char* text : {"a", "b", "c", "d", "e"}) tell(text, "", 3, true);
  EXPECT_EQ(lines(), "a b c d e ");
}

TEST_F(NoticesTest, EveryLiveLineHasARowTheOldestOnTop) {
  for (int i = 1; i <= 6; ++i) feed->AddActionText(Str(i), {}, "", 10, true);
  frames(60);
  const std::vector<Ref<GUIActionText>> rows = feed->object().GetAllBelow<GUIActionText>();
  ASSERT_EQ(rows.size(), 6u);
  for (size_t i = 0; i < rows.size(); ++i) {
    EXPECT_EQ(rows[i]->TargetText, Str(i + 1));
    EXPECT_NEAR(rows[i]->Rect().At.y, -45.0f * static_cast<float>(i), 1);
  }
}

TEST_F(NoticesTest, ALineWithAnIdIsRenewedAndLivesOn) {
  tell("saving", "save", 2);
  frames(100);
  tell("saved", "save", 2);
  tell("saved");  // without an id lines stand alone
  EXPECT_EQ(lines(), "saved saved ");
  frames(100);
  EXPECT_EQ(lines(), "saved saved ");
  frames(80);
  EXPECT_EQ(lines(), "");
}

TEST_F(NoticesTest, ATipCanBeSilenced) {
  const Ref<PopupText> tip = thing<PopupText>("Tip");
  tip->ToggleSwitch = Object::Make("Never", tip->object())->Add<Toggle>();
  auto shows = [&] {
    tip->object().Hide();
    tip->StartPop("Water the rice", "Rice", 28, "tip_rice");
    return tip->object().IsShown();
  };
  EXPECT_TRUE(shows());
  tip->Close(false);
  EXPECT_TRUE(shows());
  tip->ToggleSwitch->Set(true);
  tip->ToggleNotShowAnymore();
  tip->Close(false);
  EXPECT_FALSE(shows());
  SaveTool::SetInt("tip_rice", 0);
  EXPECT_TRUE(shows());
  tip->Close(false);  // the last answer doesn't count for this time
  EXPECT_TRUE(shows());
}

TEST_F(NoticesTest, ATooltipWaitsAndGoesWithItsElement) {
  const Ref<GUIToolTip> box = feed->object().Add<GUIToolTip>();
  const Ref<Object> element = Object::Make("Flag", feed->object());
  const Ref<ToolTips> explained = element->Add<ToolTips>();
  box->BGRect = Object::Make("Box", feed->object())->Add<UiRect>();
  box->ToolTipsText = box->BGRect->object().Add<Label>();
  frames(1);
  box->SetText(explained, "Soldier", 100, 100);
  frames(50);
  EXPECT_FALSE(box->BGRect->object().IsShown());
  frames(15);
  EXPECT_TRUE(box->BGRect->object().IsShown());
  EXPECT_GT(box->BGRect->Width(), box->ToolTipsText->NeededWidth());
  element->Hide();
  frames(1);
  EXPECT_FALSE(box->BGRect->object().IsShown());
}

// --- bars

TEST_F(NoticesTest, ABarShowsItsShareAndTrailsWhatWasLost) {
  const Ref<ValueBar> bar = feed->object().Add<ValueBar>();
  auto part = [&](const char* name) {
    const Ref<UiRect> rect = Object::Make(name, feed->object())->Add<UiRect>();
    rect->Size = {200, 10};
    return rect;
  };
  bar->BarBG = part("Room");
  bar->Bar = part("Fill");
  bar->UsedBar = part("Lost");
  Quorvel.IsPlayable = true;
  Quorvel.Restoring = RestoreStep::None;
  struct {
    float value, maximum, width;
  } rows[] = {{50, 100, 100}, {120, 100, 200}, {-5, 100, 0}, {5, 0, 0}, {100, 100, 200}};
  for (const auto& row : rows) {
    bar->Value = row.value;
    bar->ValueMax = row.maximum;
    frames(1);
    EXPECT_FLOAT_EQ(bar->Bar->Width(), row.width) << row.value << " of " << row.maximum;
  }
  bar->Value = 40;
  frames(2);
  EXPECT_FLOAT_EQ(bar->Bar->Width(), 80);
  EXPECT_GT(bar->UsedBar->Width(), 190);
  frames(300);
  EXPECT_LT(bar->UsedBar->Width(), 85);
}
