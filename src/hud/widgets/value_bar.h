#pragma once
#include <string>

#include "engine/ui/graphics.h"

// A strip that shows a value against its maximum. A second strip behind it shrinks slowly after a loss, so that one
// sees how much was lost; a large jump flashes. Owners write Value, ValueMax and CustomText.
class ValueBar : public Component {
 public:
  Ref<Image> BarImage;
  Ref<UiRect> Bar, BarBG, UsedBar, UsedPointer;  // the strip, its full width, the slow strip, a mark at its end
  Ref<Image> Fade;
  Ref<Label> ValueText, ValueTextTMP;
  float Value = 50, ValueMax = 100;
  std::string CustomText;  // instead of the number
  float ValueDif = 10;     // a larger change flashes
  bool TipCut = true, SetDelayedSize = true, VisibleChecking = true;
  float FaderSpeed = 5, SpeedUsed = 30;

  void SetBar(float value, float valueMax);
  void Flash();
  void OnVisible();
  float getTargetBarWidth() const;

  void enabled() override;
  void lateFrame() override;

 private:
  void alignWhenFirstSeen();
  void followLoss();
  void showValue();
  void flashAfterJump();
  void fadeFlash();
  void writeValue();
  void alignWhenLoaded();
  void showPointer();

  float barWidthMax_ = 0, targetWidth_ = 0, targetWidthUsed_ = 0;
  float valueTmp_ = 0;  // at the last flash
  int written_ = -1;
  bool setWidthDelayed_ = false, visibleCheck_ = false;
  Ref<Image> pointerImage_;
  Color pointerColor_;
};

// Where there is a bar: panels may lack any of theirs.
inline void SetBar(const Ref<ValueBar>& bar, float value, float maximum) {
  if (!bar) return;
  bar->Value = value;
  bar->ValueMax = maximum;
}

std::string OutOf(float value, float maximum);  // in whole numbers: "980 / 1,200"
