#pragma once
#include <string>

#include "engine/ui/graphics.h"

// A strip that shows a value against its maximum. A second strip behind it shrinks slowly after a loss, so that one sees
// how much was lost. Owners write Value and ValueMax.
class ValueBar : public Component {
 public:
  Ref<Image> BarImage;
  Ref<UiRect> Bar, BarBG, UsedBar, UsedPointer;
  Ref<Image> Fade;
  Ref<Label> ValueText;
  float Value = 50, ValueMax = 100;
  std::string CustomText;  // instead of the numbers
  float ValueDif = 10;     // a larger change flashes
  bool TipCut = true, SetDelayedSize = true, VisibleChecking = true;
  float FaderSpeed = 5;

  void SetBar(float value, float valueMax);
  void Flash();

  void enabled() override;
  void lateFrame() override;
};
