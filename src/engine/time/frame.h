#pragma once

// One frame of the game, in this order:
//
//   input and presses
//   `started` of new components
//   physics, in steps of 0.02 s: every `physicsStep`, the world's step, then what touches
//   every `frame`
//   timed steps that are due
//   every `lateFrame`
//   removals, and the first steps of what has come meanwhile: it is seen at once, and as it belongs
//   layout, drawing, `drawGui`
//   timed steps that wait for the end of the frame
//   removals
//   a change of scene
//
// Within a pass a class's order number decides, then the age of the component. What is shown during a pass joins from
// the next one.
struct StartOptions;
namespace Frame {
bool Start(const StartOptions& options);  // all parts of the engine; false: the game can't run here
void Run(bool draw);                      // one whole frame of 1/60 s
void RunRoutines();                       // only timed steps and what the web answers; the game stands still
bool WaitsForAll();                       // StartOptions::waits
void WantPicture();                       // this frame is drawn, also where pictures are thinned out
void Stop();                              // removes every object and ends all parts; it can be started again
}  // namespace Frame
