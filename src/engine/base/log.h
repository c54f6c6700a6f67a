#pragma once
#include <deque>
#include <functional>
#include <string>

#include "engine/base/numbers.h"

// The game's log: one line an event, colour tags allowed. A line that repeats folds into a count. It goes to the
// terminal and to the developers' consoles alike.
namespace Log {
enum class Level { Info, Warning, Error };

struct Line {
  Level level = Level::Info;
  std::string text;
  int times = 1;
};

void Write(Level level, std::string text);
template <class... Parts>
void Info(const Parts&... parts) {
  Write(Level::Info, Str(parts...));
}
template <class... Parts>
void Warning(const Parts&... parts) {
  Write(Level::Warning, Str(parts...));
}
template <class... Parts>
void Error(const Parts&... parts) {
  Write(Level::Error, Str(parts...));
}

const std::deque<Line>& Lines();  // the last 1,000
void Clear();
void SetTerminal(bool on);  // whether lines also go to the terminal; tests and timings switch it off

// Listeners hear every new line; what they log themselves is kept but not told on.
int Listen(std::function<void(const Line&)> listener);
void Unlisten(int id);

// Counts lines of a level since the last Clear, for tests and `check`.
int Count(Level level);
}  // namespace Log
