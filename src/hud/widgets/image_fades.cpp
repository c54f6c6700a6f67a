#include "hud/widgets/image_fades.h"


DESCRIBE(ImageFadein, Component) { FIELDS(Picture, Speed) }

void ImageFadein::enabled() {
  if (Picture) Picture->Tint.a = 0;
}

void ImageFadein::frame() {
  if (Picture) Picture->Tint.a = std::min(1.0f, Picture->Tint.a + Speed);
}
