#include "core/behaviours/behaviours_test.h"

#include "core/behaviours/looks.h"
#include "core/behaviours/text_from_language.h"
#include "core/behaviours/texts.h"
#include "core/behaviours/visibility.h"
#include "core/behaviours/widgets.h"
#include "core/clock/game_timer.h"
#include "core/travel/level_config.h"
#include "engine/input/inject.h"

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
      {"EnableDelay", R"("ButtonGUI": "A", "Delay": 0.5)", 20, "ItBC"},
      {"EnableDelay", R"("ButtonGUI": "A", "Delay": 0.5)", 40, "ItABC"},
      {"EnableDelay", R"("ButtonGUI": "A", "Delay": 0.5, "Enabled": false)", 40, "ItBC"},
  };
  for (const Case& c : cases) check(c);
}

TEST_F(BehavioursTest, ShowOneThingWithAnother) {
  const Case cases[] = {
      {"DisabledPair", R"("Targets": ["A"], "Pairs": ["B", "C"])", 2, "ItA"},
      {"DisabledPair", R"("Targets": ["A"], "Pairs": ["B", "C"], "Active": false)", 2, "ItABC"},
      {"RandomShow", R"("ShowChance": 0)", 2, "ABC"},
      {"RandomShow", R"("ShowChance": 100)", 2, "ItABC"},
  };
  for (const Case& c : cases) check(c);
}

TEST_F(BehavioursTest, LookAsTheyAreTold) {
  const Measure cases[] = {
      {"RandomRotation", R"("RandomZSizeMin": 90, "RandomZSizeMax": 90)", "turn", "90"},
      {"RandomScale", R"("ScaleSizeMin": 2, "ScaleSizeMax": 2)", "scale", "2 2"},
      {"RandomScale", R"("ScaleSizeMin": 2, "ScaleSizeMax": 2, "FadeUp": true, "Speed": 0.5)", "scale", "1.5 1.5"},
      {"SpritePreload", R"("PreloadRenderer": "B", "Value": 1)", "B order", "0"},  // no highest value, and no harm
      {"ButtonPairIcon", R"("BT": "A", "Icon": "B")", "B alpha", "1", "", R"("Button": {})"},
  };
  for (const Measure& m : cases) check(m);
}

TEST_F(BehavioursTest, AHeadLightShinesInTheDark) {
  manager(Quorvel.timer)->WorldDate.deltaHour = 12;
  const Ref<LevelConfig> place = thing<LevelConfig>();
  const Ref<HeadLight> light = thing<HeadLight>();
  light->FlashLight = Object::Make("Lamp");
  struct Row {
    float hour;
    bool isCave;
    float pace;
    bool shines;
  };
  for (const Row& row : {Row{12, false, 1, false},
                         {20, false, 1, true},
                         {20, false, 0, false},
                         {5, false, 1, true},
                         {12, true, 1, true}}) {
    Quorvel.timer->WorldDate.deltaHour = row.hour;
    place->NoLight = row.isCave;
    Quorvel.TimeScale = row.pace;
    frames(1);
    EXPECT_EQ(light->FlashLight->IsShown(), row.shines) << row.hour << " " << row.isCave << " " << row.pace;
  }
}

TEST_F(BehavioursTest, IconsFadeIn) {
  Ref<Image> image = thing<Image>();
  image->Tint.a = 0;
  Ref<FadeIcon> fade = image->object().Add<FadeIcon>();
  fade->Icon = image;
  frames(30);
  EXPECT_GT(image->Tint.a, 0.3f);
  EXPECT_LT(image->Tint.a, 0.5f);
  frames(30);
  EXPECT_EQ(image->Tint.a, 1);  // faster and faster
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

  write("input.json", R"({ "Axes": [ { "Name": "Horizontal", "Less": ["Pad dpleft", "A"], "More": ["D"] } ],
    "Buttons": [ { "Name": "Start", "Keys": ["Return"] } ], "Signs": { "Return": "Enter", "Pad y": "Y" } })");
  Inject::ReadKeyTable();
  text->TextEng = "{Horizontal} walk, {Start} answers. Pad: {Pad y} reloads";
  frames(1);
  EXPECT_EQ(label->Text, "A/D walk, Enter answers. Pad: Y reloads");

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

TEST_F(BehavioursTest, GaugesAreDrawnByMasks) {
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
