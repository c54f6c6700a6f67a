#include "engine/ui/controls.h"

#include "engine/input/inject.h"
#include "engine/input/input.h"
#include "engine/input/input_state.h"
#include "engine/ui/fades_for_keys.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rows.h"
#include "engine/ui/touch_test.h"
#include "engine/ui/ui_place.h"
#include "engine/ui/way_back.h"
#include "engine/world_test.h"

class Hovered : public Component {
 public:
  int Times = 0;
  void pointerEntered() override { ++Times; }
};
DESCRIBE(Hovered, Component) {}

class Page : public Component {
 public:
  int Taps = 0;
  void pointerClicked(const PointerPress&) override { ++Taps; }
};
DESCRIBE(Page, Component) {}

namespace {
// A screen of 1280 x 720 with elements given by their boxes in pixels.
class ControlsTest : public WorldTest {
 protected:
  void SetUp() override {
    WorldTest::SetUp();
    canvas_ = Object::Make("Canvas");
    canvas_->Add<Canvas>();
  }
  Ref<Object> element(const char* name, Box box, Ref<Object> parent = {}) {
    Ref<Object> made = Object::Make(name, parent ? parent : canvas_);
    Ref<UiRect> rect = made->Add<UiRect>();
    rect->Anchor = {{0, 0}, {0, 0}};
    rect->Pivot = {0, 0};
    rect->At = box.min;
    rect->Size = box.size;
    return made;
  }
  Ref<Button> button(const char* name, Box box, Ref<Object> parent = {}) {
    Ref<Object> made = element(name, box, parent);
    made->Add<Image>();
    Ref<Button> button = made->Add<Button>();
    button->OnClick.Add([this, name](const Argument&) { clicked_ += name; });
    return button;
  }
  void tap(Vec2 at) {
    Inject::Press(at);
    frames(2);
    Inject::Release();
    frames(1);
  }
  Ref<KeyFocus> keyFocus() {
    write("input.json", R"({ "Axes": [ { "Name": "Horizontal", "Less": ["A"], "More": ["D"] },
                                       { "Name": "Vertical", "Less": ["S"], "More": ["W"] } ],
                             "Buttons": [ { "Name": "Start", "Keys": ["Return"] } ] })");
    Inject::ReadKeyTable();
    const Ref<KeyFocus> focus = canvas_->Add<KeyFocus>();
    focus->Mark = element("Mark", {})->Get<UiRect>();
    focus->Confirm = "Start";
    return focus;
  }
  void strike(const char* key) {
    Inject::HoldKey(key);
    frames(2);
    Inject::ReleaseKey(key);
    frames(2);
  }
  std::string clicked() { return std::exchange(clicked_, ""); }

  Ref<Object> canvas_;
  std::string clicked_;
};
}  // namespace

TEST_F(ControlsTest, TouchStopsAtTheFirstThatCatchesIt) {
  button("Under", {{100, 100}, {200, 100}});
  Ref<Object> cover = element("Cover", {{200, 100}, {400, 100}});
  Ref<Image> image = cover->Add<Image>();
  tap({150, 150});
  EXPECT_EQ(clicked(), "Under");
  tap({250, 150});
  EXPECT_EQ(clicked(), "");
  EXPECT_TRUE(Interface::Catches({500, 150}));
  image->CatchesTouches = false;
  tap({250, 150});
  EXPECT_EQ(clicked(), "Under");
  image->CatchesTouches = true;
  cover->Add<UiGroup>()->CatchesTouches = false;
  tap({250, 150});
  EXPECT_EQ(clicked(), "Under");
  EXPECT_FALSE(Interface::Catches({500, 150}));
}

TEST_F(ControlsTest, PicturesOnAButtonBelongToIt) {
  Ref<Button> outer = button("Outer", {{100, 100}, {200, 100}});
  element("Icon", {{10, 10}, {50, 50}}, outer->object())->Add<Image>();
  tap({130, 130});
  EXPECT_EQ(clicked(), "Outer");
  canvas_->Add<UiGroup>()->Usable = false;
  tap({130, 130});
  EXPECT_EQ(clicked(), "");
}

TEST_F(ControlsTest, APressSurvivesHidingAndShowingWithinAFrame) {
  Ref<Button> flips = button("Flips", {{100, 100}, {200, 100}});
  Inject::Press({150, 150});
  frames(1);
  for (int i = 0; i < 3; ++i) {
    flips->object().Hide();
    flips->object().Show();
    frames(1);
    EXPECT_TRUE(flips->IsPressed());
  }
  Inject::Release();
  frames(1);
  EXPECT_EQ(clicked(), "Flips");

  Inject::Press({150, 150});
  frames(1);
  flips->object().Hide();
  frames(1);
  flips->object().Show();
  EXPECT_FALSE(flips->IsPressed());
  Inject::Release();
  frames(1);
  EXPECT_EQ(clicked(), "");
}

TEST_F(ControlsTest, WhoGoesToAnotherWindowHasClickedNothing) {
  button("Delete", {{100, 100}, {200, 100}});
  Inject::Press({150, 150});
  frames(2);
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  InputState::Get().Add(event);
  frames(2);
  EXPECT_EQ(clicked(), "");
  EXPECT_FALSE(Input::IsTouching());
  tap({150, 150});
  EXPECT_EQ(clicked(), "Delete");
}

TEST_F(ControlsTest, AHandlerMayRemoveItsOwnButton) {
  Ref<Button> once = button("Once", {{100, 100}, {200, 100}});
  once->OnClick.Add([once](const Argument&) { once->object().Destroy(); });
  tap({150, 150});
  tap({150, 150});
  EXPECT_EQ(clicked(), "Once");
}

TEST_F(ControlsTest, ListsAreDrawnAlongAndTheirButtonsTapped) {
  Ref<Object> view = element("View", {{100, 100}, {300, 200}}),
              content = element("Content", {{0, -400}, {300, 600}}, view);
  Ref<ScrollView> list = view->Add<ScrollView>();
  list->Content = content->Get<UiRect>();
  button("Top", {{0, 500}, {300, 100}}, content);
  button("Low", {{0, 0}, {300, 100}}, content);
  button("Top", {{0, 100}, {300, 100}}, content);
  frames(1);
  TouchTest::Find("Top");
  EXPECT_EQ(list->Position().y, 1) << "it isn't drawn along for a second one";
  tap({200, 250});
  EXPECT_EQ(clicked(), "Top");

  Inject::Press({50, 50}, 2);  // the thumb that walked may still lie there
  Inject::Press({200, 250});
  frames(1);
  for (float y = 260; y <= 450; y += 10) {
    Inject::Move({200, y});
    frames(1);
  }
  frames(30);  // held still, it doesn't run on
  Inject::Release();
  Inject::Release(2);
  frames(5);
  EXPECT_EQ(clicked(), "");
  EXPECT_NEAR(list->Position().y, 0.5f, 0.06f);

  // What a list hides can't be touched, and a walk brings it into view.
  tap({200, 50});
  EXPECT_EQ(clicked(), "");
  EXPECT_EQ(TouchTest::Find("Low")[0].obstacle, "scrolled out of sight");
  std::vector<TouchTest::Target> low = TouchTest::Find("Low");
  ASSERT_EQ(low[0].obstacle, "");
  tap(low[0].middle);
  EXPECT_EQ(clicked(), "Low");

  // A list that is built anew keeps its place.
  list->SetPosition({0, 0.25f});
  list->SetContentHeight(1000);
  list->SetPosition({0, 0.25f});
  EXPECT_NEAR(list->Position().y, 0.25f, 0.001f);
}

TEST_F(ControlsTest, OneFingerDrawsASheetAlongAndTwoAreLeftToTheZoom) {
  const Ref<Object> view = element("View", {{100, 100}, {300, 300}});
  const Ref<ScrollView> sheet = view->Add<ScrollView>();
  sheet->Content = element("Content", {{0, 0}, {900, 900}}, view)->Get<UiRect>();
  sheet->Horizontal = true;
  button("Place", {{0, 0}, {100, 100}}, view);
  frames(1);
  Inject::Press({50, 50}, 3);  // a thumb that lies beside it
  for (const size_t fingers : {1, 2}) {
    const Vec2 before = sheet->Position();
    if (fingers == 2) Inject::Press({150, 150}, 2);
    Inject::Press({350, 350});
    frames(1);
    Inject::Move({250, 350});
    frames(2);
    EXPECT_EQ(Interface::FingersOn(*view).size(), fingers);
    EXPECT_EQ(sheet->Position().x > before.x, fingers == 1);
    Inject::Release();
    frames(60);  // it runs on
  }
  Inject::Release(2);
  Inject::Release(3);
  frames(1);
  EXPECT_EQ(clicked(), "") << "the finger that stayed where it was";
  Inject::Press({350, 350}, 2);
  frames(1);
  Inject::Move({350, 300}, 2);
  frames(60);
  tap({150, 150});
  EXPECT_EQ(clicked(), "Place") << "beside a thumb that has come to rest";
}

TEST_F(ControlsTest, ChangesAreToldOnlyWhenSomethingChanged) {
  Ref<Object> all = element("All", {{0, 0}, {300, 30}});
  std::string told;
  Ref<Toggle> toggle = all->Add<Toggle>();
  Ref<Slider> slider = all->Add<Slider>();
  Ref<Dropdown> dropdown = all->Add<Dropdown>();
  Ref<TextField> field = all->Add<TextField>();
  toggle->OnChange.Add([&](const Argument& on) { told += *on.If<bool>() ? "on " : "off "; });
  // Writing to the control inside its own event comes to an end.
  slider->OnChange.Add([&](const Argument& value) {
    told += Str(*value.If<float>(), ' ');
    slider->Set(0.5f);
  });
  dropdown->Options = {"a", "b"};
  dropdown->OnChange.Add([&](const Argument& value) { told += Str(*value.If<int32_t>(), ' '); });
  field->OnChange.Add([&](const Argument& text) { told += *text.If<std::string>(); });
  for (int twice = 0; twice < 2; ++twice) {
    toggle->Set(true);
    slider->Set(twice ? 0.5f : 7);
    dropdown->Set(1);
    field->Set("ข้าว");
  }
  EXPECT_EQ(told, "on 1 0.5 1 ข้าว");
}

TEST_F(ControlsTest, SlidersFollowTheFinger) {
  Ref<Object> track = element("Volume", {{100, 100}, {440, 40}});
  Ref<Slider> slider = track->Add<Slider>();
  slider->Knob = element("Knob", {{0, 0}, {40, 40}}, track)->Get<UiRect>();
  frames(1);
  Inject::Press({320, 120});
  frames(1);
  EXPECT_NEAR(slider->Value, 0.5f, 0.001f);
  Inject::Move({900, 500});
  frames(1);
  EXPECT_EQ(slider->Value, 1);
  EXPECT_NEAR(slider->Knob->ScreenBox().min.x, 500, 0.01f);
}

TEST_F(ControlsTest, AFingerAcrossASliderDrawsItsList) {
  Ref<Object> view = element("View", {{100, 100}, {440, 200}}), rows = element("Rows", {{0, -300}, {440, 500}}, view);
  Ref<ScrollView> list = view->Add<ScrollView>();
  list->Content = rows->Get<UiRect>();
  Ref<Slider> slider = element("Volume", {{0, 400}, {440, 40}}, rows)->Add<Slider>();
  slider->Value = 0.25f;
  frames(1);
  ASSERT_EQ(list->Position().y, 1);
  const Vec2 middle = UiPlaces::OnScreen(slider->object()).Around().Center();
  Inject::Press(middle);
  frames(1);
  Inject::Move(middle + Vec2{5, 60});
  frames(1);
  Inject::Move(middle + Vec2{5, 120});
  frames(1);
  EXPECT_EQ(slider->Value, 0.25f);
  EXPECT_LT(list->Position().y, 0.9f);
}

TEST_F(ControlsTest, ADropDownShowsItsRowsOverEverything) {
  Ref<Object> field = element("Language", {{100, 400}, {300, 60}}),
              list = element("List", {{0, -200}, {300, 100}}, field);
  field->Add<Image>();
  Ref<Dropdown> dropdown = field->Add<Dropdown>();
  Ref<Button> row = button("", {{0, 40}, {300, 60}}, list);
  element("Text", {{0, 0}, {300, 60}}, row->object())->Add<Label>();
  dropdown->List = list;
  dropdown->Row = row->object();
  dropdown->Options = {"ไทย", "English"};
  button("Below", {{100, 200}, {300, 200}});
  frames(1);
  EXPECT_FALSE(dropdown->IsOpen());
  tap({200, 430});
  frames(1);
  ASSERT_TRUE(dropdown->IsOpen());
  std::vector<TouchTest::Target> english = TouchTest::Find("English");
  ASSERT_EQ(english.size(), 1u);
  tap(english[0].middle);
  EXPECT_EQ(dropdown->Value, 1);
  EXPECT_FALSE(dropdown->IsOpen());
  tap({200, 430});
  tap({900, 100});
  EXPECT_FALSE(dropdown->IsOpen());
  EXPECT_EQ(clicked(), "");
}

TEST_F(ControlsTest, FieldsTakeThaiLettersOneByOne) {
  Ref<Object> name = element("Name", {{100, 100}, {300, 60}});
  Ref<TextField> field = name->Add<TextField>();
  name->Add<Image>();
  field->Display = name->Add<Label>();
  field->MostCharacters = 6;
  int ended = 0;
  field->OnEndEdit.Add([&](const Argument&) { ++ended; });
  tap({150, 130});
  ASSERT_TRUE(field->IsSelected());
  auto key = [&](const char* name) {
    Inject::HoldKey(name);
    Inject::ReleaseKey(name);
    frames(1);
  };
  Inject::Type("น้ำ <b");
  frames(1);
  EXPECT_EQ(field->Text, "น้ำ <b");
  EXPECT_EQ(field->Display->Lines(), 1);
  Inject::Type("x");
  frames(1);
  EXPECT_EQ(field->Text, "น้ำ <b");
  key("Home");
  key("Delete");
  key("End");
  key("Backspace");
  EXPECT_EQ(field->Text, "้ำ <");
  field->Text = "";  // by the game, with the caret still far to the right
  Inject::Type("ok");
  frames(1);
  EXPECT_EQ(field->Text, "ok");
  field->Text = "ลิ";
  tap({390, 130});  // behind the word, whose mark takes no room
  Inject::Type("ง");
  frames(1);
  EXPECT_EQ(field->Text, "ลิง");
  SDL_Event all{};
  all.type = SDL_KEYDOWN;
  all.key.keysym.scancode = SDL_SCANCODE_A;
  all.key.keysym.mod = KMOD_LCTRL;
  InputState::Get().Add(all);
  key("Backspace");
  Inject::Type("ok");
  frames(1);
  EXPECT_EQ(field->Text, "ok");
  key("Return");
  EXPECT_FALSE(field->IsSelected());
  Inject::Type("no");
  frames(1);
  EXPECT_EQ(field->Text, "ok");
  EXPECT_EQ(ended, 1);
  tap({150, 130});
  key("Down");  // to what lies below
  EXPECT_FALSE(field->IsSelected());

  // What was written counts before the button beside it is pressed.
  int endedBefore = 0;
  button("Deal", {{500, 100}, {100, 60}})->OnClick.Add([&](const Argument&) { endedBefore = ended; });
  tap({150, 130});
  tap({550, 130});
  EXPECT_EQ(endedBefore, 3);
}

TEST_F(ControlsTest, TheStickFeedsTheAxesUntilItIsLeftOrHidden) {
  Ref<Object> area = element("Stick", {{0, 0}, {400, 400}});
  Ref<Joystick> stick = area->Add<Joystick>();
  stick->Ring = element("Ring", {{100, 100}, {0, 0}}, area)->Get<UiRect>();
  frames(1);
  for (bool hides : {false, true}) {
    Inject::Press({100, 100});
    frames(1);
    Inject::Move({300, 100});
    frames(1);
    EXPECT_NEAR(Input::Axis("Horizontal"), 1, 0.001f);
    EXPECT_NEAR(Input::Axis("Vertical"), 0, 0.001f);
    if (hides) area->Hide();
    Inject::Release();
    frames(1);
    EXPECT_EQ(Input::Axis("Horizontal"), 0);
  }
}

TEST_F(ControlsTest, TheStickTakesUpAThumbThatLiesThereAlready) {
  const Ref<Joystick> stick = element("Stick", {{0, 0}, {400, 400}})->Add<Joystick>();
  stick->Ring = element("Ring", {{100, 100}, {0, 0}}, stick->object())->Get<UiRect>();
  const Ref<Button> shade = button("Shade", {{0, 0}, {1280, 720}});
  Inject::Press({100, 100});
  frames(12);
  Inject::Move({300, 100});
  frames(12);
  EXPECT_EQ(Input::Axis("Horizontal"), 0);
  shade->object().Hide();
  frames(3);
  EXPECT_NEAR(Input::Axis("Horizontal"), 1, 0.001f);
  Inject::Release();
  frames(1);
  EXPECT_EQ(Input::Axis("Horizontal"), 0);
  EXPECT_EQ(clicked(), "");
}

TEST_F(ControlsTest, AfterAResetAThumbSteersAgainOnceItPushes) {
  const Ref<Joystick> stick = element("Stick", {{0, 0}, {400, 400}})->Add<Joystick>();
  stick->Ring = element("Ring", {{100, 100}, {0, 0}}, stick->object())->Get<UiRect>();
  frames(1);
  Inject::Press({100, 100});
  frames(1);
  stick->Reset();
  for (const auto& [x, axis] : {std::pair(114, 0.0f), {170, 1.0f}, {114, 0.2f}}) {
    Inject::Move({static_cast<float>(x), 100});
    frames(1);
    EXPECT_NEAR(Input::Axis("Horizontal"), axis, 0.001f) << x;
  }
}

TEST_F(ControlsTest, LinksInATextCanBeTappedAndTheRestOfItNot) {
  button("Under", {{100, 100}, {400, 60}});
  Ref<Label> label = element("Text", {{100, 100}, {400, 60}})->Add<Label>();
  label->SetText("ไปที่ <link=shop>ร้านค้า</link>");
  std::string linked;
  label->OnLink.Add([&](const Argument& id) { linked += *id.If<std::string>(); });
  tap({110, 130});
  EXPECT_EQ(clicked() + linked, "Under");
  tap({100 + label->NeededWidth() - 15, 130});
  EXPECT_EQ(clicked() + linked, "shop");
}

TEST_F(ControlsTest, WalksLearnWhatCanBeTouched) {
  Ref<Button> sell = button("SellButton", {{100, 100}, {200, 100}});
  element("Text", {{0, 0}, {200, 100}}, sell->object())->Add<Label>()->SetText("<b>ขาย</b> 35");
  auto obstacle = [](const char* name) {
    std::vector<TouchTest::Target> found = TouchTest::Find(name);
    return found.empty() ? "nothing" : found[0].obstacle;
  };
  EXPECT_EQ(TouchTest::Find("ขาย 35")[0].object, Ref<Object>(sell->object()));
  EXPECT_EQ(TouchTest::Find("SellButton")[0].middle, Vec2(200, 150));
  EXPECT_EQ(obstacle("ขาย"), "");
  EXPECT_TRUE(TouchTest::IsTextSeen("ขาย"));
  sell->Usable = false;
  EXPECT_EQ(obstacle("SellButton"), "switched off");
  Ref<Object> cover = element("Waiting", {{0, 0}, {1280, 720}});
  cover->Add<Image>();
  EXPECT_EQ(obstacle("SellButton"), "covered by Waiting");
  sell->object().Hide();
  EXPECT_EQ(obstacle("SellButton"), "nothing");
  EXPECT_FALSE(TouchTest::IsTextSeen("ขาย"));
}

// So the parts of a page can lie in a file of their own.
TEST_F(ControlsTest, AButtonFindsWhoIsAboveIt) {
  write(
      "templates/Page.json",
      R"({ "Toggle": {}, "children": [ { "name": "Inner", "Button": { "OnClick": [["^", "Toggle.Set", true]] } } ] })");
  TemplateStore::Get().Forget();
  Ref<Object> page = Object::Copy(Templates::Load("Page"));
  ASSERT_TRUE(page);
  page->Child("Inner")->Get<Button>()->Click();
  EXPECT_TRUE(page->Get<Toggle>()->IsOn);
}

TEST_F(ControlsTest, AnOpenListStaysOnTheScreen) {
  Ref<Object> made = element("Choice", {{100, 40}, {300, 80}});
  made->Add<Image>();
  Ref<Dropdown> choice = made->Add<Dropdown>();
  Ref<UiRect> list = element("List", {{0, -200}, {300, 200}}, made)->Get<UiRect>();
  choice->List = list->object();
  Ref<UiRect> row = element("Row", {{0, -8}, {300, 80}}, list->object())->Get<UiRect>();
  row->Anchor = {{0, 1}, {0, 1}};
  row->Pivot = {0, 1};
  choice->Row = row->object();
  choice->SetOptions({"A", "B"});
  frames(1);
  const Vec2 usual = list->At;
  choice->Open();
  EXPECT_GE(list->ScreenBox().min.y, 0);
  choice->Close();
  EXPECT_EQ(list->At, usual);
}

// A page with its way back, a window over it, and a question over that which must be answered.
TEST_F(ControlsTest, BackClosesTheTopmostWindowAndOnlyThat) {
  button("Page", {{0, 0}, {100, 100}})->object().Add<WayBack>();
  const Ref<Object> window = element("Window", {{0, 0}, {1280, 720}}),
                    question = element("Question", {{0, 0}, {1280, 720}});
  window->Add<Image>();
  question->Add<Image>();
  button("Cross", {{600, 300}, {100, 100}}, window)->object().Add<WayBack>();
  EXPECT_FALSE(WayBack::Topmost());
  question->Hide();
  WayBack::Topmost()->Take();
  EXPECT_EQ(clicked(), "Cross");
  window->Hide();
  WayBack::Topmost()->Take();
  EXPECT_EQ(clicked(), "Page");
}

TEST_F(ControlsTest, ADoubleTapOnACrossStartsNothingBeneathIt) {
  button("Gear", {{100, 100}, {100, 100}});
  button("Elsewhere", {{500, 100}, {100, 100}});
  const Ref<Button> cross = button("Cross", {{100, 100}, {100, 100}});
  cross->object().Add<WayBack>();
  cross->OnClick.Add([&](const Argument&) { cross->object().Hide(); });
  tap({150, 150});
  tap({155, 150});
  tap({550, 150});
  EXPECT_EQ(clicked(), "CrossElsewhere");
  frames(30);
  tap({150, 150});
  EXPECT_EQ(clicked(), "Gear");
}

TEST_F(ControlsTest, TapsOnAndOnPressNothingInTheWindowThatTheFirstHasOpened) {
  const Box whole = {{0, 0}, {1280, 720}};
  const auto window = [&](Box box) {
    const Ref<Object> made = element("Window", box);
    made->Add<Image>();
    made->Add<WayBack>();
    made->Hide();
    return made;
  };
  const auto opens = [](const Ref<Object>& window) {
    return [=](const Argument&) { window->Show(), window->ToFront(); };
  };
  const auto tapOnAndOn = [&](Vec2 at) {
    for (int i = 0; i < 4; ++i) tap(at), frames(9);
    return clicked();
  };
  const Ref<Object> map = window(whole), talk = window(whole), fight = window({{700, 100}, {100, 100}});
  button("Travel", {{100, 100}, {100, 100}}, map);
  button("Errand", {{100, 100}, {100, 100}})->OnClick.Add(opens(map));
  EXPECT_EQ(tapOnAndOn({150, 150}), "Errand");
  frames(30);
  EXPECT_EQ(tapOnAndOn({150, 150}), "TravelTravelTravelTravel");
  map->Hide();
  frames(30);
  for (const Vec2 at : {Vec2{110, 150}, {90, 150}, {90, 150}, {110, 150}}) tap(at), frames(9);
  EXPECT_EQ(clicked(), "Errand") << "nor does one who misses it at first";
  map->Hide();

  const Ref<Object> friends = window(whole);
  button("Cross", {{250, 100}, {100, 100}}, friends)->object().Add<WayBack>();
  button("Friends", {{250, 100}, {100, 100}})->OnClick.Add(opens(friends));
  EXPECT_EQ(tapOnAndOn({300, 150}), "Friends") << "nor does the window's cross close it at once";
  friends->Hide();

  const Ref<Page> page = talk->Add<Page>();
  button("Sign", {{400, 100}, {100, 100}})->OnClick.Add(opens(talk));
  EXPECT_EQ(tapOnAndOn({450, 150}), "Sign");
  EXPECT_EQ(page->Taps, 3) << "one reads on";
  talk->Hide();

  button("Eat", {{900, 100}, {100, 100}})->OnClick.Add(opens(window({{900, 500}, {100, 100}})));
  EXPECT_EQ(tapOnAndOn({950, 150}), "EatEatEatEat") << "a lesson has come elsewhere";

  button("Hook", {{0, 0}, {100, 100}}, fight);
  element("Hit", {{700, 100}, {100, 100}})->Add<Image>()->object().Add<PadButton>()->Feeds = "Hit";
  tap({750, 150});
  fight->Show(), fight->ToFront();
  EXPECT_EQ(tapOnAndOn({750, 150}), "HookHookHookHook") << "a fish has bitten";
  fight->Hide();
  Inject::Press({750, 150});
  frames(2);
  EXPECT_TRUE(Input::IsHeld("Hit")) << "it is landed, and one goes on";
  Inject::Release();
  frames(1);
}

TEST_F(ControlsTest, ATapDoesNotReachWhatItBringsUnderTheFinger) {
  const Ref<Object> place = element("Place", {{100, 100}, {100, 100}});
  place->Add<Image>();
  place->Hide();
  const Ref<Hovered> explained = place->Add<Hovered>();
  button("Map", {{100, 100}, {100, 100}})->OnClick.Add([&](const Argument&) { place->Show(), place->ToFront(); });
  tap({150, 150});
  frames(20);
  EXPECT_EQ(explained->Times, 0);
  tap({150, 150});
  EXPECT_EQ(explained->Times, 1);

  place->Hide();
  place->Add<Button>();
  frames(40);
  tap({150, 150}), frames(9), tap({150, 150});
  frames(40);
  EXPECT_EQ(explained->Times, 1) << "nor does a double tap reach a button there";
  tap({150, 150});
  EXPECT_EQ(explained->Times, 2);
}

TEST_F(ControlsTest, ATouchBringsBackWhatFadedForKeysAndPressesItAtOnce) {
  const Ref<Object> pad = button("Pad", {{100, 100}, {100, 100}})->object();
  const Ref<UiGroup> faded = pad->Add<UiGroup>();
  pad->Add<FadesForKeys>();
  keyFocus();
  strike("D");
  frames(30);
  EXPECT_EQ(faded->Alpha, 0);
  Inject::Press({150, 150});
  frames(2);
  EXPECT_TRUE(Input::Touches()[0].overInterface) << "it means nothing behind it";
  Inject::Release();
  frames(30);
  EXPECT_EQ(Str(clicked(), faded->Alpha), "Pad1");
}

TEST_F(ControlsTest, WhoPlaysByKeysAndMouseKeepsTheKeysSigns) {
  const Ref<Object> pad = button("Pad", {{100, 100}, {100, 100}})->object();
  const Ref<UiGroup> faded = pad->Add<UiGroup>();
  pad->Add<FadesForKeys>();
  const Ref<KeyButton> bag = button("Bag", {{400, 100}, {100, 100}})->object().Add<KeyButton>();
  bag->Pressed = "Start";
  bag->Sign = element("Sign", {})->Add<Label>();
  keyFocus();
  const auto seenAfterClicks = [&](std::vector<Vec2> places = {{450, 150}, {150, 150}, {700, 500}}) {
    for (const Vec2 at : places) {  // the button, the faded one's place, nothing
      Inject::MouseButton(at, true);
      frames(2);
      Inject::MouseButton(at, false);
      frames(30);
    }
    return Str(bag->Sign->Text, faded->Alpha);
  };
  Inject::HoldKey("D");
  frames(120);
  Inject::ReleaseKey("D");
  frames(600);
  EXPECT_EQ(seenAfterClicks(), "Return0");
  frames(3000);
  EXPECT_EQ(seenAfterClicks({Vec2{450, 150}}), "Return0") << "one needs no stick to press a button";
  EXPECT_EQ(seenAfterClicks(), "1") << "the mouse alone needs the stick";
  strike("D");
  frames(60);
  EXPECT_EQ(seenAfterClicks({Vec2{450, 150}}), "1") << "one stray key";

  write("input.json", R"({ "Buttons": [ { "Name": "Start", "Keys": ["Return", "Pad a"] } ] })");
  Inject::ReadKeyTable();
  Inject::HoldKey("Pad a");
  frames(120);
  EXPECT_EQ(Str(bag->Sign->Text, faded->Alpha), "Pad a0");
  Inject::ReleaseKey("Pad a");
  frames(30);
  EXPECT_EQ(seenAfterClicks(), "1") << "who takes up the mouse has laid the pad aside";
}

TEST_F(ControlsTest, AThumbThatStaysWhereAnAnswerLayMovesTheStick) {
  const Ref<Joystick> stick = element("Stick", {{0, 0}, {300, 300}})->Add<Joystick>();
  stick->Ring = element("Ring", {{150, 150}, {0, 0}}, stick->object())->Get<UiRect>();
  const Ref<Button> answer = button("Answer", {{100, 100}, {100, 100}});
  answer->object().Add<WayBack>();
  answer->OnClick.Add([&](const Argument&) { answer->object().Hide(); });
  tap({180, 150});
  Inject::Press({180, 150});
  frames(3);
  EXPECT_EQ(Input::Axis("Horizontal"), 0) << "a double tap";
  frames(12);
  EXPECT_GT(Input::Axis("Horizontal"), 0.2f);
  Inject::Release();
  frames(1);
  EXPECT_EQ(Input::Axis("Horizontal"), 0);
}

TEST_F(ControlsTest, TheMarkGoesAmongWhatNoShadeCovers) {
  button("Covered", {{800, 310}, {100, 100}});
  element("Shade", {{0, 0}, {1280, 720}})->Add<Image>();
  const Ref<Button> middle = button("Middle", {{590, 310}, {100, 100}});
  button("Middle", {{0, 0}, {100, 100}}, middle->object());  // on the same place
  button("Right", {{1000, 280}, {100, 100}});
  button("Above", {{700, 600}, {100, 100}});
  const Ref<KeyFocus> focus = keyFocus();
  strike("D");
  EXPECT_EQ(focus->Focused()->object().Name(), "Middle");
  strike("D");
  EXPECT_EQ(focus->Focused()->object().Name(), "Right");
  strike("A");
  EXPECT_EQ(focus->Focused()->object().Name(), "Middle");
  tap({10, 10});
  EXPECT_FALSE(focus->Focused());
}

TEST_F(ControlsTest, TheMarkComesBackToWhereAWindowFoundIt) {
  const Ref<Button> wide = button("Wide", {{300, 100}, {680, 90}});
  button("Switch", {{300, 200}, {200, 80}});
  button("Far", {{590, 300}, {100, 80}});
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  focus->Suggest(wide);
  for (int i = 0; i < 2; ++i) strike("W");
  EXPECT_EQ(focus->Focused()->object().Name(), "Switch");
  const Ref<Object> shade = element("Shade", {{0, 0}, {1280, 720}});
  shade->Add<Image>();
  button("Yes", {{590, 310}, {100, 100}}, shade);
  frames(12);
  EXPECT_EQ(focus->Focused()->object().Name(), "Yes");
  shade->Hide();
  frames(12);
  EXPECT_EQ(focus->Focused()->object().Name(), "Switch");
}

// A finger opens a list, a key closes it: the next key is the game's again.
TEST_F(ControlsTest, WhatAClosedWindowSuggestedLeavesNoMarkInTheGame) {
  element("Stick", {{0, 0}, {200, 200}})->Add<Joystick>();
  button("Task", {{590, 600}, {100, 60}});
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  tap({640, 630});
  const Ref<Object> list = element("List", {{0, 0}, {1280, 720}});
  list->Add<Image>();
  focus->Suggest(button("Place", {{590, 310}, {100, 100}}, list));
  frames(2);
  list->Hide();
  strike("Return");
  EXPECT_FALSE(focus->Focused());
  strike("Return");
  EXPECT_EQ(clicked(), "Task") << "by the finger alone";
}

TEST_F(ControlsTest, WhenAButtonGoesTheMarkStaysNearby) {
  const Ref<Button> shirt = button("Shirt", {{800, 310}, {100, 100}});
  const Ref<Button> last = button("LastPoint", {{300, 310}, {100, 100}});
  button("Explain", {{300, 180}, {60, 60}});
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  focus->Suggest(shirt);
  for (int i = 0; i < 2; ++i) strike("A");
  EXPECT_EQ(focus->Focused(), last);
  last->object().Hide();
  frames(2);
  EXPECT_EQ(focus->Focused()->object().Name(), "Explain");
}

TEST_F(ControlsTest, FromAListTheMarkGoesToThePaperBesideItAndAListMovesForNoBeginning) {
  const Ref<Object> view = element("View", {{300, 100}, {400, 300}}),
                    rows = element("Rows", {{0, 0}, {400, 900}}, view);
  view->Add<ScrollView>()->Content = rows->Get<UiRect>();
  const Ref<Button> top = button("Top", {{0, 800}, {400, 100}}, rows),
                    thing = button("Thing", {{200, 350}, {100, 100}}, rows);
  button("Tab", {{700, 0}, {100, 60}});
  button("Cross", {{900, 10}, {60, 60}});  // far up, and hardly to the right
  const Ref<Object> paper = element("Paper", {{720, 100}, {400, 600}});
  paper->Add<Image>();
  button("Use", {{100, 520}, {100, 60}}, paper);
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  focus->Suggest(top);
  view->Get<ScrollView>()->BringIntoView(thing->object());
  const Vec2 place = view->Get<ScrollView>()->Position();
  const std::pair<const char*, const char*> pushes[] = {{"D", "Thing"}, {"D", "Use"}, {"D", "Use"}, {"A", "Thing"}};
  for (const auto& [key, marked] : pushes) {
    strike(key);
    EXPECT_EQ(focus->Focused()->object().Name(), marked);
    EXPECT_EQ(view->Get<ScrollView>()->Position(), place);
  }
}

TEST_F(ControlsTest, WhenAThingIsSoldTheMarkGoesToTheOneBesideIt) {
  const Ref<Object> view = element("View", {{300, 200}, {400, 200}}),
                    rows = element("Rows", {{0, 0}, {400, 200}}, view);
  view->Add<ScrollView>()->Content = rows->Get<UiRect>();
  button("Bread", {{0, 0}, {100, 100}}, rows);
  const Ref<Button> fish = button("Fish", {{100, 0}, {100, 100}}, rows), sell = button("Sell", {{720, 220}, {100, 60}});
  const Ref<Button> tab = button("Tab", {{400, 410}, {100, 60}});
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  for (const Ref<Button>& place : {tab, fish}) focus->Suggest(place);
  for (int i = 0; i < 2; ++i) strike("D");
  EXPECT_EQ(focus->Focused(), sell);
  for (const Ref<Button>& gone : {fish, sell}) gone->object().Hide();
  frames(2);
  EXPECT_EQ(focus->Focused()->object().Name(), "Bread");
}

TEST_F(ControlsTest, TheMarkLeavesAListOnlyAtItsEnd) {
  const Ref<Object> view = element("View", {{300, 200}, {400, 200}}),
                    rows = element("Rows", {{0, -200}, {400, 400}}, view);
  view->Add<ScrollView>()->Content = rows->Get<UiRect>();
  const Ref<Button> first = button("1", {{0, 300}, {300, 100}}, rows);
  for (const auto& [name, y] : {std::pair{"2", 200.0f}, {"3", 100.0f}, {"4", 0.0f}})
    button("Look", {{310, 10}, {80, 80}}, button(name, {{0, y}, {300, 100}}, rows)->object());
  button("Save", {{300, 130}, {400, 60}});
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  focus->Suggest(first);
  for (const char* marked : {"1", "2", "3", "4", "Save"}) {
    strike("S");
    EXPECT_EQ(focus->Focused()->object().Name(), marked);
  }
}

TEST_F(ControlsTest, AShorterRowEndsWhereItsLastThingLies) {
  const Ref<Object> view = element("View", {{100, 200}, {300, 200}}),
                    rows = element("Rows", {{0, 0}, {300, 200}}, view);
  view->Add<ScrollView>()->Content = rows->Get<UiRect>();
  const Ref<Button> corner = button("Corner", {{200, 100}, {100, 100}}, rows);
  button("Last", {{0, 0}, {100, 100}}, rows);
  const Ref<Object> paper = element("Paper", {{420, 100}, {300, 400}});
  paper->Add<Image>();
  button("Drop", {{100, 0}, {100, 60}}, paper);
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  focus->Suggest(corner);
  const std::pair<const char*, const char*> pushes[] = {{"S", "Corner"}, {"S", "Last"}, {"D", "Drop"}};
  for (const auto& [key, marked] : pushes) {
    strike(key);
    EXPECT_EQ(focus->Focused()->object().Name(), marked);
  }
}

TEST_F(ControlsTest, SidewaysTheMarkKeepsToTheRowAndAWindowOpenedAnewBeginsAnew) {
  element("Stick", {{0, 0}, {200, 90}})->Add<Joystick>();
  const Ref<Object> shade = element("Shade", {{0, 0}, {1280, 720}}),
                    view = element("View", {{300, 200}, {600, 200}}, shade),
                    rows = element("Rows", {{0, 0}, {600, 200}}, view);
  shade->Add<Image>();
  view->Add<ScrollView>()->Content = rows->Get<UiRect>();
  Ref<Button> picture;
  for (const auto& [name, y] : {std::pair{"Above", 100.0f}, {"Below", 0.0f}}) {
    const Ref<Object> row = button(name, {{0, y}, {600, 100}}, rows)->object();
    picture = button("Picture", {{0, 10}, {80, 80}}, row);
    button("Make", {{500, 10}, {80, 80}}, row);
  }
  const Ref<KeyFocus> focus = keyFocus();
  frames(2);
  focus->Suggest(picture);
  for (const char* marked : {"Picture", "Below", "Make"}) {
    strike("D");
    EXPECT_EQ(focus->Focused()->object().Name(), marked);
  }
  EXPECT_EQ(focus->Focused()->object().Parent(), picture->object().Parent());
  for (const bool shown : {false, true}) shade->Show(shown), frames(3);
  EXPECT_EQ(focus->Focused()->object().Parent()->Name(), "Above");
}

// A board that comes up while one still jumps, or walks, is no place to press anything.
TEST_F(ControlsTest, KeysThatWereBusyRestBeforeTheyActInANewWindow) {
  write("input.json", R"({ "Axes": [ { "Name": "Horizontal", "Less": ["A"], "More": ["D"] },
                                     { "Name": "WindowX", "Less": ["A"], "More": ["D"] } ],
                           "Buttons": [ { "Name": "JumpUp", "Keys": ["Space"] },
                                        { "Name": "Confirm", "Keys": ["Space"] } ],
                           "ForWindows": { "WindowX": 0.2, "Confirm": 0.2 } })");
  Inject::ReadKeyTable();
  const Ref<KeyFocus> focus = canvas_->Add<KeyFocus>();
  focus->Mark = element("Mark", {})->Get<UiRect>();
  focus->GameConfirm = "Confirm";
  focus->GameAxisX = "WindowX";
  Inject::HoldKey("D");
  strike("Space");
  const Ref<Object> board = element("Board", {{0, 0}, {1280, 720}});
  board->Add<Image>();
  const Ref<Button> home = button("Home", {{590, 310}, {100, 100}}, board);
  button("Cross", {{1000, 310}, {100, 100}}, board);
  focus->Suggest(home);
  for (int i = 0; i < 10; ++i) strike("Space");
  EXPECT_EQ(clicked(), "");
  EXPECT_EQ(focus->Focused(), home);
  EXPECT_GT(Input::Axis("Horizontal"), 0) << "the game goes on hearing them";
  Inject::ReleaseKey("D");
  frames(32);
  strike("Space");
  EXPECT_EQ(clicked(), "Home");
  strike("D");
  EXPECT_EQ(focus->Focused()->object().Name(), "Cross");
}

// One question after another: who strikes the key twice has read only the first.
TEST_F(ControlsTest, AKeyStruckTwiceAnswersNoWindowThatTakesTheFirstOnesPlace) {
  element("Stick", {{0, 0}, {200, 200}})->Add<Joystick>();
  const Ref<Object> first = element("First", {{0, 0}, {1280, 720}}), next = element("Next", {{0, 0}, {1280, 720}});
  for (const Ref<Object>& window : {first, next}) window->Add<Image>();
  button("Next", {{590, 310}, {100, 100}}, next);
  next->Hide();
  button("First", {{590, 310}, {100, 100}}, first)->OnClick.Add([&](const Argument&) { first->Hide(), next->Show(); });
  keyFocus();
  write("input.json", R"({ "Buttons": [ { "Name": "Start", "Keys": ["Return"] } ], "ForWindows": { "Start": 0.2 } })");
  Inject::ReadKeyTable();
  strike("Return");  // shows the mark
  frames(30);
  for (int i = 0; i < 2; ++i) strike("Return"), frames(4);
  EXPECT_EQ(clicked(), "First");
  frames(30);
  strike("Return");
  EXPECT_EQ(clicked(), "Next");
}

TEST_F(ControlsTest, TheMarkStaysWhenItsStickComesBackSlowly) {
  element("Stick", {{0, 0}, {300, 300}})->Add<Joystick>();  // no window covers it
  const Ref<Button> bag = button("Bag", {{600, 310}, {100, 100}});
  const Ref<KeyFocus> focus = keyFocus();
  focus->AxisX = "FocusX";
  write("input.json", R"({ "Axes": [ { "Name": "FocusX", "Stick": "rightx" } ] })");
  Inject::ReadKeyTable();
  for (const float way : {1.0f, 0.4f, 0.0f}) {
    SDL_Event event{};
    event.type = SDL_CONTROLLERAXISMOTION;
    event.caxis.axis = SDL_CONTROLLER_AXIS_RIGHTX;
    event.caxis.value = static_cast<Sint16>(way * SDL_JOYSTICK_AXIS_MAX);
    InputState::Get().Add(event);
    frames(30);
    EXPECT_EQ(focus->Focused(), bag) << way;
  }
}

// On a pad the same cross moves the mark and opens doors.
TEST_F(ControlsTest, WhatMovesTheMarkInAWindowPressesNothingInTheGame) {
  element("Stick", {{0, 0}, {200, 200}})->Add<Joystick>();
  const Ref<Object> window = element("Window", {{0, 0}, {1280, 720}});
  window->Add<Image>();
  button("Thing", {{590, 310}, {100, 100}}, window);
  const Ref<KeyFocus> focus = keyFocus();
  write("input.json", R"({ "Axes": [ { "Name": "Horizontal", "More": ["D"] }, { "Name": "Vertical", "More": ["W"] } ],
                           "Buttons": [ { "Name": "Enter", "Keys": ["W"] } ] })");
  Inject::ReadKeyTable();
  focus->GameAxisX = "Horizontal", focus->GameAxisY = "Vertical";
  const auto doorsIn = [&](int count) {
    int doors = 0;
    for (; count > 0; --count) frames(1), doors += Input::WasPressed("Enter");
    return doors;
  };
  Inject::HoldKey("D");
  EXPECT_EQ(doorsIn(3), 0);
  Inject::HoldKey("W");
  EXPECT_EQ(doorsIn(3), 0) << "a thumb rolls from one to the other";
  Inject::ReleaseKey("D");
  window->Hide();
  EXPECT_EQ(doorsIn(3), 0) << "nor when the window goes meanwhile";
  Inject::ReleaseKey("W");
  frames(2);
  Inject::HoldKey("W");
  EXPECT_EQ(doorsIn(3), 1);
}

TEST_F(ControlsTest, InARingTheMarkStaysAndAKeyOfThePageLeavesItAlone) {
  write("input.json", R"({ "Axes": [ { "Name": "WindowX", "Less": ["A"], "More": ["D"] } ],
                           "Buttons": [ { "Name": "Start", "Keys": ["Return"] }, { "Name": "Confirm", "Keys": ["E"] } ] })");
  Inject::ReadKeyTable();
  const Ref<Object> page = element("Page", {{0, 0}, {1280, 720}});
  page->Add<Image>();
  page->Add<KeyButton>()->Pressed = "Confirm";
  button("Outside", {{100, 310}, {100, 100}}, page);
  const Ref<Object> ring = element("Ring", {{0, 0}, {1280, 720}}, page);
  const std::pair<const char*, Vec2> options[] = {{"Quest", {500, 430}}, {"Talk", {480, 310}}, {"Trade", {700, 310}}};
  for (const auto& [name, place] : options) {
    const Ref<Button> option = button(name, {place, {100, 100}}, ring);
    option->object().Add<UiGroup>()->InFront = true;
    option->object().Add<WayBack>();
  }
  const unsigned char red[] = {255, 0, 0, 255};
  const Picture cross = Picture::FromPixels("cross", 1, 1, red);
  button("Cross", {{900, 310}, {60, 60}}, ring)->Get<Image>()->Shown = cross;
  const Ref<KeyFocus> focus = canvas_->Add<KeyFocus>();
  focus->Mark = element("Mark", {})->Get<UiRect>();
  focus->GameAxisX = "WindowX";
  focus->Cross = cross;  // nobody walks there
  focus->Confirm = "Start";
  focus->GameConfirm = "Confirm";
  std::string marked;
  for (const char* key : {"D", "D", "D", "A", "A", "D", "E", "Return"}) {
    strike(key);
    marked += focus->Focused()->object().Name() + " ";
  }
  EXPECT_EQ(marked, "Talk Trade Trade Talk Quest Talk Talk Talk ") << "it follows the ring where that bends back";
  EXPECT_EQ(clicked(), "Talk");
}

TEST_F(ControlsTest, TheFirstConfirmingPressUsesOnlyWhatTheWindowSuggests) {
  const Ref<Button> play = button("Play", {{590, 310}, {100, 100}});
  const Ref<KeyFocus> focus = keyFocus();
  strike("Return");
  EXPECT_EQ(clicked(), "");
  strike("Return");
  EXPECT_EQ(clicked(), "Play");
  tap({10, 10});
  focus->Suggest(play);
  strike("Return");
  EXPECT_EQ(clicked(), "Play");

  // A question that comes unasked is seen before it is answered.
  tap({10, 10});
  focus->Suggest(play);
  const Ref<Object> question = element("Question", {{0, 0}, {1280, 720}});
  question->Add<Image>();
  button("Download", {{590, 310}, {100, 100}}, question);
  strike("Return");
  EXPECT_EQ(clicked(), "");
  strike("Return");
  EXPECT_EQ(clicked(), "Download");
  question->Hide();
  frames(1);
  question->Show();
  KeyFocus::Surprise();
  strike("Return");
  EXPECT_EQ(clicked(), "") << "also by who plays with keys";
  question->Hide();
  frames(1);
  question->Show();
  KeyFocus::Surprise(0.5f);
  frames(40);
  strike("Return");
  EXPECT_EQ(clicked(), "Download") << "by now the mark has come";
  question->Hide();
  frames(1);

  // Who has touched something goes on from there.
  button("Raise", {{700, 600}, {100, 60}});
  frames(1);
  tap({750, 630});
  EXPECT_EQ(clicked(), "Raise");
  strike("Return");
  EXPECT_EQ(clicked(), "");
  strike("Return");
  EXPECT_EQ(clicked(), "Raise");
}

TEST_F(ControlsTest, RowsFillTheirColumnsAndTellTheListItsHeight) {
  const Ref<Object> list = element("List", {{0, 0}, {400, 10}});
  const Ref<UiRect> form = element("Row", {{0, 0}, {100, 40}})->Get<UiRect>();
  std::vector<Ref<UiRect>> rows;
  for (int round = 0; round < 2; ++round)
    rows = Rows::Build(list, form, std::vector<int>(3), [](UiRect&, int) {}, {.gap = 10, .columns = 2});
  EXPECT_EQ(list->ChildCount(), 3);
  EXPECT_EQ(rows[1]->At, Vec2(110, -40));
  EXPECT_EQ(rows[2]->At, Vec2(0, -90));
  EXPECT_EQ(list->Get<UiRect>()->Height(), 90);
}

TEST_F(ControlsTest, AMouseBesideTheKeysClicksThroughWhatHasFadedAndBringsItBackByTheStick) {
  const Ref<Object> hit = element("Hit", {{600, 100}, {100, 100}}), stick = element("Stick", {{0, 0}, {300, 300}});
  hit->Add<Image>();
  hit->Add<PadButton>()->Feeds = "Hit";
  stick->Add<Joystick>()->Ring = element("Ring", {{150, 150}, {0, 0}}, stick)->Get<UiRect>();
  for (const Ref<Object>& one : {hit, stick}) one->Add<UiGroup>(), one->Add<FadesForKeys>();
  keyFocus();
  Inject::HoldKey("D");
  frames(120);
  Inject::ReleaseKey("D");
  frames(60);
  EXPECT_EQ(hit->Get<UiGroup>()->Alpha, 0);
  Inject::MouseButton({650, 150}, true);
  frames(2);
  EXPECT_FALSE(Input::IsHeld("Hit")) << "an unseen button strikes";
  Inject::MouseButton({650, 150}, false);
  frames(2);
  const Ref<Object> answer = button("Answer", {{600, 100}, {100, 100}})->object();
  answer->Add<WayBack>();
  frames(40);
  for (int i = 0; i < 2; ++i) {
    Inject::MouseButton({650, 150}, true);
    frames(2);
    EXPECT_FALSE(Input::IsHeld("Hit")) << "also where a window has just closed";
    Inject::MouseButton({650, 150}, false);
    frames(2);
    answer->Hide();
  }
  Inject::MouseButton({180, 150}, true);
  frames(40);
  EXPECT_GT(Input::Axis("Horizontal"), 0.2f);
  EXPECT_EQ(hit->Get<UiGroup>()->Alpha, 1) << "who has left the keys walks by mouse";
  Inject::MouseButton({180, 150}, false);
  frames(2);
}

TEST_F(ControlsTest, ADoubleTapOnAPageGivesNoAnswer) {
  const Ref<Object> talk = element("Talk", {{0, 0}, {1280, 720}});
  talk->Add<Image>(), talk->Add<WayBack>();
  talk->Add<Page>();
  const Ref<Button> answer = button("Answer", {{100, 100}, {100, 100}}, talk);
  answer->object().Hide();
  tap({150, 150});
  answer->object().Show();
  for (int i = 0; i < 2; ++i) frames(9), tap({150, 150});
  EXPECT_EQ(clicked(), "");
  frames(9);
  tap({150, 150});
  EXPECT_EQ(clicked(), "Answer");
}

// An errand's thanks close the window, and what happens next opens it at once.
TEST_F(ControlsTest, WhoTapsOnAndOnGetsThroughOneTalkAfterAnother) {
  const Ref<Object> talk = element("Talk", {{0, 0}, {1280, 720}});
  talk->Add<Image>(), talk->Add<WayBack>();
  const Ref<Page> page = talk->Add<Page>();
  const Ref<Button> answer = button("Answer", {{100, 100}, {100, 100}}, talk);
  answer->OnClick.Add([&](const Argument&) { answer->object().Hide(), talk->Hide(); });
  for (int i = 0; i < 24; ++i) {
    const int read = page->Taps;
    tap({150, 150});
    talk->Show();
    if (page->Taps > read) answer->object().Show();
    frames(4);
  }
  EXPECT_EQ(clicked(), "AnswerAnswerAnswerAnswer");
  for (int i = 0; i < 24; ++i) {  // the next one comes a little later, with its answer at once
    tap({150, 150}), frames(4);
    if (i % 8 == 4) answer->object().Show(), talk->Show();
  }
  EXPECT_EQ(clicked(), "AnswerAnswerAnswer");
}

TEST_F(ControlsTest, ADoubleTapPressesNothingThatComesInThePlaceOfAButton) {
  const Ref<Object> row = button("Row", {{100, 100}, {600, 100}})->object();
  const Ref<Button> collect = button("Collect", {{300, 0}, {300, 100}}, row),
                    make = button("Make", {{450, 0}, {150, 100}}, row);
  make->object().Hide();
  collect->OnClick.Add([&](const Argument&) { collect->object().Hide(), make->object().Show(); });
  tap({600, 150});
  tap({600, 150});
  EXPECT_EQ(clicked(), "Collect");
  frames(30);
  tap({520, 150});
  tap({560, 150});
  EXPECT_EQ(clicked(), "RowMake") << "who has missed it may try again";
}

// As whoever removes all characters is asked twice.
TEST_F(ControlsTest, WhoTapsOnAndOnDoesNotAnswerTheNextQuestionInTheSameWindow) {
  const Ref<Object> question = element("Question", {{0, 0}, {1280, 720}});
  question->Add<Image>(), question->Add<WayBack>();
  button("Yes", {{100, 100}, {100, 100}}, question)->OnClick.Add([&](const Argument&) { question->Hide(); });
  for (const int pause : {9, 28})
    for (const int next : {0, 3}) {  // it may also follow at once
      question->Show();
      for (int taps = 0; taps < 10; ++taps) {
        tap({110.0f + 8 * static_cast<float>(taps), 150});  // fingers wander
        if (taps == next) question->Show();
        frames(pause);
      }
      EXPECT_EQ(clicked(), "Yes");
      frames(30);
    }
  tap({150, 150});
  EXPECT_EQ(clicked(), "Yes");
}

// A long list makes its rows as they come into view.
TEST_F(ControlsTest, AListIsDrawnOnAndOnAndWhatHasComeIntoViewIsTappedAtOnce) {
  const Ref<Object> view = element("View", {{0, 0}, {400, 400}}),
                    rows = element("Rows", {{0, -4600}, {400, 5000}}, view);
  view->Add<Image>();
  view->Add<ScrollView>()->Content = rows->Get<UiRect>();
  const auto drawn = [&] { return rows->Get<UiRect>()->At.y + 4600; };
  for (int swipes = 1; swipes <= 3; ++swipes) {
    button("Row", {{0, 4660 - drawn()}, {400, 80}}, rows);
    Inject::Press({200, 100});
    frames(2);
    Inject::Move({200, 300});
    frames(8);
    Inject::Release();
    frames(2);
    EXPECT_NEAR(drawn(), 200 * swipes, 20);
  }
  button("New", {{0, 4660 - drawn()}, {400, 80}}, rows);
  tap({200, 100});
  EXPECT_EQ(clicked(), "New");
}
