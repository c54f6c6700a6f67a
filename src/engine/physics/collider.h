#pragma once
#include "engine/objects/component.h"

class Body;
class b2Shape;
struct BuiltCollider;

// A shape that others touch. It belongs to the nearest Body on its object or above; without one it stands still, or
// moves as the game moves its object. All fields can be changed at any time.
class Collider : public Component {
 public:
  bool IsTrigger = false;  // is touched, but holds nothing up
  float Friction = 0.4f, Bounce = 0, Density = 1;

  Ref<Body> AttachedBody() const;
  Box Bounds() const;  // in the world
  bool TouchesLayer(int layer) const;

  void enabled() override;
  void disabled() override;
  ~Collider() override;

 protected:
  Collider();

  // The form on the object: a few numbers that tell it apart from another, and the convex shapes that make it up once a
  // matrix has put it into the space of its body.
  struct Form {
    float numbers[4]{};
    const std::vector<Vec2>* points = nullptr;
  };
  virtual Form form() const = 0;
  virtual std::vector<std::unique_ptr<b2Shape>> shapes(const Object::Matrix& toBody) const = 0;

 private:
  friend class PhysicsWorld;
  friend class TouchTable;
  std::unique_ptr<BuiltCollider> built_;  // what of it stands in the physical world
};
class BoxCollider : public Collider {
 public:
  Vec2 Offset, Size{1, 1};

 protected:
  Form form() const override;
  std::vector<std::unique_ptr<b2Shape>> shapes(const Object::Matrix& toBody) const override;
};
class CircleCollider : public Collider {
 public:
  Vec2 Offset;
  float Radius = 0.5f;

 protected:
  Form form() const override;
  std::vector<std::unique_ptr<b2Shape>> shapes(const Object::Matrix& toBody) const override;
};
class CapsuleCollider : public Collider {  // upright, with round ends
 public:
  Vec2 Offset;
  Vec2 Size{0.5f, 1};

 protected:
  Form form() const override;
  std::vector<std::unique_ptr<b2Shape>> shapes(const Object::Matrix& toBody) const override;
};
// Any outline without crossings, convex or not, as one closed solid.
class PolygonCollider : public Collider {
 public:
  std::vector<Vec2> Points;

 protected:
  Form form() const override;
  std::vector<std::unique_ptr<b2Shape>> shapes(const Object::Matrix& toBody) const override;
};

// Two colliders that meet, as one of the two sides sees it. Both the collider's object and its body's object are told.
struct Touch {
  Ref<Collider> Mine, Other;
  Ref<Object> OtherObject;  // the other collider's
  bool IsTrigger = false;   // one of the two is a trigger
  Vec2 Point, Normal;       // the normal points to me; both zero for triggers
  Vec2 RelativeVelocity;
};
