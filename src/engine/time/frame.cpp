#include "engine/time/frame.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/app.h"
#include "engine/data/scene_changes.h"
#include "engine/objects/world.h"
#include "engine/time/clock.h"
#include "engine/time/clock_steps.h"
#include "engine/time/engine_part.h"
#include "engine/time/scheduler.h"

static std::vector<EnginePart>& Parts() {
  static std::vector<EnginePart> parts;
  return parts;
}
static double physicsDue = 0;

bool EnginePart::Add(const EnginePart& part) {
  Parts().insert(std::ranges::upper_bound(Parts(), part.place, {}, &EnginePart::place), part);
  return true;
}

static void tell(void (*EnginePart::*step)()) {
  for (const EnginePart& part : Parts())
    if (part.*step) (part.*step)();
}

static void runPhysics() {
  physicsDue += static_cast<double>(Clock::FrameTime());
  while (physicsDue >= static_cast<double>(Clock::kPhysicsStep) - 1e-9) {
    physicsDue -= static_cast<double>(Clock::kPhysicsStep);
    ClockSteps::InPhysics(true);
    World::Get().RunPass(Step::PhysicsStep);
    tell(&EnginePart::physics);
    ClockSteps::InPhysics(false);
  }
}

static bool canDraw = false, isPictureWanted = false, waitsForAll = false;
bool Frame::WaitsForAll() { return waitsForAll; }
void Frame::WantPicture() { isPictureWanted = canDraw; }

void Frame::Run(bool draw) {
  World& world = World::Get();
  ClockSteps::BeginFrame();
  tell(&EnginePart::input);
  world.RunStarts();
  SceneChanges::Started();
  runPhysics();
  world.RunPass(Step::Frame);
  Scheduler::Get().RunDue();
  world.RunPass(Step::LateFrame);
  world.RunRemovals();
  world.RunFirstSteps();
  tell(&EnginePart::beforeDrawing);
  if (std::exchange(isPictureWanted, false) || draw) tell(&EnginePart::draw);
  Scheduler::Get().RunFrameEnd();
  world.RunRemovals();
  if (SceneChanges::RunPending()) tell(&EnginePart::sceneGone);
  tell(&EnginePart::frameEnd);
}

void Frame::RunRoutines() {
  ClockSteps::BeginFrame();
  for (const EnginePart& part : Parts())
    if (part.place == PartPlace::Web) part.input();
  Scheduler::Get().RunDue();
}

bool Frame::Start(const StartOptions& options) {
  canDraw = options.draws;
  waitsForAll = options.waits;
  for (const EnginePart& part : Parts())
    if (part.start && !part.start(options)) return false;
  return true;
}

void Frame::Stop() {
  Scheduler::Get().StopAll();
  SceneChanges::Reset();
  tell(&EnginePart::sceneGone);
  for (size_t i = Parts().size(); i-- > 0;)
    if (Parts()[i].stop) Parts()[i].stop();
  physicsDue = 0;
  ClockSteps::Reset();
}
