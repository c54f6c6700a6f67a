#include "world/sky/fixed_light.h"

#include "engine/drawing/light.h"

DESCRIBE(FixedLight, Component) { FIELDS(Top, Bottom) }

void FixedLight::enabled() { Darkness::Set(Top, Bottom); }
void FixedLight::disabled() { Darkness::Set(Colors::White); }
