#include "engine/physics/seams.h"

#include "engine/physics/physics_world.h"

static constexpr float kFlush = 0.03f;  // steps lower than this are no steps; more than the skins of two shapes

static bool isGround(const b2Fixture& fixture) {
  return !fixture.IsSensor() && fixture.GetType() == b2Shape::e_polygon && SolidOf(*fixture.GetBody()).StandsStill();
}

// From the polygon to the point; below 0 inside it.
static float distanceTo(const b2Fixture& fixture, b2Vec2 point) {
  const auto& polygon = static_cast<const b2PolygonShape&>(*fixture.GetShape());
  b2Vec2 p = b2MulT(fixture.GetBody()->GetTransform(), point);
  float inside = -b2_maxFloat;
  float outside = b2_maxFloat;
  for (int i = 0; i < polygon.m_count; ++i) {
    b2Vec2 from = polygon.m_vertices[i], way = polygon.m_vertices[(i + 1) % polygon.m_count] - from;
    float above = b2Dot(polygon.m_normals[i], p - from);
    inside = b2Max(inside, above);
    if (above <= 0) continue;
    float along = b2Clamp(b2Dot(p - from, way) / way.LengthSquared(), 0.0f, 1.0f);
    outside = b2Min(outside, (p - from - along * way).Length());
  }
  return inside <= 0 ? inside : outside;
}

static const std::vector<const b2Fixture*>& neighboursOf(const b2Fixture& ground) {
  PhysicsWorld& world = PhysicsWorld::Get();
  Piece& piece = PieceOf(ground);
  if (piece.seenGround == world.GroundChanges()) return piece.neighbours;
  piece.seenGround = world.GroundChanges();
  struct Found : b2QueryCallback {
    const b2Fixture* mine;
    std::vector<const b2Fixture*>* into;
    bool ReportFixture(b2Fixture* other) override {
      if (other != mine && isGround(*other) &&
          PhysicsWorld::Built(*PieceOf(*other).collider).layer == PhysicsWorld::Built(*PieceOf(*mine).collider).layer)
        into->push_back(other);
      return true;
    }
  } found;
  found.mine = &ground;
  found.into = &piece.neighbours;
  piece.neighbours.clear();
  b2AABB box;
  ground.GetShape()->ComputeAABB(&box, ground.GetBody()->GetTransform(), 0);
  world.Box().QueryAABB(&found, box);
  return piece.neighbours;
}

// A round shape belongs to the piece that is nearest to its middle. The others only meet it with a corner that lies in
// the surface of that piece.
static bool isHiddenFromRound(b2Vec2 middle, b2Vec2 normal, float distance,
                              const std::vector<const b2Fixture*>& neighbours) {
  b2Vec2 nearest = middle - distance * normal;
  for (const b2Fixture* other : neighbours)
    if (distanceTo(*other, nearest) <= kFlush && distanceTo(*other, middle) < distance - 0.0002f) return true;
  return false;
}

// Any other shape can't have got between two pieces: where the space before a side is filled, nothing touches that
// side.
static bool isHiddenFromFlat(const b2Vec2* points, int count, b2Vec2 normal,
                             const std::vector<const b2Fixture*>& neighbours) {
  for (int i = 0; i < count; ++i) {
    b2Vec2 before = points[i] + 2 * kFlush * normal;
    bool filled = false;
    for (const b2Fixture* other : neighbours) filled = filled || distanceTo(*other, before) <= kFlush;
    if (!filled) return false;
  }
  return true;
}

bool Seams::IsHidden(b2Contact& contact) {
  const b2Fixture *ground = contact.GetFixtureA(), *mover = contact.GetFixtureB();
  bool groundIsA = isGround(*ground);
  if (!groundIsA) std::swap(ground, mover);
  int count = contact.GetManifold()->pointCount;
  if (count == 0 || !isGround(*ground)) return false;
  const auto& neighbours = neighboursOf(*ground);
  if (neighbours.empty()) return false;

  b2WorldManifold manifold;
  contact.GetWorldManifold(&manifold);
  b2Vec2 normal = groundIsA ? manifold.normal : -manifold.normal;
  if (mover->GetType() != b2Shape::e_circle) return isHiddenFromFlat(manifold.points, count, normal, neighbours);
  const auto& circle = static_cast<const b2CircleShape&>(*mover->GetShape());
  b2Vec2 middle = b2Mul(mover->GetBody()->GetTransform(), circle.m_p);
  float distance = manifold.separations[0] + circle.m_radius + ground->GetShape()->m_radius;
  return isHiddenFromRound(middle, normal, distance, neighbours);
}
