#pragma once
#include <functional>
#include <string>
#include <vector>

// A written walk through the game (--replay): what a player does and sees, step by step. A step waits until it can be
// done, so that a new animation breaks no walk; one that can't be done within its time ends the run and tells why. One
// step a line; # begins a comment. Names and texts with spaces stand in "quotes".
//
//   begin village EN        as the first step: no menu, a new character in this place, perhaps in this language
//   touch NAME              the control or thing of this name, or with this text, as soon as it can be touched
//   touch NAME 2            the second one of that name
//   press NAME 1.5          the same, held down for so many seconds
//   by pad                  until a restart, these two lead the mark there by a pad; or by keys, mouse, touch
//   drag NAME 300 0         from its middle by so many pixels (at a height of 720)
//   drag Stick 60 0 1.5     the same, and held there: so many seconds in all
//   point 640 360           a touch at a point of the screen (at 1280 x 720)
//   hold KEY 0.8            a key, for so many seconds: A, D, Space, Escape, "Pad a", "Pad leftx+"...
//   down KEY, up KEY        holds a key while the next steps are taken
//   type TEXT               into the selected field
//   clipboard TEXT          lays a text on the clipboard, as another program would
//   clipboard cut 100       takes so many letters off the end of what lies there
//   wait for NAME           until a thing or text of this name can be seen
//   wait gone NAME          until it can't
//   heard SOUND             until this sound has been played, or one of several
//   wait 2                  so many seconds of the game
//   within 60               the following steps may take so many seconds each (usually 20)
//   picture FILE.png        saves what is seen
//   restart                 leave the game as by closing its window, start it again and go on here
//   restart killed          the same, but it ends without a word, as when a phone takes its memory back
//   damage FILE             cuts a file of the save folder short
//   send OBJECT METHOD VALUE  a message, for what lies beyond touches (a developer's shortcut)
//
// A game may teach further steps of its own.
namespace Walk {
struct Progress {
  enum { Waiting, Done, Failed } state = Waiting;
  std::string why;  // it is not done
};
// Made from the step's words when its turn comes, asked once a frame, and dropped when it has ended.
using TaughtStep = std::function<Progress()>;
using StepMaker = std::function<TaughtStep(const std::vector<std::string>& words)>;
bool Teach(const std::string& verb, StepMaker begin);

// The words of its step "begin": the place, and perhaps the language.
std::vector<std::string> Beginning(const std::string& fileAndLine);
// False: not readable; the log tells the line. FILE:LINE begins after that line.
bool Begin(const std::string& fileAndLine);
void GoOnAfterRestart();  // where a walk waits for it: the program starts again in place of this one
bool HasEnded();
bool HasSucceeded();
bool WantsPicture();  // this frame must be drawn
}  // namespace Walk
