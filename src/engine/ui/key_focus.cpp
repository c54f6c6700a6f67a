#include "engine/ui/key_focus.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/input/input_state.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/key_ways.h"
#include "engine/ui/way_back.h"

DESCRIBE(KeyFocus, Component) {
  FIELDS(Mark, Sign, AxisX, AxisY, Confirm, GameAxisX, GameAxisY, GameConfirm, FirstLook, LastLook, Cross)
}

namespace {
// A caption that hangs below its button belongs into the mark, too.
Box withCaption(Box button, const Object& object) {
  for (const Ref<Label>& words : object.GetAllBelow<Label>()) {
    if (!words->object().IsActive()) continue;
    const float low = std::min(button.min.y, UiPlaces::OnScreen(words->object()).Around().min.y);
    button.size.y += button.min.y - low;
    button.min.y = low;
  }
  return button;
}
}  // namespace

Vec2 KeyFocus::readWay(bool withGames) const {
  constexpr float kPushed = 0.5f;
  Vec2 way{Input::Axis(AxisX), Input::Axis(AxisY)};
  if (withGames) way += Vec2{Input::Axis(GameAxisX), Input::Axis(GameAxisY)};
  if (way.Length() < kPushed) return {};
  return std::abs(way.x) > std::abs(way.y) ? Vec2{std::copysign(1.0f, way.x), 0} : Vec2{0, std::copysign(1.0f, way.y)};
}

bool KeyFocus::IsInWindow() const { return IsForced || !HitTest::IsStickFree(); }

void KeyFocus::frame() {
  followFingers();
  if (hasSteering_ && (!wasHeld_ || HitTest::IsStickFree())) claimSteering(false);  // a key that is still held walks on
  steer();
  for (const std::string& button : {Confirm, GameConfirm}) {
    if (!Input::WasPressed(button) || !(Focused() || IsInWindow())) continue;
    if (!KeyButton::Takes(button))
      confirm(button);
    else if (!Focused())
      begin();
  }
  press_.Follow();
}

void KeyFocus::followFingers() {
  if (touched_ && !touched_->IsActiveAndEnabled()) touched_ = {};  // its window has closed
  for (const Input::Finger& finger : Input::Touches()) {
    isShown_ = false;
    if (finger.phase != Input::Phase::Began) continue;
    const Ref<Object> met = HitTest(finger.position).Met();
    touched_ = met ? met->GetUpward<Control>() : Ref<Control>();
  }
}

void KeyFocus::steer() {
  constexpr float kFirstRepeat = 0.4f, kRepeat = 0.12f;
  const bool isHeld = readWay(true) != Vec2(), isNew = !std::exchange(wasHeld_, isHeld);
  repeatIn_ -= Clock::RealFrameTime();
  if (!isHeld || !(isNew || (isShown_ && repeatIn_ <= 0))) return;
  settlesIn_ = 0;
  repeatIn_ = isNew ? kFirstRepeat : kRepeat;
  if (const Ref<TextField> field = As<TextField>(focused_)) field->Deselect();
  const bool isStickCovered = !HitTest::IsStickFree();
  isWalking_ = Input::LastMeans() == Input::Means::Keys && readWay(false) == Vec2();
  const Vec2 way = readWay(IsForced || isStickCovered);
  if (isNew)
    hasOnlyShown_ = isWalking_ && !isShown_;
  else if (hasOnlyShown_ && way != Vec2())
    return;  // who is still walking moves no slider by holding on
  follow(way);
  if (isStickCovered && focused_) claimSteering(true);
}

void KeyFocus::claimSteering(bool on) {
  hasSteering_ = on;
  for (const std::string* axis : {&GameAxisX, &GameAxisY}) on ? Input::Claim(*axis) : Input::Unclaim(*axis);
}

// The first press only shows the mark, unless the window has said where it begins.
void KeyFocus::confirm(const std::string& button) {
  settlesIn_ = 0;
  const bool isFirst = !Focused();
  bool isMeant = !isFirst && focused_ && KeyWays::ComesIntoReach(focused_->object());
  if (!isMeant) {
    if (touched_ && touched_->object().GetUpward<ScrollView>()) touched_ = {};  // who chose a thing now uses it
    begin();
    isMeant = isFirst && focused_ && focused_ == suggested_;
  }
  if (isMeant && !As<Slider>(focused_)) press_.Begin(focused_->object(), button);
  if (focused_) Input::Claim(button);
}

void KeyFocus::Suggest(Ref<Control> control) {
  suggested_ = control;
  touched_ = {};
  if (!isShown_ && Input::LastMeans() == Input::Means::Finger) return;
  if (!std::exchange(isShown_, true)) wasInWindow_ = false;
  focused_ = control;
  lostFor_ = 0;
}

void KeyFocus::Lead(Ref<Control> control) {
  if (const Ref<KeyFocus> keys = Find::First<KeyFocus>(); keys && control) keys->Suggest(control);
}

void KeyFocus::follow(Vec2 way) {
  if (way == Vec2())
    isShown_ = false;  // the game goes on
  else if (!isShown_ || !focused_ || !KeyWays::ComesIntoReach(focused_->object()))
    begin();
  else if (!slide(way))
    move(way);
}

// On what was touched last, where it was before a window came over it, what the window suggests, or the nearest of the
// likeliest. No list moves for that.
void KeyFocus::begin() {
  const bool isNew = !std::exchange(isShown_, true);
  if (isNew) {
    at_ = Screen::Size() / 2;
    wasInWindow_ = false;
  }
  lostFor_ = 0;
  const auto isSeen = [](const Object& control) { return HitTest::Reaches(control); };
  if (focused_ && focused_->IsActiveAndEnabled() && !isSeen(focused_->object())) covered_ = focused_;
  for (const Ref<Control>& likely : {touched_, covered_, suggested_}) {
    focused_ = likely;
    if (likely && isSeen(likely->object())) return;
  }
  const auto rankOf = [this](const Control& control) { return rank(control); };
  focused_ = KeyWays().First(rankOf, at_, isNew);
}

void KeyFocus::move(Vec2 way) {
  covered_ = {};
  const auto isCross = [this](const Control& control) {
    const Ref<Image> image = control.Get<Image>();
    return isWalking_ && Cross && image && image->Shown == Cross;
  };
  if (const Ref<Control> next = KeyWays().Beside(focused_, way, isCross)) focused_ = next;
}

// Where the mark begins: the least first. Back is there for the way out.
float KeyFocus::rank(const Control& control) const {
  const Ref<Image> image = control.Get<Image>();
  if (image && FirstLook && image->Shown == FirstLook) return 0;
  const bool isLast = image && LastLook && image->Shown == LastLook;
  if (isLast || control.Get<WayBack>() || control.Get<Slider>()) return 3;
  return control.object().GetUpward<ScrollView>() ? 1 : 2;  // things before pages
}

bool KeyFocus::slide(Vec2 way) const {
  const Ref<Slider> slider = As<Slider>(focused_);
  if (!slider) return false;
  const float along = KeyWays::IsUpright(*slider) ? way.y : way.x;
  if (KeyWays::IsUpright(*slider) && slider->Value == (along > 0 ? slider->Max : slider->Min))
    return false;  // read to the end
  const float step = (slider->Max - slider->Min) / (KeyWays::IsUpright(*slider) ? 3 : 10);
  slider->Set(slider->Value + along * std::max(step, slider->WholeNumbers ? 1.0f : 0.1f));
  return along != 0;
}

// When what it marked has gone, the mark goes on to the next window, or away if the game goes on. It waits a moment:
// lists and papers are often hidden only to be filled anew.
void KeyFocus::followWindows() {
  constexpr float kPatience = 0.1f, kSettling = 1.2f;
  if (!isShown_) return;
  const bool isInWindow = IsInWindow();
  const bool isLost = !focused_ || !focused_->IsActiveAndEnabled() || !HitTest::Reaches(focused_->object());
  lostFor_ = isLost ? lostFor_ + Clock::RealFrameTime() : 0;
  if (lostFor_ > kPatience) settlesIn_ = kSettling;  // a window's main button may come a moment late
  if (!isInWindow && (wasInWindow_ || lostFor_ > kPatience))
    isShown_ = false;
  else if (lostFor_ > kPatience || (settlesIn_ > 0 && !isLost && focused_ != suggested_ && rank(*focused_) > 0))
    begin();
  settlesIn_ -= Clock::RealFrameTime();
  wasInWindow_ = isInWindow && isShown_;
}

void KeyFocus::lateFrame() {
  constexpr Vec2 kAround{12, 12};
  const Ref<Canvas> canvas = Mark ? Canvas::Of(Mark->object()) : Ref<Canvas>();
  if (!canvas) return;
  followWindows();
  const bool isSeen = isShown_ && focused_ && lostFor_ == 0;
  Vec2& pointer = InputState::Get().pointer;  // goes with the mark, so that what it is on tells its name
  if (!isSeen && pointer == at_) pointer = {-1, -1};
  Mark->object().Show(isSeen);
  if (!isSeen) return;
  if (Sign) Sign->Text = KeyButton::Takes(GameConfirm) ? Input::SignOf(Confirm) : "";
  Box box = UiPlaces::OnScreen(focused_->object()).Around();
  const Vec2 middle = box.Center();
  box = withCaption(box, focused_->object());
  if (std::exchange(at_, middle) != middle) pointer = at_;
  Mark->At = canvas->FromScreen(box.Center());
  Mark->Size = canvas->FromScreen(box.Max()) - canvas->FromScreen(box.min) + kAround;
}
