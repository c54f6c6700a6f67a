#pragma once
#include <functional>
#include <string>

// How the game was started. `play --help` tells the same.
struct StartOptions {
  std::string scene, language, saveFolder, picture, replay;
  unsigned long long seed = 0;  // 0: by the clock
  int width = 1280, height = 720;
  long frames = 0;              // above 0: no window, so many frames as fast as they go, then the end
  bool headless = false;        // no window and no sound
  bool draws = true;            // false: not even pictures in memory
  bool help = false;
  std::string mistake;          // why the arguments can't be understood

  static StartOptions Parse(int count, char** arguments);
  static std::string HelpText();
};

// The running engine. The game gives it a first scene and goes its own way through components.
namespace App {
bool Start(const StartOptions& options);  // false: can't run here; the log tells why and what to do
int Run(const std::string& firstScene);   // until the player quits; the exit code
void Quit(int exitCode = 0);
const StartOptions& Options();
void Stop();  // removes everything, writes what waits to be written
int OnQuit(std::function<void()> listener);
}  // namespace App
