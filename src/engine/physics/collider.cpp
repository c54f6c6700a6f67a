#include "engine/physics/collider.h"

#include "engine/physics/outline.h"
#include "engine/physics/physics_world.h"

DESCRIBE(Collider, Component) { FIELDS(IsTrigger, Friction, Bounce, Density) }
DESCRIBE(BoxCollider, Collider) { FIELDS(Offset, Size) }
DESCRIBE(CircleCollider, Collider) { FIELDS(Offset, Radius) }
DESCRIBE(CapsuleCollider, Collider) { FIELDS(Offset, Size) }
DESCRIBE(PolygonCollider, Collider) { FIELDS(Points) }

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::enabled() { PhysicsWorld::Get().Add(*this); }
void Collider::disabled() { PhysicsWorld::Get().Remove(*this); }

// --- questions; a hidden collider has no place in the physical world, so it touches nothing

static const std::vector<std::unique_ptr<Piece>>& piecesOf(const Collider& collider) {
  static const std::vector<std::unique_ptr<Piece>> none;
  PhysicsWorld::Get().Settle();
  return PhysicsWorld::IsBuilt(collider) ? PhysicsWorld::Built(collider).pieces : none;
}

Ref<Body> Collider::AttachedBody() const {
  PhysicsWorld::Get().Settle();
  return PhysicsWorld::IsBuilt(*this) ? built_->solid->mover : nullptr;
}

Box Collider::Bounds() const {
  b2AABB all{{b2_maxFloat, b2_maxFloat}, {-b2_maxFloat, -b2_maxFloat}};
  for (const auto& piece : piecesOf(*this)) {
    b2AABB box;
    const b2Shape& shape = *piece->fixture->GetShape();
    shape.ComputeAABB(&box, piece->fixture->GetBody()->GetTransform(), 0);
    if (shape.GetType() == b2Shape::e_polygon) {  // without the skin that Box2D gives it
      b2Vec2 skin(shape.m_radius, shape.m_radius);
      box.lowerBound += skin;
      box.upperBound -= skin;
    }
    all.Combine(box);
  }
  if (all.lowerBound.x > all.upperBound.x) return {object().Position().xy(), {}};
  return {FromB2(all.lowerBound), FromB2(all.upperBound - all.lowerBound)};
}

static bool overlap(const b2Fixture& a, const b2Fixture& b) {
  return b2TestOverlap(a.GetShape(), 0, b.GetShape(), 0, a.GetBody()->GetTransform(), b.GetBody()->GetTransform());
}

bool Collider::TouchesLayer(int layer) const {
  struct Found : b2QueryCallback {
    const b2Fixture* mine;
    int layer;
    bool found = false;
    bool ReportFixture(b2Fixture* other) override {
      found = other->GetBody() != mine->GetBody() && PhysicsWorld::Built(*PieceOf(*other).collider).layer == layer &&
              overlap(*mine, *other);
      return !found;
    }
  } found;
  found.layer = layer;
  for (const auto& piece : piecesOf(*this)) {
    found.mine = piece->fixture;
    b2AABB box;
    piece->fixture->GetShape()->ComputeAABB(&box, piece->fixture->GetBody()->GetTransform(), 0);
    PhysicsWorld::Get().Box().QueryAABB(&found, box);
    if (found.found) return true;
  }
  return false;
}

// --- forms

using Shapes = std::vector<std::unique_ptr<b2Shape>>;

// Box2D stops the program when a polygon has no area, which a collider squeezed by its scale may well have.
static void addPolygon(Shapes& shapes, const std::vector<Vec2>& corners) {
  b2Vec2 points[b2_maxPolygonVertices];
  int count = 0;
  float twice = 0;
  for (size_t i = 0; i < corners.size(); ++i) {
    Vec2 a = corners[i], b = corners[(i + 1) % corners.size()];
    twice += a.x * b.y - a.y * b.x;
    if (Distance(a, b) > b2_linearSlop && count < b2_maxPolygonVertices) points[count++] = ToB2(a);
  }
  if (count < 3 || !(std::abs(twice) >= 1e-4f)) return;
  auto polygon = std::make_unique<b2PolygonShape>();
  polygon->Set(points, count);
  shapes.push_back(std::move(polygon));
}

static void addCircle(Shapes& shapes, Vec2 center, float radius) {
  if (!(radius >= b2_linearSlop)) return;
  auto circle = std::make_unique<b2CircleShape>();
  circle->m_p = ToB2(center);
  circle->m_radius = radius;
  shapes.push_back(std::move(circle));
}

static void addRectangle(Shapes& shapes, const Object::Matrix& toBody, Vec2 center, Vec2 half) {
  addPolygon(shapes, {toBody.Apply(center - half), toBody.Apply(center + Vec2{half.x, -half.y}),
                      toBody.Apply(center + half), toBody.Apply(center + Vec2{-half.x, half.y})});
}

Collider::Form BoxCollider::form() const { return {{Offset.x, Offset.y, Size.x, Size.y}}; }
Shapes BoxCollider::shapes(const Object::Matrix& toBody) const {
  Shapes shapes;
  addRectangle(shapes, toBody, Offset, Size * 0.5f);
  return shapes;
}

Collider::Form CircleCollider::form() const { return {{Offset.x, Offset.y, Radius}}; }
Shapes CircleCollider::shapes(const Object::Matrix& toBody) const {
  Shapes shapes;
  float scale = std::max(toBody.ApplyDirection({1, 0}).Length(), toBody.ApplyDirection({0, 1}).Length());
  addCircle(shapes, toBody.Apply(Offset), Radius * scale);
  return shapes;
}

Collider::Form CapsuleCollider::form() const { return {{Offset.x, Offset.y, Size.x, Size.y}}; }
Shapes CapsuleCollider::shapes(const Object::Matrix& toBody) const {
  Shapes shapes;
  Vec2 scale{toBody.ApplyDirection({1, 0}).Length(), toBody.ApplyDirection({0, 1}).Length()};
  float radius = std::abs(Size.x) * scale.x / 2;
  float straight =
      scale.y > 0 ? std::max(0.0f, std::abs(Size.y) / 2 - radius / scale.y) : 0;  // from the middle to a round end
  if (straight * scale.y < b2_linearSlop) {
    addCircle(shapes, toBody.Apply(Offset), radius);
    return shapes;
  }
  addCircle(shapes, toBody.Apply(Offset - Vec2{0, straight}), radius);
  addCircle(shapes, toBody.Apply(Offset + Vec2{0, straight}), radius);
  // Without its corners: by them a body would hang on every edge that it falls past.
  const float half = std::abs(Size.x) / 2, cut = std::min(half, straight) / 2;
  std::vector<Vec2> middle;
  for (const Vec2 corner : {Vec2{half - cut, -straight}, Vec2{half, cut - straight}, Vec2{half, straight - cut},
                            Vec2{half - cut, straight}, Vec2{cut - half, straight}, Vec2{-half, straight - cut},
                            Vec2{-half, cut - straight}, Vec2{cut - half, -straight}})
    middle.push_back(toBody.Apply(Offset + corner));
  addPolygon(shapes, middle);
  return shapes;
}

Collider::Form PolygonCollider::form() const { return {{}, &Points}; }
Shapes PolygonCollider::shapes(const Object::Matrix& toBody) const {
  Shapes shapes;
  std::vector<Vec2> outline;
  for (Vec2 point : Points) outline.push_back(toBody.Apply(point));
  for (const std::vector<Vec2>& piece : ConvexPieces(std::move(outline))) addPolygon(shapes, piece);
  return shapes;
}
