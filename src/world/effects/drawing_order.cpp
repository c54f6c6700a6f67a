#include "world/effects/drawing_order.h"

#include "engine/drawing/particles.h"
#include "engine/ui/ui_rect.h"

DESCRIBE(DepthSorting, Component) { FIELDS(particleSystem) }

void DepthSorting::started() {
  if (!particleSystem) particleSystem = Get<Particles>();
  if (particleSystem) particleSystem->Order = 1000;
}
