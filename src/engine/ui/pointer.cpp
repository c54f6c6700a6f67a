#include "engine/ui/pointer.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/input/events.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"
#include "engine/ui/controls.h"
#include "engine/ui/double_tap.h"
#include "engine/ui/fades_for_keys.h"
#include "engine/ui/hit_test.h"

namespace {
constexpr double kTap = 0.15;  // seconds; no tap lasts longer
constexpr float kSlack = 14;   // pixels of a screen 720 high that a finger may stray without drawing along

// A finger on the interface.
struct Press {
  PointerPress told;
  Ref<Object> target;   // hears of the press and the click
  Ref<Object> dragger;  // hears of the way
  DoubleTap::Touchdown down;
  bool isDragging = false;
  bool isRefused = false;  // as the second half of a double tap
};
std::vector<Press> presses;
std::vector<Ref<Object>> hovered;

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

// What has faded because one plays by keys lets touches through to the world.
Ref<Object> elementAt(Vec2 screen) {
  const Ref<Object> met = HitTest(screen).Met();
  const bool isFaded = met && met->GetUpward<FadesForKeys>() && Input::PlayedWith() != Input::Means::Finger;
  return isFaded ? nullptr : met;
}

void begin(const Input::Finger& finger) {
  const Ref<Object> met = finger.overInterface ? elementAt(finger.position) : nullptr;
  Press press;
  press.told = {finger.id, finger.position, {}};
  press.target = HitTest::Taker(met, Wants::Press, finger.position);
  press.dragger = HitTest::Taker(met, Wants::Drag, finger.position);
  press.down = {finger.position, Clock::RealNow()};
  press.isDragging = press.dragger && press.dragger == press.target;  // sliders and sticks follow at once
  press.isRefused = DoubleTap::Refuses(press.target, press.down);
  if (press.isRefused)
    press.target = press.dragger = {};
  else if (!press.isDragging && !(press.target && press.target->Get<PadButton>()))  // these open nothing
    DoubleTap::Remember(press.target, press.down);
  presses.push_back(press);
  TextField::LeaveFor(press.target);
  tell(press.target, &Component::pointerPressed, press.told);
}

// A thumb that stays where the stick is means to walk, though it came before the stick: while a place opened, or to
// give an answer that lay there.
void takeUpStick(Press& press) {
  if (press.target || press.dragger || Clock::RealNow() - press.down.time < kTap) return;
  const Vec2 from = press.down.screen;
  const Ref<Object> taker = HitTest::Taker(HitTest(from).Met(), Wants::Press, from);
  if (!taker || !taker->Get<Joystick>()) return;
  press.target = press.dragger = taker;
  press.isDragging = true;
  tell(taker, &Component::pointerPressed, PointerPress{press.told.finger, from, {}});
}

// Presses are known by their finger: what is told may begin and end others.
Press* pressOf(int finger) {
  auto found = std::ranges::find_if(presses, [&](const Press& p) { return p.told.finger == finger; });
  return found == presses.end() ? nullptr : &*found;
}

// The finger draws a list along: what it had pressed is let go, without a click.
void beginDragging(Press& press) {
  press.isDragging = true;
  DoubleTap::Forget(press.down);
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
  // A finger that rests while another one draws or zooms the same thing has pressed nothing either.
  const auto drawsIt = [&](const Press& other) {
    return other.isDragging && other.dragger == press->dragger && other.told.moved != Vec2();
  };
  const bool isDrawn = Distance(press->down.screen, finger.position) > slack || std::ranges::any_of(presses, drawsIt);
  if (press->dragger && !press->isDragging && isDrawn) beginDragging(*press);
  press = pressOf(finger.id);
  if (press && press->isDragging) tell(press->dragger, &Component::pointerDragged, PointerPress(press->told));
}

void end(int finger, bool mayClick) {
  Press* found = pressOf(finger);
  if (!found) return;
  Press press = *found;
  presses.erase(presses.begin() + (found - presses.data()));
  DoubleTap::Lift(press.down);
  // Asked before the release is told: that may already change the screen.
  bool clicks = mayClick && press.target &&
                HitTest::Taker(HitTest(press.told.screen).Met(), Wants::Press, press.told.screen) == press.target;
  tell(press.target, &Component::pointerReleased, press.told);
  if (press.dragger != press.target && press.isDragging) tell(press.dragger, &Component::pointerReleased, press.told);
  if (clicks) tell(press.target, &Component::pointerClicked, press.told);
  DoubleTap::NoteClosedWindow();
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
    const Press idle{.told = press.told, .down = press.down};
    end(press.told.finger, false), i = 0;
    presses.push_back(idle);
  }
}

// Tells elements when the pointer comes over them and when it leaves. After a tap it stays where that was.
void hover() {
  static Vec2 last, tapped;
  Vec2 pointer = Input::Pointer();
  for (const Input::Finger& finger : Input::Touches()) {
    const Press* press = pressOf(finger.id);
    const bool hasTapped = finger.phase == Input::Phase::Ended || (press && press->isRefused);
    tapped = hasTapped ? finger.position : Vec2(-1, -1);
  }
  bool isStill = pointer == last && Input::Touches().empty();
  if (isStill && Clock::Frame() % 8 != 0) return;  // something may still have moved below it
  last = pointer;

  std::vector<Ref<Object>> now;
  for (Ref<Object> object = HitTest(pointer).Met(); object; object = object->Parent()) now.push_back(object);
  auto isIn = [](const std::vector<Ref<Object>>& list, const Ref<Object>& object) {
    return std::ranges::find(list, object) != list.end();
  };
  // What a tap has brought there wasn't meant: it isn't to explain itself.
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
    DoubleTap::Reset();
  };
  return part;
}());
}  // namespace

bool Interface::Catches(Vec2 screen) { return DoubleTap::HasClosedWindow(screen) || elementAt(screen); }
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
