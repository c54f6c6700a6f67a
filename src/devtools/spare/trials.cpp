#include "devtools/spare/trials.h"

#include "core/ext/debug_gui.h"
#include "engine/base/log.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/net/web.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"

DESCRIBE(AtMousePosition, Component) { FIELDS(Rig, Offset) }
DESCRIBE(CheckUnderGrounder, Component) {}
DESCRIBE(DestroyTest, Component) { FIELDS(Spawner) }
DESCRIBE(LoadTextFromGG, Component) { FIELDS(Address) }
DESCRIBE(SampleControl, Component) { FIELDS(Up, Down, Rest, Speed) }
DESCRIBE(Tester2DCamera, Component) { FIELDS(Speed) }
DESCRIBE(Keyboard, Component) { FIELDS(Speed) }
DESCRIBE(ColliderCheck, Component) {}

static float keysWay(std::string_view less, std::string_view more) {
  return static_cast<float>(Input::IsKeyHeld(more) - Input::IsKeyHeld(less));
}

static void glide(Object& thing, Vec3 velocity) { thing.SetPosition(thing.Position() + velocity * Clock::FrameTime()); }

void AtMousePosition::enabled() {
  if (!Rig) Rig = Get<Body>();
}

void AtMousePosition::frame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return Log::Info("<color=red>Don't</color> Have <color=yellow>Main Camera</color>");
  positionGo = camera->ToWorld(Input::Pointer());
  if (Rig) Rig->MoveTo((positionGo + Offset).xy());
}

void CheckUnderGrounder::created() {
  const Vec2 here = object().Position().xy();
  DebugGUI::DrawLine(here, here - Vec2(0, 3), Colors::Red, 0.1f, 30);
}

void DestroyTest::disabled() {
  Log::Info("<color=yellow>On Disable</color> ", object().Name());
  RunLasting(spawnDelay(0.5f, Spawner, object().Position(), object().Name()));
}

void DestroyTest::destroyed() { Log::Info("<color=red>On Destroy</color> ", object().Name()); }

Routine DestroyTest::spawnDelay(float sec, Ref<Object> original, Vec3 place, std::string name) {
  co_await Seconds(sec);
  if (original) Object::Copy(original, place, 0);
  Log::Info("<color=red>Destroy</color> ", name);
}

Routine LoadTextFromGG::fetch() {
  const Answer<WebAnswer> asked = Web::Get(Address);
  const WebAnswer page = co_await asked;
  Log::Info(page.ok ? page.body : Str("<color=red>", page.error, "</color>"));
}

void SampleControl::frame() {
  glide(object(), {0, keysWay(Down, Up) * Speed});
  if (Input::IsKeyHeld(Rest)) object().SetPosition(StartPosition);
}

void Tester2DCamera::frame() {
  glide(object(), Vec3(Input::Axis("Horizontal"), Input::Axis("Vertical"), keysWay("Q", "E")) * Speed);
}

void Keyboard::frame() { glide(object(), Vec3(keysWay("A", "D"), keysWay("S", "W")) * Speed); }

void ColliderCheck::frame() {
  const std::vector<Ref<Collider>> here = Physics::At(object().Position().xy());
  if (here.empty() || &here.front()->object() == &object() || here.front()->object().Layer() != kGroundLayer) return;
  Log::Info(object().Name(), "<color=red> is inside 2D</color> ", here.front()->object().Name(),
            " <color=red>Must Remove!!!</color>");
  object().Destroy();
}
