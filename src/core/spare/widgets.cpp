#include "core/spare/widgets.h"

#include "core/behaviours/widgets.h"
#include "core/quorvel.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"

DESCRIBE(ButtonEffect, Component) {
  FIELDS(OnlyScale, Target, PositionHover, HoveringScale, CustomX, ClickScale, DelayScaleBack, DelayPositionBack)
  METHODS(Press, Released)
}
DESCRIBE(ButtonIconColor, Component) { FIELDS(Icon, BT, interactableColor, DisableColor) }
DESCRIBE(HoldButton, Component) { FIELDS(HoldKeepActive, onLongPress, requiredHoldTime) }
DESCRIBE(AnchorePositionFrom3D, Component) { FIELDS(Target, Offset, Rect) }
DESCRIBE(GUIInShowStepUp, Component) { FIELDS(Target, StepGUI, PointStep) }
DESCRIBE(CarretZero, Component) { FIELDS(Caret) }
DESCRIBE(CustomMaskUI, Component) {}

void ButtonEffect::started() {
  if (!Target) Target = object();
  scale_ = Target->Scale();
  button_ = Target->Get<Button>();
  rect_ = Target->Get<UiRect>();
  if (rect_) place_ = rect_->At;
  for (const Ref<Object>& child : Target->Children())  // what lies on the button doesn't take its touches
    if (Ref<Image> image = child->Get<Image>(); image && !child->Get<Button>()) image->CatchesTouches = false;
}
void ButtonEffect::Press() {
  hovered_ = true;
  if (!Target || (button_ && !button_->CanBeUsed())) return;
  Target->SetScale(scale_ * ClickScale);
  if (rect_ && !OnlyScale) rect_->At = place_ - Vec2(0, PositionHover);
}
void ButtonEffect::pointerLeft() { resetTime_ = 0.1f; }
void ButtonEffect::reset() {
  hovered_ = false;
  Target->SetScale(scale_);
  if (rect_ && !OnlyScale) rect_->At = place_;
}
void ButtonEffect::lateFrame() {
  if (!Target) return;
  if (resetTime_ > 0 && (resetTime_ -= Clock::RealFrameTime()) <= 0) reset();
  if (hovered_ || !rect_) return;
  Target->SetScale(Lerp(Target->Scale(), scale_, 1 / DelayScaleBack));
  if (!OnlyScale) rect_->At = Lerp(rect_->At, place_, 1 / DelayPositionBack);
}

void ButtonIconColor::frame() {
  if (BT && Icon) Icon->Tint = BT->CanBeUsed() ? interactableColor : DisableColor;
}

void HoldButton::pointerPressed(const PointerPress&) {
  if (!isPressing_) pressTime_ = 0;
  isPressing_ = true;
}
void HoldButton::lateFrame() {
  if (!isPressing_) return;
  pressTime_ += Clock::FrameTime();
  if (pressTime_ < requiredHoldTime) return;
  pressTime_ = 0;
  isPressing_ = HoldKeepActive;
  onLongPress.Call();
}

void AnchorePositionFrom3D::started() {
  if (!Rect) Rect = Get<UiRect>();
}
void AnchorePositionFrom3D::lateFrame() {
  if (Rect && Target) Rect->At = Quorvel.Get2DPositionForCanvas(Target->Position()) + Offset;
}

void GUIInShowStepUp::started() {
  if (StepGUI) usual_ = StepGUI->At;
}
void GUIInShowStepUp::frame() {
  if (StepGUI) StepGUI->At = Target && Target->IsActive() ? PointStep : usual_;
}

void CustomMaskUI::created() {
  if (Ref<Image> image = Get<Image>()) image->Mask = Masking::Outside;
}

void CarretZero::frame() {
  if (Caret) {
    Caret->SetOffsetMin({});
    Caret->SetOffsetMax({});
    return;
  }
  for (const Ref<Object>& child : object().Children())
    if (child->Name() == "Caret") Caret = child->Get<UiRect>();
}
