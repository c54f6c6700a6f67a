#pragma once
#include "engine/input/input.h"

// Finds out for Input::PlayedWith() what the player plays with. The screen goes by it: it shows either stick and
// buttons or the letters of the keys.
//
// Whatever was used last counts, with one exception. Many have one hand on the keys and the other on a mouse, and the
// screen shall not change at every click. So a click on something changes nothing. One on nothing, where a stick may
// have been, does, but not while keys are in use: for each second that they are held, clicks don't count for another 20
// seconds, and for 30 at most, so that one stray key hardly matters. Whoever draws the stick of the screen by mouse has
// left the keys, and whoever takes up the mouse has laid the pad aside: then the screen changes at once.
namespace PlayedWith {
void NoteFinger(const Input::Finger& finger, bool steers);  // each frame that it is down; steers: the stick is drawn
void NoteKey(Input::Means means);                           // each frame that one is held, of a pad, too
void Reset();
}  // namespace PlayedWith
