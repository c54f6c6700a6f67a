#pragma once
#include "engine/input/input.h"

// Finds out for Input::PlayedWith() what the player plays with. The screen goes by it: it shows either stick and
// buttons or the letters of the keys.
//
// Whatever was used last counts, with one exception. Many have one hand on the keys and the other on a mouse, and the
// screen shall not change at every click. So for each second that keys are held, clicks change nothing for another 20
// seconds, and for 30 at most: one stray key hardly counts. But whoever draws the stick of the screen by mouse has left
// the keys, and whoever takes up the mouse has laid the pad aside: then the screen changes at once.
namespace PlayedWith {
void NoteFinger(const Input::Finger& finger, bool steers);  // each frame that it is down; steers: the stick is drawn
void NoteKey(Input::Means means);                           // each frame that one is held, of a pad, too
void Reset();
}  // namespace PlayedWith
