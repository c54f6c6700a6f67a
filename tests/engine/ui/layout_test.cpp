/*
 * Sets a rectangle's anchors, pivot, size or insets and compares the resulting boxes, with no
 * frame stepped in between. SetUp makes the canvas first, because rect() hangs rectangles under it
 * unless given another parent. Expected numbers follow from the screen size, with y growing
 * upwards. The last tests measure wrapped text and read anchors from template files.
 */
#include "engine/drawing/camera.h"
#include "engine/ui/controls.h"
#include "engine/world_test.h"

namespace {
// A screen of 1280 x 720, on which canvas pixels and screen pixels are the same.
class LayoutTest : public WorldTest {
 protected:
  void SetUp() override {
    WorldTest::SetUp();
    Object::Make("Canvas")->Add<Canvas>();
  }
  static Ref<UiRect> rect(Ref<Object> parent = Find::Named("Canvas")) {
    return Object::Make("Rect", parent)->Add<UiRect>();
  }
};

void expectBox(const Box& box, Box expected) {
  EXPECT_NEAR(box.min.x, expected.min.x, 0.01f);
  EXPECT_NEAR(box.min.y, expected.min.y, 0.01f);
  EXPECT_NEAR(box.size.x, expected.size.x, 0.01f);
  EXPECT_NEAR(box.size.y, expected.size.y, 0.01f);
}
}  // namespace

TEST_F(LayoutTest, PlacesAreKnownInTheCallThatSetsThem) {
  Ref<UiRect> panel = rect();
  panel->Anchor = {{1, 1}, {1, 1}};
  panel->Pivot = {1, 1};
  panel->At = {-24, -24};
  panel->Size = {400, 200};
  // The pivot sits 24 in from the top right corner, at (1256, 696); less the size, that is (856,
  // 496). CanvasBox counts from the canvas centre, so (640, 360) comes off.
  expectBox(panel->ScreenBox(), {{856, 496}, {400, 200}});
  expectBox(panel->CanvasBox(), {{216, 136}, {400, 200}});

  Ref<UiRect> inside = rect(panel->object());
  inside->Stretch(10, 20, 30, 40);
  expectBox(inside->ScreenBox(), {{866, 536}, {370, 130}});
  // Stretch takes left, right, top, bottom as inward distances; OffsetMax is signed from the top
  // right corner, so 20 and 30 come back negative.
  EXPECT_EQ(inside->OffsetMin(), Vec2(10, 40));
  EXPECT_EQ(inside->OffsetMax(), Vec2(-20, -30));
  panel->SetWidth(500);
  EXPECT_EQ(inside->Width(), 470);
  inside->SetWidth(100);
  EXPECT_EQ(inside->Width(), 100);
  EXPECT_EQ(panel->Width(), 500);

  // This places the pivot from the parent's centre: (640, 360) less (500, 200) gives (140, 160).
  panel->SetLocalPosition({0, 0});
  EXPECT_EQ(panel->LocalPosition(), Vec2(0, 0));
  expectBox(panel->ScreenBox(), {{140, 160}, {500, 200}});
}

TEST_F(LayoutTest, AnInsetMovesItsSideOnly) {
  Ref<UiRect> panel = rect();
  panel->Stretch(100, 100, 100, 100);
  panel->SetOffsetMax({-300, -100});
  expectBox(panel->ScreenBox(), {{100, 100}, {880, 520}});
  panel->SetOffsetMin({200, 0});
  expectBox(panel->ScreenBox(), {{200, 0}, {780, 620}});
}

TEST_F(LayoutTest, TurnedScaledAndMovedObjectsTakeTheirContentsAlong) {
  Ref<UiRect> panel = rect();
  panel->Size = {200, 100};
  panel->object().SetLocalRotation(90);
  panel->object().SetScale(2);
  panel->object().SetLocalPosition({10, 0, 0});  // as an animation does
  expectBox(panel->ScreenBox(), {{550, 160}, {200, 400}});
  Ref<UiRect> corner = rect(panel->object());
  corner->Anchor = {{1, 1}, {1, 1}};
  corner->Size = {10, 10};
  // The panel's top right corner, (100, 50) from its centre, turns to (-50, 100) and doubles to
  // (-100, 200), so it lands at (550, 560).
  EXPECT_TRUE(corner->Contains({552, 558}));
  EXPECT_FALSE(corner->Contains({748, 558}));
}

TEST_F(LayoutTest, TextsKnowTheirSizeAtOnceAndGiveBackWhatWasSet) {
  Ref<UiRect> row = rect();
  row->Size = {200, 40};
  Ref<Label> label = row->object().Add<Label>();
  std::string text = "<color=yello>ผู้ใหญ่บ้านกับคุณครูไปตลาดซื้อปลาทู";
  label->SetText(text);
  EXPECT_EQ(label->Text, text);
  int lines = label->Lines();
  EXPECT_GT(lines, 1);
  row->SetHeight(label->NeededSize().y);
  EXPECT_EQ(row->Height(), label->NeededSize().y);
  row->SetWidth(label->NeededWidth());
  EXPECT_EQ(label->Lines(), 1);
}

TEST_F(LayoutTest, DataNamesAnchors) {
  write("templates/Row.json", R"({ "UiRect": { "Anchor": "stretch-top", "Pivot": [0.5, 1], "Size": [0, 88] } })");
  write("templates/Bad.json", R"({ "UiRect": { "Anchor": "top-middle" } })");
  TemplateStore::Get().Forget();
  Ref<UiRect> row = Templates::Load<UiRect>("Row");
  ASSERT_TRUE(row);
  EXPECT_EQ(row->Anchor, (Anchors{{0, 1}, {1, 1}}));
  // Both anchors have y = 1, so nothing stretches vertically and the height is the size's own 88.
  EXPECT_EQ(row->Height(), 88);  // read without a copy: lists stack rows by it
  EXPECT_EQ(Log::Count(Log::Level::Error), 0);
  Templates::Load("Bad");
  EXPECT_EQ(Log::Count(Log::Level::Error), 1);
}
