#include "devtools/spare/marks.h"

DESCRIBE(GizmosPoint, Component) { FIELDS(PointColor, Size) }

DESCRIBE(Demo, Component) {}

DESCRIBE(LineDrawner, Component) { FIELDS(Line, Points) }

void LineDrawner::frame() {
  if (!Line) return;
  Line->Points.resize(Points.size());
  for (size_t i = 0; i < Points.size(); ++i)
    if (Points[i]) Line->Points[i] = Points[i]->Position();
}
