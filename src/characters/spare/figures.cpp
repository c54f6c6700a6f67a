#include "characters/spare/figures.h"

DESCRIBE(EyeRays, Component) { FIELDS(tmp) }
DESCRIBE(Monster, Component) {}
