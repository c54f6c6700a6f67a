#include "hud/widgets/gui_tool_tip.h"

#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/pointer.h"

DESCRIBE(GUIToolTip, Component) { FIELDS(BGRect, ToolTipsText, TimeShow) }

DESCRIBE(ToolTips, Component) { FIELDS(Text, TextENG, AnswersTaps) }

DESCRIBE(OnHover, Component) {}

// --- the box

void GUIToolTip::started() { DisableToolTip(); }

void GUIToolTip::SetText(std::string_view text) { ::SetText(ToolTipsText, text); }

void GUIToolTip::SetText(Ref<ToolTips> tooltip, std::string_view text, float x, float y) {
  CurrentTooltips = tooltip;
  timeShowTmp_ = 0;
  IsShow = true;
  SetText(text);
  about_ = {x, y};
}

void GUIToolTip::ResetShow() {
  DisableToolTip();
  Run(Later(0.2f, [this] { IsShow = true; }));
}

void GUIToolTip::DisableToolTip() {
  timeShowTmp_ = 0;
  IsShow = false;
  if (BGRect) BGRect->object().Hide();
}

void GUIToolTip::lateFrame() {
  if (!BGRect || !ToolTipsText) return;
  constexpr float kEdge = 10;
  if (IsShow) showOrWait();
  BGRect->SetWidth(ToolTipsText->NeededWidth() + kEdge);
}

void GUIToolTip::showOrWait() {
  const bool hasOwner = CurrentTooltips && CurrentTooltips->object().IsActive();
  if (!hasOwner || ToolTipsText->Text.empty()) return DisableToolTip();
  if (timeShowTmp_ < TimeShow) {
    timeShowTmp_ += Clock::FrameTime();
    BGRect->object().Hide();
    return;
  }
  BGRect->object().Show();
  if (Interface::IsUnderPointer(CurrentTooltips->object())) about_ = Input::Pointer();  // not to a thumb that steers
  place();
}

// Above the finger and toward the middle of the screen, but never beyond its edge.
void GUIToolTip::place() {
  constexpr float kLift = 100, kGap = 10;
  const Ref<Canvas> canvas = Canvas::Of(BGRect->object());
  if (!canvas) return;
  const Vec2 pointer = canvas->FromScreen(about_), half = Vec2(BGRect->Width(), BGRect->Height()) / 2;
  const Vec2 room = canvas->Size() / 2 - half;
  const float aside = pointer.x > 0 ? -half.x : pointer.x < 0 ? half.x + kGap : kGap;
  BGRect->At = {std::clamp(pointer.x + aside, std::min(-room.x, room.x), std::max(-room.x, room.x)),
                std::min(pointer.y + half.y + kLift, room.y)};
}

// --- what has one

void ToolTips::show(Vec2 at) {
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->SetText(this, IsEnglish() ? TextENG : Text, at.x, at.y);
}

void ToolTips::pointerEntered() { show(Input::Pointer()); }

// While a tap is answered, the pointer may only have gone to the thumb that steers.
void ToolTips::pointerLeft() {
  if (!answering_.IsRunning() || Input::Touches().empty()) hide();
}

void ToolTips::pointerClicked(const PointerPress& press) {
  constexpr float kRead = 3;
  if (!AnswersTaps) return hide();
  show(press.screen);
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->SkipWait();
  answering_.Stop();
  answering_ = Run(Later(kRead, [this] {
    if (Quorvel.ToolTipObj && Quorvel.ToolTipObj->CurrentTooltips == Ref<ToolTips>(this)) hide();
  }));
}

void ToolTips::hide() {
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->DisableToolTip();
}

void OnHover::pointerEntered() {
  hover_ = true;
  object().SetScale(1.1f);
}

void OnHover::frame() {
  if (!hover_ && object().Scale() != scaleTmp_) object().SetScale(Lerp(scaleTmp_, object().Scale(), 0.5f));
}
