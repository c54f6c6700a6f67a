#pragma once
#include <optional>
#include <vector>

#include "engine/objects/component.h"

class Body;
class CharacterSystem;

// Keeps a long body lying along the slope under it, and helps it up and down.
class SlopeClimber : public Component {
 public:
  Ref<CharacterSystem> MyChar;
  Ref<Body> MyRig;
  float LegDistance = 0;  // of each foot from LegOrigin
  Vec2 LegOrigin;
  float Size = 3;  // how far the feet feel
  float SpeedLimit = 3, SpeedMult = 1;
  float Slip = 0, NoSlip = 1;  // friction while it moves, and while it rests
  std::vector<int> GroundMask{kGroundLayer};

  void MoveClimb(Vec2 dir);
  void ApplyPush(float duration) { timePuhsed = duration; }

  void started() override;
  void physicsStep() override;
  void frame() override;

 private:
  std::optional<Vec2> slopeUnder(Vec2 point, float reach) const;  // its normal

  float timePuhsed = 0;
};

// Never lets a flyer sink below a height over the ground.
class KeepFly : public Component {
 public:
  float HeightLimit = 2;
  Ref<Body> MyRig;

  void frame() override;
};

// Eases a tilt into its range, or with a speed turns round and round.
class KeepRotation : public Component {
 public:
  float MinRotation = 5, MaxRotation = 10, SpeedRotation = 0;

  void lateFrame() override;

 private:
  float value = 0;
};

// Keeps its size, whichever way it faces.
class KeepScale : public Component {
 public:
  Vec3 Scale{1, 1, 1};

  void frame() override;
};
