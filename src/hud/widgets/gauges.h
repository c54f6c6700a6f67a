#pragma once
#include "engine/ui/graphics.h"

class DamageManager;
class ValueBar;

// The health bar with a name that floats over whom the player has hit. It goes a while after the last hit.
class GUIHPTarget : public Component {
 public:
  Ref<ValueBar> Bar;
  Ref<Label> Name;
  Ref<DamageManager> Target;
  float Duration = 5;

  void SetTarget(Ref<DamageManager> target);
  void SetTimeDuration();

  void lateFrame() override;

 private:
  double timeTmp_ = 0;  // of the last hit
};

// Marks on a health bar, one for every hundred points.
class HPSteps : public Component {
 public:
  Ref<UiRect> Steper;  // template
  Ref<ValueBar> HPBar;
  float SeperateBy = 100, LimitHPMax = 1000;

  void started() override;
};

// How full the device's battery is.
class BatteryBar : public Component {
 public:
  Ref<Label> PercentText;
  Ref<ValueBar> Bar;
  Ref<Image> BarTexture;

  void frame() override;
};
