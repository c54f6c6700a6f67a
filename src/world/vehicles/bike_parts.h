#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Bike;
class Body;

// The start of the race: whoever came without a vehicle is lent one, and all face the track.
class SetupBike : public Component {
 public:
  Ref<Object> FreeBike;  // template
  Ref<Object> PositionStart;
  std::string BikeTag = "Player";

  void started() override;

 private:
  Routine lineUp();
};

// A zone that stops a rider, and keeps the vehicle from tipping over it.
class StoperBike : public Component {
 public:
  void touchBegan(const Touch& touch) override;
  void touching(const Touch& touch) override;

 private:
  float stopRotation = 0;
};

// A parked vehicle flies off when the player hits it.
class BikeOnHit : public Component {
 public:
  Ref<Bike> BikeObject;
  std::vector<Ref<Body>> Rigs;
  std::vector<Sound> HittedSFXS;
  Vec2 Force{1000, 1000};  // at most, for a strength of 100

  void Push(Vec3 attacker);
  void GetObjectOption() { timeTmp = 3; }
  void frame() override;

 private:
  float timeTmp = 0;  // for which pushes do nothing
};

// Nudges a vehicle that has just been put down away from a wall that it touches.
class BikePushBlocker : public Component {
 public:
  Ref<Bike> BikeRoot;
  float WorkingTime = 2, PowerPush = 50;

  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  float time_ = 0;
};

// The dust under a horse's hooves.
class Horse : public Component {
 public:
  std::vector<Ref<Object>> EFX;
  Vec3 EFXOffset{0, -1, 0};
  float SpeedEFX = 0.1f;  // the least way a frame that raises any

  void StompGround();
  void frame() override;

 private:
  float speed = 0;
  Vec3 oldPosition;
};
