#include "engine/ui/pointer.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/input/events.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"
#include "engine/ui/controls.h"
#include "engine/ui/fades_for_keys.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/way_back.h"

namespace {
constexpr double kDoubleTap = 0.5;  // seconds
constexpr double kTap = 0.15;       // no tap lasts longer
constexpr float kSlack = 14;        // pixels of a screen 720 high that a finger may stray without drawing along

// A finger on the interface.
struct Press {
  PointerPress told;
  Ref<Object> target;   // hears of the press and the click
  Ref<Object> dragger;  // hears of the way
  Ref<WayBack> window;  // the topmost one then
  Vec2 from;
  double since = 0;
  bool isDragging = false;
};
std::vector<Press> presses;
Press opener;  // the latest that may have opened a window
std::vector<Ref<Object>> hovered;

// Where a touch has just closed a window, the second half of a double tap must not reach what lay beneath.
struct ClosedSpot {
  Vec2 screen;
  double until = 0;
} closedSpot;

void tell(const Ref<Object>& object, void (Component::*what)(const PointerPress&), const PointerPress& press) {
  if (!object) return;
  for (const Ref<Component>& component : object->Components())
    if (component) (component.get()->*what)(press);
}
void tell(const Ref<Object>& object, void (Component::*what)()) {
  if (!object) return;
  for (const Ref<Component>& component : object->Components())
    if (component) (component.get()->*what)();
}

void begin(const Input::Finger& finger) {
  Ref<Object> met = finger.overInterface ? HitTest(finger.position).Met() : nullptr;
  Press press;
  press.told = {finger.id, finger.position, {}};
  press.target = HitTest::Taker(met, Wants::Press, finger.position);
  press.dragger = HitTest::Taker(met, Wants::Drag, finger.position);
  press.window = WayBack::Topmost();
  press.from = finger.position;
  press.since = Clock::RealNow();
  press.isDragging = press.dragger && press.dragger == press.target;  // sliders and sticks follow at once
  if (Interface::HasJustClosed(finger.position)) {
    closedSpot.until = Clock::RealNow() + kDoubleTap;  // some tap on and on
    press.target = press.dragger = {};
  } else if (press.target && Interface::HasJustCome(*press.target, finger.position)) {
    opener.since = press.since - kTap;
    opener.target = {};  // an answer takes the next one
    press.target = press.dragger = {};
  } else if (!press.isDragging && !(press.target && press.target->Get<PadButton>())) {  // the thumbs' own open nothing
    opener = press;
  }
  presses.push_back(press);
  TextField::LeaveFor(press.target);
  tell(press.target, &Component::pointerPressed, press.told);
}

// A thumb that stays where the stick is means to walk, though it came before the stick: while a place opened, or to
// give an answer that lay there.
void takeUpStick(Press& press) {
  if (press.target || press.dragger || Clock::RealNow() - press.since < kTap) return;
  const Ref<Object> taker = HitTest::Taker(HitTest(press.from).Met(), Wants::Press, press.from);
  if (!taker || !taker->Get<Joystick>()) return;
  press.target = press.dragger = taker;
  press.isDragging = true;
  tell(taker, &Component::pointerPressed, PointerPress{press.told.finger, press.from, {}});
}

// Presses are known by their finger: what is told may begin and end others.
Press* pressOf(int finger) {
  auto found = std::ranges::find_if(presses, [&](const Press& p) { return p.told.finger == finger; });
  return found == presses.end() ? nullptr : &*found;
}

// The finger draws a list along: what it had pressed is let go, without a click.
void beginDragging(Press& press) {
  press.isDragging = true;
  Ref<Object> released = press.target;
  press.target = {};
  tell(released, &Component::pointerReleased, PointerPress(press.told));
}

void follow(const Input::Finger& finger) {
  if (Press* idle = pressOf(finger.id)) takeUpStick(*idle);
  Press* press = pressOf(finger.id);
  if (!press) return;
  press->told.moved = finger.position - press->told.screen;
  press->told.screen = finger.position;
  float slack = kSlack * Screen::Size().y / 720;
  if (press->dragger && !press->isDragging && Distance(press->from, finger.position) > slack) beginDragging(*press);
  press = pressOf(finger.id);
  if (press && press->isDragging) tell(press->dragger, &Component::pointerDragged, PointerPress(press->told));
}

void click(const Press& press) {
  const Ref<WayBack> window = WayBack::Topmost();
  const bool wasOpen = static_cast<bool>(window);
  // A cross: its window may go a frame later. A page of talk has its own way back, too, and is tapped on and on.
  const bool isCross = wasOpen && window->Get<Button>() && press.target == Ref<Object>(window->object());
  tell(press.target, &Component::pointerClicked, press.told);
  if (isCross || (wasOpen && !(window && window->IsActiveAndEnabled())))
    closedSpot = {press.told.screen, Clock::RealNow() + kDoubleTap};
}

void end(int finger, bool mayClick) {
  Press* found = pressOf(finger);
  if (!found) return;
  Press press = *found;
  presses.erase(presses.begin() + (found - presses.data()));
  // Asked before the release is told: that may already change the screen.
  bool clicks = mayClick && press.target &&
                HitTest::Taker(HitTest(press.told.screen).Met(), Wants::Press, press.told.screen) == press.target;
  tell(press.target, &Component::pointerReleased, press.told);
  if (press.dragger != press.target && press.isDragging) tell(press.dragger, &Component::pointerReleased, press.told);
  if (clicks) click(press);
}

// Something that was hidden when the last frame ended can't be pressed any more. Hidden and shown again within a frame
// it never gets here.
void dropHidden() {
  for (size_t i = 0; i < presses.size();) {
    const Press& press = presses[i];
    bool isGone = press.target ? !press.target->IsActive() : press.dragger && !press.dragger->IsActive();
    if (!isGone) {
      ++i;
      continue;
    }
    const Press idle{.told = press.told, .from = press.from, .since = press.since};
    end(press.told.finger, false), i = 0;
    presses.push_back(idle);
  }
}

void hover() {
  static Vec2 last, tapped;
  Vec2 pointer = Input::Pointer();
  for (const Input::Finger& finger : Input::Touches())
    tapped = finger.phase == Input::Phase::Ended ? finger.position : Vec2(-1, -1);
  bool isStill = pointer == last && Input::Touches().empty();
  if (isStill && Clock::Frame() % 8 != 0) return;  // something may still have moved below it
  last = pointer;

  std::vector<Ref<Object>> now;
  for (Ref<Object> object = HitTest(pointer).Met(); object; object = object->Parent()) now.push_back(object);
  auto isIn = [](const std::vector<Ref<Object>>& list, const Ref<Object>& object) {
    return std::ranges::find(list, object) != list.end();
  };
  // What a tap has brought under the finger isn't what it meant.
  if (pointer == tapped) std::erase_if(now, [&](const Ref<Object>& object) { return !isIn(hovered, object); });
  std::vector<Ref<Object>> before = std::exchange(hovered, now);
  for (const Ref<Object>& object : before)
    if (!isIn(now, object)) tell(object, &Component::pointerLeft);
  for (const Ref<Object>& object : now)
    if (!isIn(before, object)) tell(object, &Component::pointerEntered);
}

void readTouches() {
  dropHidden();
  std::vector<Input::Finger> fingers = Input::Touches();
  for (const Press& press : std::vector<Press>(presses))  // who went to another window has let go of nothing
    if (std::ranges::find(fingers, press.told.finger, &Input::Finger::id) == fingers.end())
      end(press.told.finger, false);
  for (const Input::Finger& finger : fingers) {
    if (finger.phase == Input::Phase::Began) {
      end(finger.id, false);
      begin(finger);
      continue;
    }
    follow(finger);
    if (finger.phase == Input::Phase::Ended) end(finger.id, true);
  }
  hover();
}

[[maybe_unused]] const bool pointerPart = EnginePart::Add([] {
  EnginePart part("presses", PartPlace::Presses);
  part.start = [](const StartOptions&) {
    Events::SetInterfaceTest(&Interface::Catches);
    return true;
  };
  part.input = readTouches;
  part.stop = [] {
    presses.clear();
    hovered.clear();
    closedSpot = {};
    opener = {};
  };
  return part;
}());
}  // namespace

// What has faded for the keys lets all through.
bool Interface::Catches(Vec2 screen) {
  const Ref<Object> met = HitTest(screen).Met();
  const bool isFaded = met && met->GetUpward<FadesForKeys>() && Input::MainMeans() != Input::Means::Finger;
  return HasJustClosed(screen) || (met && !isFaded);
}
bool Interface::HasJustClosed(Vec2 screen) {
  return Clock::RealNow() < closedSpot.until && IsSameSpot(screen, closedSpot.screen);
}
bool Interface::HasJustCome(const Object& element, Vec2 screen) {
  const bool isAnswer = opener.target && element.IsBelow(opener.target);  // it came when its page was tapped
  return Clock::RealNow() - opener.since < kTap + kDoubleTap && IsSameSpot(screen, opener.from) &&
         opener.target.get() != &element && element.Get<Control>() && (isAnswer || opener.window != WayBack::Topmost());
}
bool Interface::IsSameSpot(Vec2 a, Vec2 b) {
  constexpr float kFingertip = 48;  // pixels of a screen 720 high
  return Distance(a, b) < kFingertip * Screen::Size().y / 720;
}
std::vector<Vec2> Interface::FingersOn(const Object& object) {
  std::vector<Vec2> places;
  for (const Press& press : presses)
    if (press.dragger.get() == &object) places.push_back(press.told.screen);
  return places;
}
bool Interface::IsUnderPointer(const Object& object) {
  Ref<Object> met = HitTest(Input::Pointer()).Met();
  while (met && met.get() != &object) met = met->Parent();
  return bool(met);
}
