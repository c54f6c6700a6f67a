#include "hud/spare/widgets.h"

#include <limits>

#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "hud/widgets/curve.h"

DESCRIBE(InGameCursor, Component) { FIELDS(Offset) }
DESCRIBE(MouseTest, Component) {}
RECORD(FontSprite) { FIELDS(Font, Image, LeftSpace, RightSpace) }
DESCRIBE(FontFXRenderer, Component) { FIELDS(FontS, FontsPlate, Text) }

DESCRIBE(CalendarSystem, Component) {}
DESCRIBE(ImageTimeLerpFade, Component) { FIELDS(Delay, StartColor, EndColor, Img, Curve) }

DESCRIBE(RunText, Component) { FIELDS(TargetText, Speed, TextShow) }
DESCRIBE(PageTutorial, Component) {
  FIELDS(TutorialText, Picture)
  METHODS(Skip)
}

void InGameCursor::enabled() {
  if (!object().Parent()) object().SetLasting();
}

void InGameCursor::lateFrame() {
  constexpr float kFar = std::numeric_limits<float>::max();
  const Ref<Canvas> canvas = Canvas::Of(object());
  const Vec2 pointer = canvas ? canvas->FromScreen(Input::Pointer()) : Input::Pointer();
  object().SetLocalPosition(Input::IsPointerShown() ? Vec3(pointer, 0) + Offset : Vec3(kFar, kFar, 0));
}

void MouseTest::frame() {
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.phase != Input::Phase::Began) continue;
    const std::vector<Ref<PickArea>> met = PickArea::Under(finger.position);
    if (!met.empty()) Log::Info("Object [", met.front()->object().Name(), "] is clicked by mouse");
  }
}

const FontSprite* FontFXRenderer::GetFont(std::string_view text) const {
  const auto found = std::ranges::find(FontS, text, &FontSprite::Font);
  return found == FontS.end() ? nullptr : &*found;
}

void ImageTimeLerpFade::created() {
  if (Img) Img->Tint = StartColor;
}

void ImageTimeLerpFade::lateFrame() {
  time_ += Clock::FrameTime();
  if (Img)
    Img->Tint = Lerp(Img->Tint, EndColor, std::clamp(Delay * Clock::FrameTime() * CurveAt(Curve, time_), 0.0f, 1.0f));
}

void RunText::enabled() {
  if (!TextShow) TextShow = Get<Label>();
  finished = false;
  SetText(TextShow, "");
}

void RunText::lateFrame() {
  if (finished || !TextShow || TargetText.empty()) return;
  if (TextShow->Text != TargetText) typewriter_.Begin(*TextShow, TargetText);
  if (typewriter_.Step(*TextShow, Clock::FrameTime(), Speed)) Quorvel.PlayTypeSound();
  finished = Typewriter::IsDone(*TextShow);
}
