#include "world/spare/shown_when.h"

#include "core/quorvel.h"
#include "world/scene/shown_when.h"

DESCRIBE(ShowIfCheated, Component) { FIELDS(Objects) }

void ShowIfCheated::frame() { ShowAll(Objects, Quorvel.Cheated); }
