#include "engine/physics/physics_world.h"
#include "engine/time/frame.h"
#include "figures.h"

using bench::Figure;

// 500 crates that fall onto each other between two walls, once as the game has them and once in bare Box2D.
namespace {

constexpr int kBodies = 500;

Vec2 PlaceOf(int crate) {
  return {-24 + static_cast<float>(crate % 25) * 2 + static_cast<float>(crate / 25 % 2) * 0.3f,
          1 + static_cast<float>(crate / 25) * 1.1f};
}
struct Wall {
  Vec2 at, size;
};
constexpr Wall kWalls[]{{{0, -1}, {120, 2}}, {{-30, 10}, {2, 40}}, {{30, 10}, {2, 40}}};

void Physics500Bodies(benchmark::State& state) {
  auto add = [](Vec2 at, Vec2 size) {
    Ref<Object> object = Object::Make("Crate");
    object->SetPosition(at);
    object->Add<BoxCollider>()->Size = size;
    return object;
  };
  for (const Wall& wall : kWalls) add(wall.at, wall.size);
  for (int i = 0; i < kBodies; ++i) add(PlaceOf(i), {1, 1})->Add<Body>()->AngularDrag = 0;
  PhysicsWorld& world = PhysicsWorld::Get();
  world.Box().SetAllowSleeping(false);
  for (int i = 0; i < 300; ++i) world.Step();
  for (auto _ : state) world.Step();
  Frame::Stop();
}
BENCHMARK(Physics500Bodies)->Unit(benchmark::kMicrosecond)->Iterations(1000);

void Physics500BodiesBare(benchmark::State& state) {
  b2World world(b2Vec2(0, -9.81f));
  world.SetAllowSleeping(false);
  auto add = [&](Vec2 at, Vec2 size, b2BodyType type) {
    b2BodyDef def;
    def.type = type;
    def.position = ToB2(at);
    b2PolygonShape box;
    box.SetAsBox(size.x / 2, size.y / 2);
    b2FixtureDef fixture;
    fixture.shape = &box;
    fixture.density = 1;
    fixture.friction = 0.4f;
    world.CreateBody(&def)->CreateFixture(&fixture);
  };
  for (const Wall& wall : kWalls) add(wall.at, wall.size, b2_staticBody);
  for (int i = 0; i < kBodies; ++i) add(PlaceOf(i), {1, 1}, b2_dynamicBody);
  for (int i = 0; i < 300; ++i) world.Step(0.02f, 8, 3);
  for (auto _ : state) world.Step(0.02f, 8, 3);
}
BENCHMARK(Physics500BodiesBare)->Unit(benchmark::kMicrosecond)->Iterations(1000);

const bool added = Figure{.name = "a physics step with 500 bodies, against bare Box2D",
                          .timing = "Physics500Bodies",
                          .baseline = "Physics500BodiesBare",
                          .mostTimes = 1.2}
                       .Add();

}  // namespace
