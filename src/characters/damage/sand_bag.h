#pragma once
#include "characters/damage/damage_manager.h"

class ValueBarObject;

// The training dummy: whoever beats it grows stronger.
class SandBag : public DamageManager {
 public:
  void ApplyDamage(DamagePackage& dm) override;
  void started() override;
  void frame() override;

 private:
  Vec3 scaleTmp;
  float rotationTmp = 0;
};

// A small bar in the world that follows somebody's health.
class DamageHUD : public Component {
 public:
  Ref<DamageManager> Owner;
  Ref<ValueBarObject> HPBar, SPBar;
  Vec3 offset;
  void lateFrame() override;
};
