#pragma once
#include <string>

#include "engine/time/routine.h"

// How the game was started. `play --help` tells the same.
struct StartOptions {
  std::string title, icon;  // of the window; the icon is a picture
  std::string scene, language, saveFolder, picture, replay, recording;
  unsigned long long seed = 0;  // 0: by the clock
  int width = 1280, height = 720;
  long frames = 0;        // above 0: no window, so many frames as fast as they go, then the end
  bool headless = false;  // no window and no sound
  bool listens = false;   // without a window: what would be heard is mixed and measured
  bool draws = true;      // false: not even pictures in memory
  bool watches = false;   // a replay in a window
  bool slices = false;    // a replay's player gets places in slices
  bool waits = false;     // each frame for what is otherwise done on the side: it goes the same way on every machine
  bool help = false;
  bool check = false;   // reads all data, tells the mistakes, and ends
  std::string date;     // "2026-04-13" or "2026-04-13 18:30": the device's date, as far as the game knows
  std::string mistake;  // why the arguments can't be understood

  static StartOptions Parse(int count, char** arguments);
  static std::string HelpText();
};

// The running engine. The game gives it a first scene and goes its own way through components.
namespace App {
bool Start(const StartOptions& options);  // false: can't run here; the log tells why and what to do
int Run(const std::string& firstScene);   // until the player quits or the frames are over; the exit code
void Quit(int exitCode = 0);
const StartOptions& Options();
// Writes what waits to be written, and removes everything. The last step may still send something, for some seconds.
void Stop(Routine (*lastStep)() = nullptr);
}  // namespace App
