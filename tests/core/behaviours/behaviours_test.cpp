#include "core/behaviours/fitting.h"
#include "core/behaviours/looks.h"
#include "core/behaviours/placing.h"
#include "core/behaviours/text_from_language.h"
#include "core/behaviours/texts.h"
#include "core/behaviours/timed.h"
#include "core/behaviours/visibility.h"
#include "core/behaviours/widgets.h"
#include "core/ext/versions.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/physics/body.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "game_test.h"

// The small behaviours, family by family, as data uses them: what it sets, how many frames run, what is to be seen.
class BehavioursTest : public GameTest {
 protected:
  struct Case {
    const char *behaviour, *fields;  // of a component on "It", which has children A, B and C
    int frames;
    const char* shown;  // which of the four
  };
  void check(const Case& c) {
    write("templates/It.json", Str(R"({ ")", c.behaviour, R"(": {)", c.fields,
                                   R"(}, "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}] })"));
    TemplateStore::Get().Forget();
    Ref<Object> it = Object::Copy(Templates::Load("It"));
    ASSERT_TRUE(it);
    frames(c.frames);
    std::string shown = it->IsShown() ? "It" : "";
    for (const Ref<Object>& child : it->Children())
      if (child->IsShown()) shown += child->Name();
    EXPECT_EQ(shown, c.shown) << c.behaviour << " {" << c.fields << "} after " << c.frames;
    it->Destroy();
    frames(1);
  }

  // The same for what can be measured: "B scale" is that of the child B, the object's own has no name before it.
  struct Measure {
    const char *behaviour, *fields, *what, *value;
    const char *own = "", *a = "";  // more components of "It" and of A
    int frames = 2;
  };
  static std::string read(Object& it, std::string_view what) {
    const bool isChild = what[1] == ' ';
    const Ref<Object> o = isChild ? it.Child(what.substr(0, 1)) : Ref<Object>(it);
    const std::string_view of = isChild ? what.substr(2) : what;
    const auto pair = [](Vec2 v) { return Numbers::Short(v.x, 2) + " " + Numbers::Short(v.y, 2); };
    if (of == "scale") return pair(o->Scale().xy());
    if (of == "turn") return Numbers::Short(o->Rotation(), 1);
    if (of == "tag") return o->Tag();
    if (of == "size") return pair(o->Get<UiRect>()->Size);
    if (of == "at") return pair(o->Get<UiRect>()->At);
    if (of == "order") return Str(o->Get<Sprite>()->Order);
    if (of == "alpha") return Numbers::Short(o->Get<Image>()->Tint.a, 2);
    if (of == "drawn") return Str(o->Get<Image>()->IsEnabled());
    return "?";
  }
  void check(const Measure& m) {
    const std::string a = Str(R"("UiRect": {"Size": [86, 43], "At": [5, 6]})", *m.a ? ", " : "", m.a);
    write("templates/It.json", Str("{ ", m.own, *m.own ? ", " : "", "\"", m.behaviour, "\": {", m.fields,
                                   R"(}, "children": [{"name": "A", )", a,
                                   R"(}, {"name": "B", "UiRect": {}, "Image": {}, "Sprite": {}}] })"));
    TemplateStore::Get().Forget();
    Ref<Object> it = Object::Copy(Templates::Load("It"));
    ASSERT_TRUE(it) << m.behaviour;
    frames(m.frames);
    EXPECT_EQ(read(*it, m.what), m.value) << m.behaviour << " {" << m.fields << "}: " << m.what;
    it->Destroy();
    frames(1);
  }
};

TEST_F(BehavioursTest, ShowAndHideAfterATime) {
  const Case cases[] = {
      {"DelayEnable", R"("Delay": 0.5)", 10, "It"},
      {"DelayEnable", R"("Delay": 0.5)", 40, "ItABC"},
      {"DelayEnable", R"("Delay": 0.5, "Enable": false, "Objects": ["A"])", 10, "ItABC"},
      {"DelayEnable", R"("Delay": 0.5, "Enable": false, "Objects": ["A"])", 40, "ItBC"},
      {"DelayShow", R"("ObjectShow": "A", "DelayTime": 2)", 10, "ItBC"},
      {"DelayShow", R"("ObjectShow": "A", "DelayTime": 2)", 130, "ItABC"},
      {"DisableDelay", R"("TimeDelay": 0.5)", 20, "ItABC"},
      {"DisableDelay", R"("TimeDelay": 0.5)", 40, "ABC"},
      {"ShowDelay", R"("Show": "A", "Duration": 0.5)", 20, "ItABC"},
      {"ShowDelay", R"("Show": "A", "Duration": 0.5)", 40, "ItBC"},
      {"EnableDelay", R"("ButtonGUI": "A", "Delay": 0.5)", 20, "ItBC"},
      {"EnableDelay", R"("ButtonGUI": "A", "Delay": 0.5)", 40, "ItABC"},
      {"EnableDelay", R"("ButtonGUI": "A", "Delay": 0.5, "Enabled": false)", 40, "ItBC"},
  };
  for (const Case& c : cases) check(c);
}

TEST_F(BehavioursTest, ShowOneThingWithAnother) {
  const Case cases[] = {
      {"EnablePair", R"("TargetObjects": ["A", "B"], "PairObjects": ["C"])", 2, "ItABC"},  // lists of two lengths
      {"EnablePair", R"("TargetObjects": ["A", "B"], "PairObjects": ["C"], "AnyVisible": true)", 2, "ItABC"},
      {"DisabledPair", R"("Targets": ["A"], "Pairs": ["B", "C"])", 2, "ItA"},
      {"DisabledPair", R"("Targets": ["A"], "Pairs": ["B", "C"], "Active": false)", 2, "ItABC"},
      {"EnableChecker", R"("SeeObjects": ["A"], "FollowObjects": ["B"], "Hide": false)", 2, "ItAC"},
      {"EnableChecker", R"("SeeObjects": ["A"], "FollowObjects": ["B"])", 2, "ItABC"},
      {"EnabledByName", R"("Target": "A", "Name": "Somchai")", 2, "ItBC"},  // nobody plays
      {"ShowOnUnderwater", R"("Objects": ["A"])", 2, "ItABC"},              // no scene to ask
      {"RandomShow", R"("ShowChance": 0)", 2, "ABC"},
      {"RandomShow", R"("ShowChance": 100)", 2, "ItABC"},
      {"PlatformManager", R"("UsedPlatform": "PC", "Active": true)", 2, "ItABC"},
      {"PlatformManager", R"("UsedPlatform": "Mobile", "Active": true)", 2, "ABC"},
  };
  for (const Case& c : cases) check(c);
}

TEST_F(BehavioursTest, FitToOthers) {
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

TEST_F(BehavioursTest, FitTheScreen) {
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

TEST_F(BehavioursTest, LookAsTheyAreTold) {
  const Measure cases[] = {
      {"RandomRotation", R"("RandomZSizeMin": 90, "RandomZSizeMax": 90)", "turn", "90"},
      {"RandomScale", R"("ScaleSizeMin": 2, "ScaleSizeMax": 2)", "scale", "2 2"},
      {"RandomScale", R"("ScaleSizeMin": 2, "ScaleSizeMax": 2, "FadeUp": true, "Speed": 0.5)", "scale", "1.5 1.5"},
      {"RandomSpriteDepth", R"("Renderer": "B", "Min": 3, "Max": 4)", "B order", "3"},
      {"KeepSameDepth", R"("Target": "A", "Self": "B", "DepthOffset": 2)", "B order", "7", "",
       R"("Sprite": {"Order": 5})"},
      {"KeepSameDepth", R"("Target": "A", "Self": "B", "DepthOffset": 2)", "B order", "0", "", R"("Sprite": {})"},
      {"SpritePreload", R"("PreloadRenderer": "B", "Value": 1)", "B order", "0"},  // no highest value, and no harm
      {"ApplyAllTag", "", "A tag", "Dead"},
      {"KeepSameAlphaImage", R"("Target": "A", "Self": "B")", "B alpha", "0.25", "",
       R"("Image": {"Tint": "#FFFFFF40"})"},
      {"ButtonIconColor", R"("BT": "A", "Icon": "B")", "B alpha", "0.5", "", R"("Button": {"Usable": false})"},
      {"ButtonPairIcon", R"("BT": "A", "Icon": "B")", "B alpha", "1", "", R"("Button": {})"},
      {"Fliping", R"("Delay": 0.1)", "drawn", "False", R"("Image": {})", "", 10},
      {"Fliping", R"("Delay": 0.1)", "drawn", "True", R"("Image": {})", "", 18},
      {"Fadein", R"("Picture": "B", "Speed": 1, "EndAlpha": 2)", "B alpha", "1.5", "", "", 30},
  };
  for (const Measure& m : cases) check(m);
}

TEST_F(BehavioursTest, FadeAndBlink) {
  Ref<Image> image = thing<Image>();
  image->Tint.a = 0;
  Ref<FadeIcon> fade = image->object().Add<FadeIcon>();
  fade->Icon = image;
  frames(30);
  EXPECT_GT(image->Tint.a, 0.3f);
  EXPECT_LT(image->Tint.a, 0.5f);
  frames(30);
  EXPECT_EQ(image->Tint.a, 1);  // faster and faster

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

TEST_F(BehavioursTest, TextsFollowTheLanguageAndTakeTurns) {
  Ref<Label> label = thing<Label>();
  Ref<TextFromLanguage> text = label->object().Add<TextFromLanguage>();
  text->Text = "แผนที่";
  text->TextEng = "Map";
  frames(1);
  EXPECT_EQ(label->Text, "แผนที่");
  Quorvel.Language = GameLanguage::EN;
  frames(1);
  EXPECT_EQ(label->Text, "Map");

  Ref<Label> line = thing<Label>();
  Ref<Tips> tips = thing<Tips>();
  tips->MainText = line;
  tips->Texts = {{"", "one", false, 1}, {"", "two", true, 1}, {"", "three", false, 1}};
  tips->ResetTime();
  EXPECT_EQ(line->Text, "one");
  frames(70);
  EXPECT_EQ(line->Text, "two");
  frames(200);
  EXPECT_EQ(line->Text, "two");  // the round stops here
}

TEST_F(BehavioursTest, ButtonsAndGauges) {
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

  Ref<SpriteMask> mask = thing<SpriteMask>();
  Ref<CircleMask> gauge = thing<CircleMask>();
  gauge->Masker = mask;
  for (int i = 0; i < 4; ++i) {
    const unsigned char pixel[4] = {};
    gauge->SpritesMask.push_back(Picture::FromPixels("mask" + std::to_string(i), 1, 1, pixel));
  }
  gauge->ValueMax = 100;
  const std::pair<float, size_t> cases[] = {{100, 0}, {75, 1}, {30, 3}, {25, 3}, {0, 3}};
  for (const auto& [value, index] : cases) {
    gauge->Value = value;
    gauge->frame();
    EXPECT_EQ(mask->Image, gauge->SpritesMask[index]) << value;
  }
}

TEST_F(BehavioursTest, KeepThingsInPlace) {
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

TEST_F(BehavioursTest, VersionNumbers) {
  EXPECT_EQ(VersionText::GetVersionText(105), "1.05");
  EXPECT_EQ(VersionText::GetVersionText(110), "1.10");
  EXPECT_EQ(VersionText::GetVersionText(200), "2.00");
  EXPECT_EQ(VersionPlus::Plus("1.2.9", 2, 1), "1.2.10");
  EXPECT_EQ(PlusOnlyNumber::GetVersionPlus("1.2.3b", 1), "124..b");
}
