#pragma once
#include <string>

#include "engine/objects/component.h"

class Body;
class NPCCharacter;

// Lifts what has sunk into the ground.
class PreventFallDown : public Component {
 public:
  int GroundLayer = kGroundLayer;
  float YMustStay = 0, YmustStayUp = 0;
  bool IsPlayer = false;
  void lateFrame() override;
};

// Stops what has become too fast.
class PreventVelocity : public Component {
 public:
  Ref<Body> Rig;
  float Limit = 1;
  void physicsStep() override;
};

// Keeps somebody near the place where it was met.
class KeepInPosition : public Component {
 public:
  float LimitedRanged = 1.5f;
  void enabled() override;
  void frame() override;

 private:
  Vec3 start_;
  Ref<NPCCharacter> npc_;
};

// Who is placed dead counts as killed.
class KeepKilled : public Component {
 public:
  std::string NpcKey;
  void started() override;
};

enum class Platform { Mobile, PC, Mac, Editor };

// Only on some devices, or only on the others.
class PlatformManager : public Component {
 public:
  bool OnUpdate = false;
  Platform UsedPlatform = Platform::Mobile;
  bool Active = false;
  void started() override;
  void frame() override;
};

// Not for grounds that move.
class RemoveIfSlopeGround : public Component {
 public:
  void enabled() override;
};

// Tags its object and what hangs on it, but not the arrows.
class ApplyAllTag : public Component {
 public:
  std::string Tag = "Dead";
  void started() override;
};
