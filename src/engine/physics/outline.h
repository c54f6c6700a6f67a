#pragma once
#include <vector>

#include "engine/base/vec.h"

// Physics knows only convex shapes of few corners. This cuts any outline without crossings into such pieces, which
// share their corners exactly. Empty when the outline holds no area.
std::vector<std::vector<Vec2>> ConvexPieces(std::vector<Vec2> outline, size_t mostCorners = 8);
