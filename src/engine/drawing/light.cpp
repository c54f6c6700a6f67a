#include "engine/drawing/light.h"

DESCRIBE(Light, Component) { FIELDS(Image, Range, Tint, Intensity, Glow, Fills, Flicker) }
