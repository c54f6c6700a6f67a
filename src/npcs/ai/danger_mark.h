#pragma once
#include "engine/objects/component.h"

class Image;

// Red ground where a great blow is about to fall, drawn exactly as far as it will reach: whoever stands outside is not
// hurt. It stands on a canvas of its own, before the scenery and the buttons at the lower edge.
class DangerMark : public Component {
 public:
  Ref<Image> Ground;
  float Height = 1.7f;  // of the picture, in world units

  void Cover(Vec3 foot, float from, float to);  // from and to: x in the world, in any order
  bool Covers(float x, float margin = 0) const { return x > from_ - margin && x < to_ + margin; }
  float From() const { return from_; }
  float To() const { return to_; }
  float Age() const { return age_; }

  void frame() override;
  void lateFrame() override;

 private:
  float from_ = 0, to_ = 0, age_ = 0;
};

// Marks the ground under the blow of a great foe, from its first gesture until it falls. Meanwhile the foe keeps to its
// side.
class MarkedBlow : public Component {
 public:
  Ref<Object> Mark;  // template

  void OnAttack();
  void DoAction();

  void frame() override;
  void disabled() override { DoAction(); }

 private:
  Ref<DangerMark> mark_;
};
