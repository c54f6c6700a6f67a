#pragma once
#include <string>
#include <vector>

#include "world/interaction/interactive_trigger.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class Collider;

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

// Marks without a behaviour.
class HitedDead : public Component {};
class ObjectSentry : public Component {
 public:
  std::string Tag;
};

// Runs when its own object is tapped.
class InteractiveTriggerClick : public Component {
 public:
  InteractType Type = InteractType::CallSelf;
  std::string ActiveMethod = "Select";

  void DoActive(Ref<Object> player);
  void frame() override;
};

// Hands its object to the player.
class InteractiveObject : public Component {
 public:
  std::string ReceiverCallback = "ReceiveFood";
  void Active(Ref<Object> player);
};

// A wheel whose vehicle ends at a wall.
class WheelDestroyer : public Component {
 public:
  Ref<Object> Parrent;
  std::string DestroyTag = "Blocker";

  void touchBegan(const Touch& touch) override;
};
