#pragma once
#include "engine/objects/component.h"

// Small things that put a skill's object, or a part of it, where it belongs.

// Stays with the player, or with another object.
class PointAtPlayer : public Component {
 public:
  Ref<Object> PlayerObj;
  Vec3 Offset;
  void frame() override;
};
class KeepPositionAtPlayer : public PointAtPlayer {};

// Stays on another object, in step with physics.
class KeepPointToObject : public Component {
 public:
  Ref<Object> ObjectTarget;
  Vec3 Offset;
  void physicsStep() override;
};

// Eases a part towards its place.
class Shallow : public Component {
 public:
  Ref<Object> Obj;
  Vec3 PositionTarget;
  float Speed = 0.1f;  // share of the way in a frame
  void frame() override;
};

// Leans with the ground below it.
class RotateToNormal : public Component {
 public:
  void rayCast();
  void started() override { rayCast(); }
};

// Begins three steps to the player's side of its parent.
class TrailToPlayer : public Component {
 public:
  void started() override;
};

// Turns a part round when its own object is turned round.
class KeepSameDirection : public Component {
 public:
  Ref<Object> Target;
  void started() override;
};

// Leaves its parent when it is switched off.
class RejectThingWhenDisable : public Component {
 public:
  void disabled() override;
};
