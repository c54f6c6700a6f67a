#include "engine/physics/physics_world.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

static constexpr float kLongestWay = 1.5f;  // in one step; who goes farther was put there, and isn't seen on the way

void PhysicsWorld::noteMotion() {
  sinceStep_ -= static_cast<double>(Clock::kPhysicsStep);
  for (Component* c : ClassOf<Body>().Live()) {
    Solid& solid = *static_cast<Body*>(c)->solid_;
    solid.placeBefore = solid.lastPlace;
    solid.turnBefore = solid.lastTurn;
    solid.lastPlace = solid.place;
    solid.lastTurn = solid.turn;
  }
}

float PhysicsWorld::ShareOfStep() const { return static_cast<float>(sinceStep_) / Clock::kPhysicsStep; }

bool PhysicsWorld::IsShownBetween(const Solid& solid) {
  if (solid.lastPlace == solid.placeBefore && solid.lastTurn == solid.turnBefore) return false;
  if (Distance(solid.lastPlace, solid.placeBefore) > kLongestWay) return false;
  const Object& object = *solid.object;
  const bool isCarried = object.parent_ && object.parent_->GetUpward<Body>();
  return object.Position().xy() == solid.lastPlace && !isCarried;
}

Vec2 Body::ShownPosition() const {
  if (!solid_ || !PhysicsWorld::IsShownBetween(*solid_)) return object().Position().xy();
  return Lerp(solid_->placeBefore, solid_->lastPlace, PhysicsWorld::Get().ShareOfStep());
}

void PhysicsWorld::BeginPicture() {
  const float share = ShareOfStep();
  for (Component* c : ClassOf<Body>().Live()) {
    const Solid& solid = *static_cast<Body*>(c)->solid_;
    if (!IsShownBetween(solid)) continue;
    Object& object = *solid.object;
    Shown shown{object, object.position_, {}, object.rotation_, 0};
    object.listedAsMoved_ = true;  // physics itself doesn't mind
    object.SetPosition(Lerp(solid.placeBefore, solid.lastPlace, share));
    object.SetRotation(LerpAngle(solid.turnBefore, solid.lastTurn, share));
    object.listedAsMoved_ = false;
    shown.shownPosition = object.position_;
    shown.shownRotation = object.rotation_;
    shown_.push_back(shown);
  }
}

void PhysicsWorld::EndPicture() {
  for (const Shown& shown : shown_) {
    if (!shown.object) continue;
    Object& object = *shown.object;
    bool wasListed = std::exchange(object.listedAsMoved_, true);
    // What somebody moved while the picture was drawn stays where it was put.
    if (object.position_ == shown.shownPosition) object.SetLocalPosition(shown.position);
    if (object.rotation_ == shown.shownRotation) object.SetLocalRotation(shown.rotation);
    object.listedAsMoved_ = wasListed;
  }
  shown_.clear();
}

static const bool smoothMotionPart = EnginePart::Add([] {
  EnginePart before("smooth motion", PartPlace::BeforePicture);
  before.draw = [] { PhysicsWorld::Get().BeginPicture(); };
  EnginePart after("smooth motion, over", PartPlace::AfterPicture);
  after.draw = [] { PhysicsWorld::Get().EndPicture(); };
  EnginePart::Add(after);
  return before;
}());
