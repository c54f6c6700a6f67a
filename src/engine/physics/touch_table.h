#pragma once
#include <box2d/box2d.h>

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/physics/collider.h"

struct Solid;

// Remembers which colliders touch. Box2D forgets a touch whenever a body changes its kind, is rebuilt or mirrored, and
// sees none between bodies that aren't dynamic; so what the game is told comes from this table, compared after each
// step.
class TouchTable : public b2ContactListener {
 public:
  // Finds what touches among the stirred solids that Box2D doesn't look at, and tells the game what began, lasts and
  // ended.
  void Compare(std::vector<Solid*>& stirred);

  void BeginContact(b2Contact* contact) override;
  void EndContact(b2Contact* contact) override;
  void PreSolve(b2Contact* contact, const b2Manifold* old) override;

 private:
  struct Side {
    Ref<Collider> collider;
    Ref<Object> object, carrier;  // the carrier has the body; none when it is the same object
  };
  struct Pair {
    uint64_t key;
    Side older, younger;
    int contacts = 0;              // in Box2D: a collider may have several shapes
    b2Contact* contact = nullptr;  // one of them
    bool still = false;            // found touching though Box2D doesn't look
    uint32_t foundAt = 0;
    bool told = false, changed = false;
    Vec2 impact;  // velocity of the younger against the older as they met
  };
  enum class Event { Began, Lasts, Ended };

  static uint64_t keyOf(const Collider& a, const Collider& b);
  Pair& pairOf(Collider& a, Collider& b);
  void noteChange(Pair& pair);
  void findStill(Solid& solid);
  void forgetStill();
  void tell(Pair& pair, Event event);
  void tellSide(const Side& me, const Touch& touch, Event event);
  bool isHeard(const Pair& pair);
  b2Contact* contactOf(Pair& pair);

  std::vector<std::unique_ptr<Pair>> pairs_;
  std::unordered_map<uint64_t, Pair*> byKey_;
  std::vector<Pair*> changed_;
  uint32_t step_ = 0;
};
