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
  FIELDS(Mark, AxisX, AxisY, Confirm, GameAxisX, GameAxisY, GameConfirm, FirstLook, LastLook, Cross)
}

namespace {
Ref<ScrollView> listOf(const Ref<Control>& control) {
  return control ? control->object().GetUpward<ScrollView>() : nullptr;
}

// A caption that hangs below its button belongs into the mark, too, as far as its list shows it.
Box withCaption(Box button, const Object& object) {
  const Ref<ScrollView> list = object.GetUpward<ScrollView>();
  const float end = list ? UiPlaces::OnScreen(list->object()).Around().min.y : 0;
  for (const Ref<Label>& words : object.GetAllBelow<Label>()) {
    if (!words->object().IsActive() || words->Text.empty()) continue;
    const float low = std::min(button.min.y, std::max(end, UiPlaces::OnScreen(words->object()).Around().min.y));
    button.size.y += button.min.y - low;
    button.min.y = low;
  }
  return button;
}
}  // namespace

Vec2 KeyFocus::readWay(bool withGames, float pushed) const {
  Vec2 way{Input::Axis(AxisX), Input::Axis(AxisY)};
  if (withGames) way += Vec2{Input::Axis(GameAxisX), Input::Axis(GameAxisY)};
  if (way.Length() < pushed) return {};
  return std::abs(way.x) > std::abs(way.y) ? Vec2{std::copysign(1.0f, way.x), 0} : Vec2{0, std::copysign(1.0f, way.y)};
}

bool KeyFocus::IsInWindow() const { return KeyWays::IsRingOpen() || !HitTest::IsStickFree(); }

void KeyFocus::frame() {
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.phase != Input::Phase::Began) continue;
    isOn_ = false;
    led_ = {};
    if (const Ref<Object> met = HitTest(finger.position).Met()) remember(met->GetUpward<Control>());
  }
  if (hasSteering_ && (!wasHeld_ || HitTest::IsStickFree())) claimSteering(false);  // a key that is still held walks on
  steer();
  if (wasHeld_ && focused_ && !HitTest::IsStickFree()) claimSteering(true);
  for (const std::string& button : {Confirm, GameConfirm})
    if (Input::WasPressed(button) && (Focused() || IsInWindow()) && !KeyButton::Takes(button)) confirm(button);
  press_.Follow();
}

void KeyFocus::steer() {
  constexpr float kFirstRepeat = 0.4f, kRepeat = 0.12f;
  const float pushed = wasHeld_ ? 0.3f : 0.5f;  // apart, for a stick trembles, and comes back slowly
  const bool isHeld = readWay(true, pushed) != Vec2(), isNew = !std::exchange(wasHeld_, isHeld);
  repeatIn_ -= Clock::RealFrameTime();
  if (!isHeld || !(isNew || (isOn_ && repeatIn_ <= 0))) return;
  repeatIn_ = isNew ? kFirstRepeat : kRepeat;
  if (const Ref<TextField> field = As<TextField>(focused_)) field->Deselect();
  const bool wasSeen = bool(Focused());
  const Vec2 way = readWay(IsInWindow(), pushed);
  if (way == Vec2())
    isOn_ = false;  // the game goes on
  else if (!wasSeen && (isSurprised_ || KeyButton::Takes(Confirm)))
    stepEarly(way);
  else if (begin() && wasSeen && !slide(way))
    move(way);
}

// The mark comes late to a question, and while somebody still speaks. Whoever steers away from a golden "yes", or along
// a list, before that means it. Elsewhere nobody knows yet where the mark begins, and a step could lead to what can't
// be undone.
void KeyFocus::stepEarly(Vec2 way) {
  settle();
  const Ref<Control> first = focused_;
  if (first && rank(*first) < 2) move(way);
  isOn_ = isOn_ || markIn_ <= 0 || focused_ != first;
}

void KeyFocus::claimSteering(bool on) {
  hasSteering_ = on;
  for (const std::string* axis : {&GameAxisX, &GameAxisY}) on ? Input::Claim(*axis) : Input::Unclaim(*axis);
}

void KeyFocus::confirm(const std::string& button) {
  if (begin() && !As<Slider>(focused_)) press_.Begin(focused_->object(), button);
  if (focused_) Input::Claim(button);
}

void KeyFocus::Suggest(Ref<Control> control) {
  remember(led_ = control);
  isOn_ = true;
}

void KeyFocus::Lead(Ref<Control> control) {
  if (const Ref<KeyFocus> keys = Find::First<KeyFocus>(); keys && control) keys->Suggest(control);
}

void KeyFocus::Surprise(float markIn) {
  const Ref<KeyFocus> keys = Find::First<KeyFocus>();
  if (!keys) return;
  keys->isOn_ = false;
  keys->wasInWindow_ = true;  // else the mark would come at once, as with any window
  keys->isSurprised_ = true;
  keys->markIn_ = markIn;
}

void KeyFocus::remember(Ref<Control> control) {
  forget(control);
  if (control) places_.push_back({control, listOf(control), UiPlaces::OnScreen(control->object()).Around().Center()});
}

void KeyFocus::forget(const Ref<Control>& control) {
  std::erase_if(places_, [&](const Place& one) { return one.control == control; });
}

// When a thing goes out of a list, what lies beside it takes its place.
void KeyFocus::closeGaps(KeyWays& ways) {
  const auto isThere = [](const auto& one) { return one && one->IsActiveAndEnabled(); };
  std::erase_if(places_, [&](const Place& one) { return !isThere(one.control) && !isThere(one.list); });
  for (Place& one : places_) {
    if (isThere(one.control)) continue;
    const Ref<Control> beside = ways.Nearest(one.list, one.middle);
    if (listOf(beside) == one.list)
      one.control = beside;
    else if (HitTest::Reaches(one.list->object()))
      one.list = {};  // it is empty
  }
}

// Puts the mark in its place. True: a press may already use it there, for the player has seen it or was led to it.
bool KeyFocus::begin() {
  const Ref<Control> seen = Focused();
  settle();
  remember(focused_);
  isOn_ = true;
  return focused_ && (focused_ == seen || focused_ == led_);
}

// In the frontmost window, the mark stands where it was last, or where it was led. If that control has gone, it goes to
// the nearest. In a window where it hasn't been yet, it begins where `rank` tells.
void KeyFocus::settle() {
  KeyWays ways;
  closeGaps(ways);
  const auto latest = std::ranges::find_if(places_.rbegin(), places_.rend(), [](const Place& one) {
    return one.control && one.control->IsActiveAndEnabled() && HitTest::Reaches(one.control->object());
  });
  const bool isKnown = latest != places_.rend();
  front_ = ways.Window();
  if (!isKnown && front_ != window_) {
    focused_ = ways.First([this](const Control& control) { return rank(control); });
    return;
  }
  window_ = front_;
  focused_ = isKnown ? latest->control : ways.Nearest(listOf(focused_), at_);
  if (!isKnown) remember(focused_);
}

void KeyFocus::move(Vec2 way) {
  const auto isCross = [this](const Control& control) {
    const Ref<Image> image = control.Get<Image>();
    const bool isMeant = Input::PlayedWith() == Input::Means::Pad && (Focused() || rank(*focused_) > 0);
    return !isMeant && Cross && image && image->Shown == Cross;
  };
  const Ref<Control> next = KeyWays().Beside(focused_, way, isCross);
  if (!next) return;
  if (listOf(focused_) == listOf(next)) forget(focused_);  // from beside a list one comes back to it
  remember(focused_ = next);
  next->object().Send("Marked");
}

// Where the mark begins in a new window: at the control with the least rank. Nobody comes only to go back.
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

void KeyFocus::lateFrame() {
  const Ref<Canvas> canvas = Mark ? Canvas::Of(Mark->object()) : nullptr;
  if (!canvas) return;
  const bool isByKeys = Input::PlayedWith() != Input::Means::Finger;
  if (isByKeys || isOn_) followWindows(isByKeys);
  if (markIn_ > 0 && (markIn_ -= Clock::RealFrameTime()) <= 0 && isByKeys && wasInWindow_) isOn_ = true;
  const bool isGone = !focused_ || !HitTest::Reaches(focused_->object());
  if (isGone && Mark->object().IsShown() && !IsInWindow()) isOn_ = false;  // it was pressed away
  if (isByKeys && isOn_) settle();
  const bool isLaidOut = std::exchange(drawn_, front_) == front_;  // a window's first frame may hold what doesn't stay
  const bool isSeen = isByKeys && isOn_ && focused_ && isLaidOut && !KeyButton::Takes(Confirm);
  const bool wasSeen = Mark->object().IsShown();
  Mark->object().Show(isSeen);

  // The pointer goes with the mark, so that what is marked tells its name as it does under a mouse.
  Vec2& pointer = InputState::Get().pointer;
  if (!isSeen) {
    if (pointer == at_) pointer = {-1, -1};
    return;
  }
  const Vec2 middle = UiPlaces::OnScreen(focused_->object()).Around().Center();
  if (std::exchange(at_, middle) != middle || !wasSeen) pointer = at_;
  drawMark(*canvas);
}

// The mark comes with a window and goes with it.
void KeyFocus::followWindows(bool isByKeys) {
  if (wasInWindow_ == IsInWindow()) return;
  wasInWindow_ = !wasInWindow_;
  if (wasInWindow_) {
    isOn_ = isOn_ || isByKeys;
    return;
  }
  isOn_ = false;  // also where a finger opened the window, which then suggested something
  isSurprised_ = false;
  markIn_ = 0;
  places_.clear();
  window_ = {};  // opened again, it begins anew
}

void KeyFocus::drawMark(const Canvas& canvas) {
  constexpr Vec2 kAround{12, 12};
  const UiPlace place = UiPlaces::OnScreen(focused_->object());
  const Vec2 size = place.size * place.matrix.ApplyDirection({0, 1}).Length();  // also of a sign that leans
  const Box button{at_ - size / 2, size}, box = withCaption(button, focused_->object());
  Mark->At = canvas.FromScreen(box.Center());
  Mark->Size = canvas.FromScreen(box.Max()) - canvas.FromScreen(box.min) + kAround;
  if (box.size.y > button.size.y + 1) Mark->At.y -= kAround.y / 2;  // or it would lie on vowels below the line
}
