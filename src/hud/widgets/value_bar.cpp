#include "hud/widgets/value_bar.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/base/numbers.h"
#include "engine/time/clock.h"
#include "hud/widgets/rect_transform_extensions.h"

DESCRIBE(ValueBar, Component) {
  FIELDS(BarImage, Bar, BarBG, UsedBar, UsedPointer, Fade, ValueText, ValueTextTMP, Value, ValueMax, CustomText,
         ValueDif, TipCut, SetDelayedSize, VisibleChecking, FaderSpeed, SpeedUsed)
}

// A new level brings more than there is room for, and a blow takes more than there is.
std::string OutOf(float value, float maximum) {
  const float seen = std::max(0.0f, std::min(value, maximum));
  return Numbers::Grouped(Numbers::ToInt(seen)) + " / " + Numbers::Grouped(Numbers::ToInt(maximum));
}

void ValueBar::enabled() {
  if (BarBG) barWidthMax_ = BarBG->Width();
  setWidthDelayed_ = false;
  targetWidthUsed_ = barWidthMax_;
  written_ = -1;
  if (pointerImage_ || !UsedPointer) return;
  pointerImage_ = UsedPointer->Get<Image>();
  if (pointerImage_) pointerColor_ = pointerImage_->Tint;
}

void ValueBar::SetBar(float value, float valueMax) {
  Value = value;
  ValueMax = valueMax;
  if (!Bar || !BarBG) return;
  barWidthMax_ = BarBG->Width();
  targetWidth_ = getTargetBarWidth();
  Bar->SetWidth(targetWidth_);
}

float ValueBar::getTargetBarWidth() const { return barWidthMax_ * Ratio(Value, ValueMax); }

void ValueBar::lateFrame() {
  if (BarBG) barWidthMax_ = BarBG->Width();  // the screen may have changed its shape
  alignWhenFirstSeen();
  if (pointerImage_) pointerImage_->Tint = Lerp(pointerImage_->Tint, pointerColor_, FaderSpeed * Clock::FrameTime());
  Value = std::clamp(Value, 0.0f, std::max(ValueMax, 0.0f));
  followLoss();
  showValue();
  flashAfterJump();
  writeValue();
  fadeFlash();
  alignWhenLoaded();
  showPointer();
}

void ValueBar::alignWhenFirstSeen() {
  if (visibleCheck_ || !VisibleChecking || !BarBG || !RectTransformExtensions::IsBecomeVisible(*BarBG)) return;
  OnVisible();
  visibleCheck_ = true;
}

void ValueBar::OnVisible() {
  if (UsedBar && Bar) UsedBar->SetWidth(Bar->Width());
}

// A gain shows no trail. While the game stands still, so does the trail.
void ValueBar::followLoss() {
  if (!UsedBar || !Bar) return;
  if (targetWidthUsed_ < targetWidth_ || !Quorvel.IsPlayable)
    targetWidthUsed_ = targetWidth_;
  else if (Quorvel.TimeScale > 0)
    targetWidthUsed_ = Lerp(targetWidthUsed_, targetWidth_, Clock::FrameTime());
  UsedBar->SetWidth(targetWidthUsed_);
}

void ValueBar::showValue() {
  targetWidth_ = getTargetBarWidth();
  if (Bar) Bar->SetWidth(targetWidth_);
  if (!TipCut || !BarImage) return;
  if (const Ref<UiRect> tip = BarImage->Get<UiRect>())
    RectTransformExtensions::SetRight(*tip, Value >= 0.99f * ValueMax ? 0.0f : -10.0f);
}

void ValueBar::flashAfterJump() {
  if (std::abs(Value - valueTmp_) <= ValueDif || Value == ValueMax) return;
  if (Fade) Fade->Tint = Colors::White;
  Flash();
  valueTmp_ = Value;
}

void ValueBar::Flash() {
  if (pointerImage_) pointerImage_->Tint = Colors::White;
}

void ValueBar::fadeFlash() {
  if (!Fade || Fade->Tint.a == 0) return;
  const float left = Lerp(Fade->Tint.a, 0, FaderSpeed * Clock::FrameTime());
  Fade->Tint.a = left < 0.01f ? 0 : left;
}

void ValueBar::writeValue() {
  const int whole = CustomText.empty() ? Numbers::ToInt(Value) : -1;
  if (std::exchange(written_, whole) == whole && CustomText.empty()) return;
  for (const Ref<Label>& text : {ValueText, ValueTextTMP})
    if (text) text->SetText(CustomText.empty() ? Numbers::Grouped(whole) : CustomText);
}

// A bar that was there before its owner's values came must not trail behind their loading.
void ValueBar::alignWhenLoaded() {
  if (setWidthDelayed_ || !SetDelayedSize || !Quorvel.IsPlayerLoaded()) return;
  OnVisible();
  targetWidthUsed_ = targetWidth_;
  setWidthDelayed_ = true;
}

void ValueBar::showPointer() {
  if (UsedPointer) UsedPointer->object().Show(targetWidthUsed_ < barWidthMax_ - 3 && targetWidthUsed_ > 1);
}
