#pragma once

// The frame's side of changing scenes (scenes.h is the game's).
namespace SceneChanges {
bool RunPending();  // the last thing in a frame; whether a new scene was opened
void Started();     // the starts of a new scene have run
void Reset();       // removes everything, lasting objects too

// Where each frame waits for all (StartOptions::waits), what is read in the background is read in one frame. Players
// get it in slices; so do tests and walks that ask for so many things a frame. 0: all at once.
void SliceBy(int things);
}  // namespace SceneChanges
