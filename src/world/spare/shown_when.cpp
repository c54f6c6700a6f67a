#include "world/spare/shown_when.h"

#include "core/quorvel.h"

DESCRIBE(ShowIfCheated, Component) { FIELDS(Objects) }

void ShowIfCheated::frame() { ShowAll(Objects, Quorvel.Cheated); }
