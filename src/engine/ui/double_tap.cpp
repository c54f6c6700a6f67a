#include "engine/ui/double_tap.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/way_back.h"

namespace {
// The last tap that wasn't refused, and what the player saw when it began.
struct Tap {
  DoubleTap::Touchdown down;  // of this tap, or of a refused one after it
  double until = 0;           // what begins there before this moment repeats it
  Ref<Object> target;         // what it pressed
  std::vector<Ref<Control>> controls;
  Ref<WayBack> window;  // the topmost one
  bool wasOnWindow = false, wasInTalk = false;

  bool IsRepeatedAt(Vec2 screen, double longer = 0) const {
    return Clock::RealNow() < until + longer && DoubleTap::IsSameSpot(screen, down.screen);
  }
} lastTap;

// A page of talk has a way back without being a button.
bool isPage(const Object& element) { return element.Get<WayBack>() && !element.Get<Control>(); }

bool isTappedOnAndOn(const Object& element) { return element.Get<PadButton>() || isPage(element); }

// On a page of talk, or on an answer that lies there.
bool isInTalk(const Object& element) {
  const Ref<WayBack> page = element.GetUpward<WayBack>();
  return page && isPage(page->object()) && HitTest::Taker(page->object(), Wants::Press, {}) == Ref(page->object());
}

// One of several answers: each waits another half second, so that it can be read.
bool isChoice(const Object& element) { return isInTalk(element) && element.Parent()->Children().size() > 1; }

void beginPause(const DoubleTap::Touchdown& tap) {
  lastTap.down = tap;
  lastTap.until = Clock::RealNow() + DoubleTap::kSeconds;
}
}  // namespace

bool DoubleTap::IsSameSpot(Vec2 a, Vec2 b) {
  constexpr float kFingertip = 48;  // pixels of a screen 720 high
  return Distance(a, b) < kFingertip * Screen::Size().y / 720;
}

bool DoubleTap::IsSecond(double& tappedAt) {
  return Clock::RealNow() - std::exchange(tappedAt, Clock::RealNow()) < kSeconds;
}

bool DoubleTap::HasClosedWindow(Vec2 screen) {
  const bool hasGone = lastTap.wasOnWindow && !(lastTap.window && lastTap.window->IsActiveAndEnabled());
  return hasGone && lastTap.IsRepeatedAt(screen);
}

bool DoubleTap::HasBrought(const Object& element, Vec2 screen) {
  if (isTappedOnAndOn(element) || lastTap.target.get() == &element) return false;
  const Ref<Control> control = element.Get<Control>();
  const bool wasThere = !control || std::ranges::find(lastTap.controls, control) != lastTap.controls.end();
  return HasClosedWindow(screen) || (!wasThere && lastTap.IsRepeatedAt(screen, isChoice(element) ? kSeconds : 0));
}

bool DoubleTap::Refuses(const Ref<Object>& target, const Touchdown& tap) {
  NoteClosedWindow();
  const bool hasClosed = HasClosedWindow(tap.screen);
  if (!(target ? HasBrought(*target, tap.screen) : hasClosed)) return false;
  // What has come within the same window, or the same talk, only waits until the half second is over that runs already:
  // players go through lists and talks quickly.
  const bool hasWindowChanged = hasClosed || WayBack::Topmost() != lastTap.window;
  if (hasWindowChanged && !(lastTap.wasInTalk && target && isInTalk(*target))) beginPause(tap);
  return true;
}

void DoubleTap::Remember(const Ref<Object>& target, const Touchdown& tap) {
  const bool isPressable = target && (target->Get<Control>() || isTappedOnAndOn(*target));
  // Whoever misses at first, and goes on tapping, still hasn't seen what has come since the first tap.
  const bool missesAgain = lastTap.IsRepeatedAt(tap.screen) && !isPressable;
  if (!missesAgain) {
    const Ref<WayBack> window = WayBack::Topmost();
    lastTap = {.target = target,
               .controls = Find::All<Control>(),
               .window = window,
               .wasOnWindow = window && target,
               .wasInTalk = target && isInTalk(*target)};
  }
  beginPause(tap);
}

void DoubleTap::Forget(const Touchdown& tap) {
  if (tap.time == lastTap.down.time) lastTap = {};
}

void DoubleTap::Lift(const Touchdown& tap) {
  if (tap.time == lastTap.down.time) beginPause(tap);
}

void DoubleTap::NoteClosedWindow() {
  if (!lastTap.window || lastTap.window->IsActiveAndEnabled()) return;
  lastTap.window = {};
  if (lastTap.target && !lastTap.target->IsActive()) lastTap.target = {};
}

void DoubleTap::Reset() { lastTap = {}; }
