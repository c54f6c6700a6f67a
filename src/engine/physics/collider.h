#pragma once
#include "engine/objects/component.h"

class Body;

// A shape that others touch. It belongs to the nearest Body on its object or above; without one it stands still.
class Collider : public Component {
 public:
  bool IsTrigger = false;    // is touched, but holds nothing up
  float Friction = 0.4f, Bounce = 0, Density = 1;

  Ref<Body> AttachedBody() const;
  Box Bounds() const;  // in the world
  bool Contains(Vec2 worldPoint) const;
  bool Touches(Ref<Collider> other) const;
  bool TouchesLayer(int layer) const;

  void enabled() override;
  void disabled() override;

 protected:
  Collider() = default;

 private:
  friend class PhysicsWorld;
};
class BoxCollider : public Collider {
 public:
  Vec2 Offset, Size{1, 1};
};
class CircleCollider : public Collider {
 public:
  Vec2 Offset;
  float Radius = 0.5f;
};
class CapsuleCollider : public Collider {  // upright; slides over the seams of the ground
 public:
  Vec2 Offset;
  Vec2 Size{0.5f, 1};
};
// Any outline without crossings, convex or not, as one closed solid.
class PolygonCollider : public Collider {
 public:
  std::vector<Vec2> Points;
};

// Two colliders that meet, as one of the two sides sees it. Both the collider's object and its body's object are told.
struct Touch {
  Ref<Collider> Mine, Other;
  Ref<Object> OtherObject;  // the other collider's
  bool IsTrigger = false;   // one of the two is a trigger
  Vec2 Point, Normal;       // the normal points to me; both zero for triggers
  Vec2 RelativeVelocity;
};
