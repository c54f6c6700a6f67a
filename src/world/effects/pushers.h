#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Body;
class Collider;

// Things that push, turn back or let pass what touches them.

enum class ForceMode2D { Force, Impulse };

// Gives bodies one push, a moment after it appears: pieces that fly apart.
class AddForce : public Component {
 public:
  std::vector<Ref<Body>> Rigs;
  Vec2 Point;  // where it pushes; (0, 0): where it stands
  Vec2 Force;
  float Toque = 0;
  ForceMode2D Mode = ForceMode2D::Force;
  bool Random = false;  // the values are the most that it can be
  float PushDelay = 0.1f;

  void enabled() override;

 private:
  void push(Vec2 force, float torque) const;
};

// Sends a creature that runs into it to a point on the other side of its object.
class BlockBack : public Component {
 public:
  void touchBegan(const Touch& touch) override;
};

// Gives whatever leans on it a speed of its own choosing.
class PushBack : public Component {
 public:
  Vec2 Direction;
  void touchBegan(const Touch& touch) override { touching(touch); }
  void touching(const Touch& touch) override;
};

// Sounds when something bumps into it.
class Dash2D : public Component {
 public:
  std::vector<Sound> SoundFx;
  float DashPower = 1000;
  void touchBegan(const Touch& touch) override;
};

// Switches colliders off at a touch, until whoever touched it has gone away.
class HitAndHideCollsion : public Component {
 public:
  std::vector<Ref<Collider>> Collisions;  // and its own
  float DistanceBack = 5;

  void started() override;
  void touchBegan(const Touch& touch) override;
  void frame() override;

 private:
  void switchColliders(bool on) const;
  Ref<Object> hitter_;
};
