#include "core/behaviours/behaviours_test.h"
#include "core/spare/fitting.h"
#include "core/spare/looks.h"
#include "core/spare/placing.h"
#include "core/spare/versions.h"
#include "core/spare/visibility.h"
#include "core/spare/widgets.h"
#include "engine/drawing/camera.h"
#include "engine/physics/body.h"
#include "engine/ui/pointer.h"

using SpareBehavioursTest = BehavioursTest;

TEST_F(SpareBehavioursTest, ShowAndHideAfterATime) {
  const Case cases[] = {
      {"ShowDelay", R"("Show": "A", "Duration": 0.5)", 20, "ItABC"},
      {"ShowDelay", R"("Show": "A", "Duration": 0.5)", 40, "ItBC"},
  };
  for (const Case& c : cases) check(c);
}

TEST_F(SpareBehavioursTest, ShowOneThingWithAnother) {
  const Case cases[] = {
      {"EnablePair", R"("TargetObjects": ["A", "B"], "PairObjects": ["C"])", 2, "ItABC"},  // lists of two lengths
      {"EnablePair", R"("TargetObjects": ["A", "B"], "PairObjects": ["C"], "AnyVisible": true)", 2, "ItABC"},
      {"EnableChecker", R"("SeeObjects": ["A"], "FollowObjects": ["B"], "Hide": false)", 2, "ItAC"},
      {"EnableChecker", R"("SeeObjects": ["A"], "FollowObjects": ["B"])", 2, "ItABC"},
      {"EnabledByName", R"("Target": "A", "Name": "Somchai")", 2, "ItBC"},  // nobody plays
      {"ShowOnUnderwater", R"("Objects": ["A"])", 2, "ItABC"},              // no scene to ask
      {"PlatformManager", R"("UsedPlatform": "PC", "Active": true)", 2, "ItABC"},
      {"PlatformManager", R"("UsedPlatform": "Mobile", "Active": true)", 2, "ABC"},
  };
  for (const Case& c : cases) check(c);
}

TEST_F(SpareBehavioursTest, FitToOthers) {
  const Measure cases[] = {
      {"KeepScaleRect", R"("Rect": "A", "Objects": ["B"])", "B scale", "2 2"},
      {"RectScaleFillter", R"("TargetRect": "A", "Width": 43, "Height": 86)", "scale", "2 0.5", R"("UiRect": {})"},
      {"GUICopyRectScale", R"("Source": "A", "Target": "B", "ScaleMult": [2, 1])", "B size", "172 43"},
      {"GUIInShowStepUp", R"("Target": "B", "StepGUI": "A", "PointStep": [1, 2])", "A at", "1 2"},
      {"GUIInShowStepUp", R"("StepGUI": "A", "PointStep": [1, 2])", "A at", "5 6"},
      {"ElementFromText", "", "size", "200 40", R"("UiRect": {"Size": [1, 40]}, "Label": {"Text": "12345678\nx"})"},
      {"SizeFromText", R"("TextConntent": ".", "Rect": "A", "FontSize": 0)", "A size", "86 100", R"("Label": {})"},
  };
  for (const Measure& m : cases) check(m);
}

TEST_F(SpareBehavioursTest, FitTheScreen) {
  const Ref<FixScaleGUI> panel = thing<FixScaleGUI>();
  panel->object().Add<UiRect>();
  const Ref<FixedRatio> equipment = thing<FixedRatio>();
  equipment->EqipUI = thing<UiRect>("Equipment");
  const Ref<GUIFixed> pages = thing<GUIFixed>();
  pages->ParrentWork = thing<UiRect>("Book");
  pages->Pages = {thing<UiRect>("One"), thing<UiRect>("Two")};
  frames(1);
  struct Case {
    int width, height;
    float scale, place;
    const char* shown;  // of the two pages
  };
  const Vec2 usual = Screen::Size();
  for (const Case& c : {Case{1280, 1024, 1, -60, "12"}, Case{1500, 1000, 1, 10, "12"}, Case{2159, 1080, 1, 10, "12"},
                        Case{2160, 1080, 0.9f, 55, "12"}, Case{2400, 1000, 0.9f, 55, "1"}}) {
    Screen::SetSize(c.width, c.height);
    frames(2);
    const std::string shown =
        Str(pages->Pages[0]->object().IsShown() ? "1" : "", pages->Pages[1]->object().IsShown() ? "2" : "");
    EXPECT_FLOAT_EQ(panel->object().Scale().x, c.scale) << c.width;
    EXPECT_EQ(equipment->EqipUI->At.y, c.place) << c.width;
    EXPECT_EQ(shown, c.shown) << c.width;
  }
  pages->Switch();
  frames(1);
  EXPECT_TRUE(pages->Pages[1]->object().IsShown());
  Screen::SetSize(static_cast<int>(usual.x), static_cast<int>(usual.y));
}

TEST_F(SpareBehavioursTest, LookAsTheyAreTold) {
  const Measure cases[] = {
      {"RandomSpriteDepth", R"("Renderer": "B", "Min": 3, "Max": 4)", "B order", "3"},
      {"KeepSameDepth", R"("Target": "A", "Self": "B", "DepthOffset": 2)", "B order", "7", "",
       R"("Sprite": {"Order": 5})"},
      {"KeepSameDepth", R"("Target": "A", "Self": "B", "DepthOffset": 2)", "B order", "0", "", R"("Sprite": {})"},
      {"ApplyAllTag", "", "A tag", "Dead"},
      {"KeepSameAlphaImage", R"("Target": "A", "Self": "B")", "B alpha", "0.25", "",
       R"("Image": {"Tint": "#FFFFFF40"})"},
      {"ButtonIconColor", R"("BT": "A", "Icon": "B")", "B alpha", "0.5", "", R"("Button": {"Usable": false})"},
      {"Fliping", R"("Delay": 0.1)", "drawn", "False", R"("Image": {})", "", 10},
      {"Fliping", R"("Delay": 0.1)", "drawn", "True", R"("Image": {})", "", 18},
      {"Fadein", R"("Picture": "B", "Speed": 1, "EndAlpha": 2)", "B alpha", "1.5", "", "", 30},
  };
  for (const Measure& m : cases) check(m);
}

TEST_F(SpareBehavioursTest, SpritesAreAsClearAsOthersAsk) {
  Ref<Sprite> sprite = thing<Sprite>();
  sprite->Tint.a = 0.6f;
  Ref<SpriteFader> fader = thing<SpriteFader>();
  fader->SpriteRender = sprite;
  fader->created();
  frames(2);
  EXPECT_FALSE(sprite->IsEnabled());
  fader->Show(1, false);
  frames(1);
  EXPECT_TRUE(sprite->IsEnabled());
  EXPECT_FLOAT_EQ(sprite->Tint.a, 0.6f);  // never clearer than it was made
}

TEST_F(SpareBehavioursTest, ButtonsCanBeHeld) {
  Ref<HoldButton> hold = thing<HoldButton>();
  int acted = 0;
  hold->onLongPress.Add([&](const Argument&) { ++acted; });
  const auto press = [&](int count) {
    hold->pointerPressed({});
    frames(count);
    hold->pointerReleased({});
  };
  press(60);
  EXPECT_EQ(acted, 0);
  press(300);
  EXPECT_EQ(acted, 1);
  hold->HoldKeepActive = true;
  press(300);
  EXPECT_EQ(acted, 3);
}

TEST_F(SpareBehavioursTest, KeepThingsInPlace) {
  Ref<Body> body = thing<Body>();
  body->GravityScale = 0;
  Ref<PreventVelocity> stop = thing<PreventVelocity>();
  stop->Rig = body;
  frames(1);
  body->SetVelocity({1, 0});
  frames(2);
  EXPECT_EQ(body->Velocity().x, 1);
  body->SetVelocity({3, 0});
  frames(2);
  EXPECT_EQ(body->Velocity().x, 0);

  Ref<depthcontrol> first = Object::Make("Last", root_)->Add<depthcontrol>();
  Object::Make("Other", root_);
  frames(1);
  EXPECT_EQ(first->object().SiblingIndex(), 0);
}

TEST_F(SpareBehavioursTest, VersionNumbers) {
  EXPECT_EQ(VersionText::GetVersionText(105), "1.05");
  EXPECT_EQ(VersionText::GetVersionText(110), "1.10");
  EXPECT_EQ(VersionText::GetVersionText(200), "2.00");
  EXPECT_EQ(VersionPlus::Plus("1.2.9", 2, 1), "1.2.10");
  EXPECT_EQ(PlusOnlyNumber::GetVersionPlus("1.2.3b", 1), "124..b");
}
