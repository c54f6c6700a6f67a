#pragma once
#include "skills/objects/skill_base.h"

class Light;
class LineDrawing;
class Particles;

// The mark of the swing's end, and the rope that leads there.
class PointToGo : public Component {
 public:
  Ref<Particles> Particle;
  Ref<LineDrawing> Line;
  Ref<::Light> Light;
};

// The swing in two presses. After the first a touch, or the stick and the keys, choose a point within reach; the second
// puts the player there. A pause ends it for nothing.
class CaptainSkill5 : public SkillBase {
 public:
  float Distance = 0;
  Ref<PointToGo> PointFX;

  bool SkillActive();  // the swing
  void Cancel() { removeSkillElement(0); }

  void started() override;
  void lateFrame() override;

 private:
  void readAim();
  void keepInReach();
  void showAim();
  static Vec3 pointFounded(Vec3 position);
  void removeSkillElement(float lineRemoveTime);

  Ref<PointToGo> pointFX;
  Vec3 startPoint, positionToGo;
  std::optional<Vec2> way_;  // from the player, until a touch has chosen a point
  float reach_ = 0;
  int facing = 1;
};
