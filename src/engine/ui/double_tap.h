#pragma once
#include "engine/base/vec.h"
#include "engine/objects/ref.h"

class Object;

// Many players tap twice where one tap is enough, and some go on tapping until something happens. By then the first tap
// may have opened or closed a window, and the next one meets something that they haven't seen yet: an answer, a price
// to pay, a door. It must not press that.
//
// So the interface remembers which controls were there when a tap began. A tap that follows at the same spot within
// half a second is refused
// - if it meets a control that wasn't there then; of several answers in a talk, within a whole second;
// - if the window that was open then has closed, whatever it meets now. The world behind doesn't hear of it, either.
// Where a window has opened or closed, each refused tap begins the half second anew: whoever goes on tapping presses
// nothing until they have paused.
//
// What is made to be tapped again and again is never refused: the button that was tapped last, the thumbs' own buttons,
// and a page of talk.
namespace DoubleTap {
constexpr double kSeconds = 0.5;  // from the end of one tap to the beginning of the next

bool IsSameSpot(Vec2 a, Vec2 b);                      // one fingertip covers both points of the screen
bool IsSecond(double& tappedAt);                      // on one thing, which keeps that for the next tap
bool HasClosedWindow(Vec2 screen);                    // so a tap here would be refused, whatever it meets
bool HasBrought(const Object& element, Vec2 screen);  // so a tap here would be refused if it meets this element

// --- for the presses (pointer.cpp), which tell what each finger does

// Where and when a finger came down.
struct Touchdown {
  Vec2 screen;
  double time = 0;
};
bool Refuses(const Ref<Object>& target, const Touchdown& tap);   // the target is what it would press, if anything
void Remember(const Ref<Object>& target, const Touchdown& tap);  // from now on it is the last tap
void Forget(const Touchdown& tap);                               // it was no tap: the finger draws something along
void Lift(const Touchdown& tap);
// After each click: the same window may come back before the next tap, with another question under the same button.
void NoteClosedWindow();
void Reset();
}  // namespace DoubleTap
