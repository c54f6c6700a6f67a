#pragma once
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/world_view.h"

// The map of light that darkens the world: the night's colour with the lamps added to it. Light is soft, so the map is
// small.
namespace Night {
bool IsDark();  // whether anything has to be darkened at all
TextureId DrawMap(const WorldView& view);
void AddGlow(const WorldView& view);  // the little light in the air around lamps
void Stop();
}  // namespace Night
