#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Bike;
class Body;
class CircleCollider;

// A wheel that brakes its vehicle at a wall.
class WheelBlocker : public Component {
 public:
  Ref<Bike> ParrentBike;

  void touchBegan(const Touch& touch) override { touching(touch); }
  void touching(const Touch& touch) override;
};

// Makes the front wheel of a ridden vehicle heavy while it is on the ground, so that it doesn't rear up.
class PreventFlip2DWheels : public Component {
 public:
  Ref<Bike> BikeObject;
  std::vector<Ref<CircleCollider>> Colliders;
  Ref<Body> FrontWheel;
  int GroundLayer = kGroundLayer;

  static bool IsTouchingLayer(int layer, Ref<CircleCollider> circleCollider);
  void lateFrame() override;

 private:
  float gravityScaleTarget = 1;
};

// Eases a vehicle towards a fixed tilt, or with ToNormal towards the slope under it.
class RotateFixed : public Component {
 public:
  Ref<Bike> BikeGet;
  Vec3 RotationFixed{0, 0, 25};
  float TimeRoationLerp = 0.05f, DotRate = 0.9f, GravityScaleStart = 10;
  bool ToNormal = false, NeedToRide = true, StopWhenNotControl = false;
  int GoundLayer = kGroundLayer;

  void started() override;
  void physicsStep() override;

 private:
  void leanWithGround();
  void keepTilt();
};

// A wheel whose vehicle ends at a wall.
class WheelDestroyer : public Component {
 public:
  Ref<Object> Parrent;
  std::string DestroyTag = "Blocker";

  void touchBegan(const Touch& touch) override;
};
