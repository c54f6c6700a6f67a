#include "engine/physics/physics.h"

#include <algorithm>

#include "engine/physics/physics_world.h"

static bool onLayers(const b2Fixture& fixture, Layers layers) {
  return layers.Has(PhysicsWorld::Built(*PieceOf(fixture).collider).layer & 31);
}
static bool isOlder(const Ref<Collider>& a, const Ref<Collider>& b) {
  return PhysicsWorld::Age(*a) < PhysicsWorld::Age(*b);
}

// --- overlaps

// Every collider of these layers near the box that passes the test, oldest first.
template <class Test>
static std::vector<Ref<Collider>> findIn(const b2AABB& box, Layers layers, const Test& test) {
  struct Found : b2QueryCallback {
    Layers layers;
    const Test* test;
    std::vector<Ref<Collider>> all;
    bool ReportFixture(b2Fixture* fixture) override {
      if (onLayers(*fixture, layers) && (*test)(*fixture)) all.push_back(PieceOf(*fixture).collider);
      return true;
    }
  } found;
  found.layers = layers;
  found.test = &test;
  if (!box.IsValid()) return {};
  PhysicsWorld& world = PhysicsWorld::Get();
  world.Settle();
  world.Box().QueryAABB(&found, box);
  std::ranges::sort(found.all, isOlder);
  found.all.erase(std::unique(found.all.begin(), found.all.end()), found.all.end());
  return std::move(found.all);
}

static std::vector<Ref<Collider>> findTouching(const b2Shape& shape, const b2Transform& place, Layers layers) {
  b2AABB box;
  shape.ComputeAABB(&box, place, 0);
  return findIn(box, layers, [&](const b2Fixture& fixture) {
    return b2TestOverlap(&shape, 0, fixture.GetShape(), 0, place, fixture.GetBody()->GetTransform());
  });
}

std::vector<Ref<Collider>> Physics::InCircle(Vec2 center, float radius, Layers layers) {
  if (radius <= 0) return At(center, layers);
  b2CircleShape circle;
  circle.m_radius = radius;
  return findTouching(circle, b2Transform(ToB2(center), b2Rot(0)), layers);
}

std::vector<Ref<Collider>> Physics::InBox(Vec2 center, Vec2 size, float rotation, Layers layers) {
  b2PolygonShape box;
  box.SetAsBox(std::max(std::abs(size.x) / 2, b2_linearSlop), std::max(std::abs(size.y) / 2, b2_linearSlop));
  box.m_radius = 0;
  return findTouching(box, b2Transform(ToB2(center), b2Rot(rotation * kRadians)), layers);
}

std::vector<Ref<Collider>> Physics::At(Vec2 point, Layers layers) {
  return findIn({ToB2(point), ToB2(point)}, layers,
                [&](const b2Fixture& fixture) { return fixture.TestPoint(ToB2(point)); });
}

// --- rays

// Where a ray that starts inside a collider had entered it: the outer side that lies behind the start. A collider may
// be made of several pieces; the sides between them don't count.
static Vec2 normalBehind(const Collider& collider, Vec2 from, Vec2 direction) {
  Vec2 normal;
  Vec2 at = from;
  for (int i = 0; i < 32; ++i) {
    const auto& pieces = PhysicsWorld::Built(collider).pieces;
    auto holds = [&](const auto& piece) { return piece->fixture->TestPoint(ToB2(at)); };
    auto piece = std::ranges::find_if(pieces, holds);
    if (piece == pieces.end()) break;
    b2AABB box = (*piece)->fixture->GetAABB(0);
    float far = (box.upperBound - box.lowerBound).Length() + 1;
    b2RayCastInput input{ToB2(at - direction * far), ToB2(at), 1};
    b2RayCastOutput output;
    if (!(*piece)->fixture->RayCast(&output, input, 0)) break;
    normal = FromB2(output.normal);
    at = at - direction * (far * (1 - output.fraction) + 0.002f);
  }
  return normal;
}

// Box2D reports nothing for a shape that holds the start of a ray; people stand with their place at their feet, on or
// in the ground. So what holds the start comes first, at distance 0.
static std::vector<RayHit> hitsAtStart(Vec2 from, Vec2 direction, Layers layers) {
  std::vector<RayHit> hits;
  for (const Ref<Collider>& collider : Physics::At(from, layers))
    hits.push_back({from, normalBehind(*collider, from, direction), 0, collider, collider->object()});
  return hits;
}

// A long ray is only as exact as its length allows: the hit is cast again from nearby.
static RayHit exactHit(b2Fixture& fixture, Vec2 from, Vec2 direction, float distance, b2Vec2 normal) {
  float near = std::max(0.0f, distance - 1);
  b2RayCastInput input{ToB2(from + direction * near), ToB2(from + direction * (near + 2)), 1};
  b2RayCastOutput output;
  if (distance > 10 && fixture.RayCast(&output, input, 0)) {
    distance = near + 2 * output.fraction;
    normal = output.normal;
  }
  Collider& collider = *PieceOf(fixture).collider;
  return {from + direction * distance, FromB2(normal), distance, collider, collider.object()};
}

struct RayFound : b2RayCastCallback {
  Vec2 from, direction;
  float length;
  Layers layers;
  bool onlyFirst;
  std::vector<RayHit> hits;
  float ReportFixture(b2Fixture* fixture, const b2Vec2&, const b2Vec2& normal, float fraction) override {
    if (!onLayers(*fixture, layers)) return -1;
    hits.push_back(exactHit(*fixture, from, direction, fraction * length, normal));
    return onlyFirst ? fraction : 1;
  }
};

static std::vector<RayHit> Cast(Vec2 from, Vec2 direction, float length, Layers layers, bool onlyFirst) {
  if (!IsSound(from) || !IsSound(direction) || std::isnan(length)) return {};
  if (direction == Vec2{}) {
    direction = {0, -1};
    length = 0;
  }
  direction = direction.Normalized();
  std::vector<RayHit> hits = hitsAtStart(from, direction, layers);
  length = std::min(length, Physics::kEndless);
  Vec2 to = from + direction * length;
  if (length <= 0 || to == from || (onlyFirst && !hits.empty())) return hits;
  RayFound found;
  found.from = from;
  found.direction = direction;
  found.length = length;
  found.layers = layers;
  found.onlyFirst = onlyFirst;
  PhysicsWorld::Get().Box().RayCast(&found, ToB2(from), ToB2(to));
  std::ranges::sort(found.hits, [](const RayHit& a, const RayHit& b) {
    return a.Distance != b.Distance ? a.Distance < b.Distance : isOlder(a.Hit, b.Hit);
  });
  // Once each: a collider may be made of several pieces.
  for (const RayHit& hit : found.hits)
    if (std::ranges::none_of(hits, [&](const RayHit& known) { return known.Hit == hit.Hit; })) hits.push_back(hit);
  return hits;
}

std::optional<RayHit> Physics::Ray(Vec2 from, Vec2 direction, float length, Layers layers) {
  std::vector<RayHit> hits = Cast(from, direction, length, layers, true);
  return hits.empty() ? std::nullopt : std::optional<RayHit>(hits.front());
}
std::vector<RayHit> Physics::RayAll(Vec2 from, Vec2 direction, float length, Layers layers) {
  return Cast(from, direction, length, layers, false);
}

// --- settings

Vec2 Physics::Gravity() { return FromB2(PhysicsWorld::Get().Box().GetGravity()); }
void Physics::SetLayersMeet(int a, int b, bool meet) { PhysicsWorld::Get().SetLayersMeet(a, b, meet); }
