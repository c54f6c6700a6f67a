#include "core/quorvel.h"
#include "engine/app.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/time/engine_part.h"

// F5 starts the game again where the player is, with all data read anew: only for who has begun in a place at once.
static const bool startAgainPart = EnginePart::Add([] {
  EnginePart part("start again", PartPlace::Last);
  part.input = [] {
    if (App::Options().scene.empty() || !Input::WasKeyPressed("F5")) return;
    Device::Restart(Quorvel.SceneName());
  };
  return part;
}());
