#include "engine/physics/physics_world.h"
#include "figures.h"

namespace {
Vec2 placeOf(int crate) {
  return {-24 + static_cast<float>(crate % 25) * 2 + static_cast<float>(crate / 25 % 2) * 0.3f,
          1 + static_cast<float>(crate / 25) * 1.1f};
}

void addToGame(Vec2 at, Vec2 size, bool falls) {
  const Ref<Object> object = Object::Make("Crate");
  object->SetPosition(at);
  object->Add<BoxCollider>()->Size = size;
  if (falls) object->Add<Body>()->AngularDrag = 0;
}

void addBare(b2World& world, Vec2 at, Vec2 size, bool falls) {
  b2BodyDef def;
  def.type = falls ? b2_dynamicBody : b2_staticBody;
  def.position = ToB2(at);
  b2PolygonShape box;
  box.SetAsBox(size.x / 2, size.y / 2);
  b2FixtureDef fixture;
  fixture.shape = &box;
  fixture.density = 1;
  fixture.friction = 0.4f;
  world.CreateBody(&def)->CreateFixture(&fixture);
}

// 500 crates that fall onto each other between two walls, as the game has them and in bare Box2D.
double timesBareBox2D() {
  PhysicsWorld& game = PhysicsWorld::Get();
  b2World bare(b2Vec2(0, -9.81f));
  auto add = [&](Vec2 at, Vec2 size, bool falls) {
    addToGame(at, size, falls);
    addBare(bare, at, size, falls);
  };
  add({0, -1}, {120, 2}, false);
  for (float x : {-30.0f, 30.0f}) add({x, 10}, {2, 40}, false);
  for (int i = 0; i < 500; ++i) add(placeOf(i), {1, 1}, true);
  game.Box().SetAllowSleeping(false);
  bare.SetAllowSleeping(false);

  auto step = [&] { game.Step(); };
  auto bareStep = [&] { bare.Step(0.02f, 8, 3); };
  for (int i = 0; i < 300; ++i) step(), bareStep();
  return bench::TimesBare(step, bareStep);
}

const bool added =
    bench::Measure{"a physics step with 500 bodies, against bare Box2D", "times", timesBareBox2D, 1.3}.Add();
}  // namespace
