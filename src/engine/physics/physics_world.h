#pragma once
#include <memory>
#include <unordered_map>

#include "engine/physics/physics.h"
#include "engine/physics/solid.h"
#include "engine/physics/touch_table.h"

// Keeps the physical world in step with the objects of the game. What the game writes (places, fields, switches) is
// brought over before each step and each question; what physics moves is written back after the step. Only the engine's
// own sources use it.
class PhysicsWorld : private b2ContactFilter, private b2DestructionListener {
 public:
  static PhysicsWorld& Get();
  static void Close();
  PhysicsWorld();

  void Step();
  void PassFrame(float seconds) { sinceStep_ += static_cast<double>(seconds); }
  void Settle();  // brings over what the game moved, made or took away

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(Body& body);
  void Remove(Body& body);
  void Remove(WheelJoint& joint);
  void Apply(Body& body);                  // what its fields say, at once
  void MoveTo(Solid& solid, Vec2 target);  // in the next step

  // Frames come oftener than steps. While a picture is drawn, bodies stand where they were between their last two
  // steps, or everything that moves would stutter.
  void BeginPicture();
  void EndPicture();
  static bool IsShownBetween(const Solid& solid);
  float ShareOfStep() const;

  b2World& Box() { return box_; }
  bool LayersMeet(int a, int b) const { return meets_[a & 31] & (1u << (b & 31)); }
  void SetLayersMeet(int a, int b, bool meet);
  uint32_t GroundChanges() const { return groundChanges_; }

  static uint64_t Age(const Component& component) { return component.serial_; }
  static const auto& ComponentsOf(const Object& object) { return object.components_; }
  static BuiltCollider& Built(const Collider& collider) { return *collider.built_; }
  static bool IsBuilt(const Collider& collider) { return collider.built_ && collider.built_->solid; }

 private:
  bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
  void SayGoodbye(b2Joint* joint) override;
  void SayGoodbye(b2Fixture*) override {}

  std::unique_ptr<Solid> makeSolid(Object& object, Body* mover);
  void removeSolid(Solid& solid);
  Solid* solidAbove(const Collider& collider) const;
  void unwatch(Object& object);  // when nothing of physics is left on it
  void stir(Solid& solid);

  void build(Collider& collider);
  void takeApart(Collider& collider);
  void rebuildLater(Collider& collider);
  static Object::Matrix toBody(const Collider& collider, const Solid& solid);

  void follow(Object& moved);
  void follow(Collider& collider);
  void placeSolid(Solid& solid);
  void compareFields(Collider& collider);
  void applyFields(Solid& solid);
  void setType(Solid& solid);
  void applyMass(Solid& solid);
  void hang(WheelJoint& joint);

  void startMoves();
  void endMoves();
  void writeBack();
  void write(Solid& solid);
  void putBackCarried();
  void noteMotion();

  b2World box_;
  TouchTable touches_;
  std::unordered_map<const void*, std::unique_ptr<Solid>> solids_;  // by their Body or their lone collider
  std::vector<Collider*> waiting_;
  std::vector<Solid*> stirred_, moving_;
  struct Shown {
    Ref<Object> object;
    Vec3 position, shownPosition;  // local
    float rotation, shownRotation;
  };
  std::vector<Shown> shown_;
  double sinceStep_ = 0;  // seconds that frames are ahead of the steps
  uint32_t meets_[32];
  uint32_t groundChanges_ = 0;
};
