#pragma once
#include <functional>

#include "engine/base/vec.h"

union SDL_Event;

// For other parts of the engine: what goes by, and what the interface knows.
namespace Events {
// Sees every event in its order. A listener that answers true keeps it: no touch, key or axis comes of it.
int Listen(std::function<bool(const SDL_Event&)> listener);
void Unlisten(int id);

// The interface says whether something at this point of the screen catches touches.
void SetInterfaceTest(bool (*catches)(Vec2 screen));
}  // namespace Events
