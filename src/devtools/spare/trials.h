#pragma once
#include <string>

#include "engine/objects/component.h"

class Body;

// Pulls its body to the pointer.
class AtMousePosition : public Component {
 public:
  Ref<Body> Rig;
  Vec3 positionGo, Offset;

  void enabled() override;
  void frame() override;
};

// Draws a plumb line.
class CheckUnderGrounder : public Component {
 public:
  void created() override;
};

// Goes at once, tells the order of its last steps, and leaves something behind.
class DestroyTest : public Component {
 public:
  Ref<Object> Spawner;

  void created() override { object().Destroy(); }
  void disabled() override;
  void destroyed() override;

 private:
  static Routine spawnDelay(float sec, Ref<Object> original, Vec3 place, std::string name);
};

// Fetches a page into the log.
class LoadTextFromGG : public Component {
 public:
  std::string Address = "https://example.org/";

  void started() override { Run(fetch()); }

 private:
  Routine fetch();
};

// Up, down, and back to where it began.
class SampleControl : public Component {
 public:
  Vec3 StartPosition;
  std::string Up = "Up", Down = "Down", Rest = "Space";  // keys
  float Speed = 3;

  void created() override { StartPosition = object().Position(); }
  void frame() override;
};

// Flies by the stick; Q and E zoom.
class Tester2DCamera : public Component {
 public:
  float Speed = 1;

  void frame() override;
};

// Moves by W, A, S and D.
class Keyboard : public Component {
 public:
  float Speed = 5;

  void frame() override;
};

// Removes its object when that is stuck in the ground.
class ColliderCheck : public Component {
 public:
  void frame() override;
};
