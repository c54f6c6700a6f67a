#include "hud/widgets/image_fades.h"

#include "engine/time/clock.h"
#include "hud/widgets/curve.h"

DESCRIBE(ImageFadein, Component) { FIELDS(Picture, Speed) }
DESCRIBE(ImageTimeLerpFade, Component) { FIELDS(Delay, StartColor, EndColor, Img, Curve) }

void ImageFadein::enabled() {
  if (Picture) Picture->Tint.a = 0;
}

void ImageFadein::frame() {
  if (Picture) Picture->Tint.a = std::min(1.0f, Picture->Tint.a + Speed);
}

void ImageTimeLerpFade::created() {
  if (Img) Img->Tint = StartColor;
}

void ImageTimeLerpFade::lateFrame() {
  time_ += Clock::FrameTime();
  if (Img)
    Img->Tint = Lerp(Img->Tint, EndColor, std::clamp(Delay * Clock::FrameTime() * CurveAt(Curve, time_), 0.0f, 1.0f));
}
