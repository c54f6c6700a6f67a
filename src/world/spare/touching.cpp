#include "world/spare/touching.h"

DESCRIBE(HitedDead, Component) {}
DESCRIBE(ObjectSentry, Component) { FIELDS(Tag) }
