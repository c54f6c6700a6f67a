#include "core/behaviours/timed.h"

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/scene_loader.h"
#include "engine/time/clock.h"

DESCRIBE(DelayEnable, Component) { FIELDS(Delay, Enable, Objects) }
DESCRIBE(DelayShow, Component) { FIELDS(ObjectShow, Show, DelayTime) }
DESCRIBE(DisableDelay, Component) {
  FIELDS(TimeDelay)
  METHODS(Restart)
}
DESCRIBE(EnableDelay, Component) {
  FIELDS(Enabled, Delay, ButtonGUI)
  METHODS(Refresh)
}
DESCRIBE(DestroyDelay, Component) { FIELDS(Time, HasFX, DestryFX) }

namespace {
// Counts the frame's time until the limit is reached.
bool waitOut(float& counter, float limit) {
  if (counter >= limit) return true;
  counter += Clock::FrameTime();
  return false;
}
}  // namespace

void DelayEnable::started() {
  if (Objects.empty()) Objects = object().Children();
  show(!Enable);
}
void DelayEnable::frame() {
  if (waitOut(timeCounter_, Delay)) show(Enable);
}
void DelayEnable::show(bool on) { ShowAll(Objects, on); }

void DelayShow::started() {
  if (!Quorvel.sceneLoader || Quorvel.sceneLoader->PreviousScene != "boss") ::Show(ObjectShow, !Show);
}
void DelayShow::frame() {
  if (Clock::Now() >= timeTmp_ + 1) {
    ++TimeCount;
    timeTmp_ = Clock::Now();
  }
  if (TimeCount >= DelayTime) ::Show(ObjectShow, Show);
}

void DisableDelay::frame() {
  if (waitOut(timeCounter_, TimeDelay)) object().Hide();
}
void DisableDelay::Restart() {
  timeCounter_ = 0;
  object().Show();
}

void EnableDelay::enabled() {
  timeTmp_ = 0;
  Show(ButtonGUI, false);
}
void EnableDelay::frame() {
  if (Enabled && ButtonGUI && !ButtonGUI->IsShown() && waitOut(timeTmp_, Delay)) ButtonGUI->Show();
}
void EnableDelay::Refresh() {
  Enabled = true;
  enabled();
}

void DestroyDelay::started() { object().Destroy(Time); }
void DestroyDelay::disabled() {
  const Vec3 place = object().Position();
  if (HasFX) Quorvel.WarpingVFX(place);
  SpawnEffect(DestryFX, place, 3);
}
