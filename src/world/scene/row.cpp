#include "world/scene/row.h"

DESCRIBE(Row, Component) { FIELDS(Times, Step) }

void Row::enabled() {
  const int times = std::exchange(Times, 1);  // a copy is no row
  for (int i = 1; i < times; ++i)
    Object::Copy(object(), object().Position() + Vec3{Step * static_cast<float>(i), 0, 0}, object().Parent());
}
