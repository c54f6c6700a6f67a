#pragma once

// The frame's side of changing scenes (scenes.h is the game's).
namespace SceneChanges {
bool RunPending();  // the last thing in a frame; whether a new scene was opened
void Started();     // the starts of a new scene have run
void Reset();       // removes everything, lasting objects too
}  // namespace SceneChanges
