#include "engine/base/log.h"

#include <algorithm>
#include <cstdio>
#include <memory>

#include "engine/base/listeners.h"
#include "engine/base/texts.h"

namespace {
constexpr size_t kKept = 1000;
// Some faults come back each frame, two or three of them in turn. So a line also folds into one a little way back.
constexpr size_t kLookBack = 16;

struct Book {
  std::deque<Log::Line> lines;
  Listeners<const Log::Line&> listeners;
  int counts[3] = {};
  bool terminal = true, telling = false;
};
// Never freed: other static objects may log while the program ends.
Book& book() {
  static Book& book = *std::make_unique<Book>().release();
  return book;
}

void print(const Log::Line& line) {
  constexpr const char* names[] = {"", "warning: ", "error: "};
  std::string text = Str(names[static_cast<int>(line.level)], Texts::WithoutTags(line.text));
  if (line.times > 1) text += Str("  (", line.times, " times)");
  text += '\n';
  std::fwrite(text.data(), 1, text.size(), stderr);
}

bool isRoundCount(int times) {
  while (times >= 10 && times % 10 == 0) times /= 10;
  return times == 1;
}

bool fold(Log::Level level, const std::string& text) {
  std::deque<Log::Line>& lines = book().lines;
  size_t back = std::min(kLookBack, lines.size());
  auto same = std::find_if(lines.rbegin(), lines.rbegin() + static_cast<std::ptrdiff_t>(back),
                           [&](const Log::Line& line) { return line.level == level && line.text == text; });
  if (same == lines.rbegin() + static_cast<std::ptrdiff_t>(back)) return false;
  same->times++;
  if (book().terminal && isRoundCount(same->times)) print(*same);
  return true;
}

void tell(const Log::Line& line) {
  if (book().telling) return;
  book().telling = true;
  book().listeners.Tell(line);
  book().telling = false;
}
}  // namespace

namespace Log {
void Write(Level level, std::string text) {
  book().counts[static_cast<int>(level)]++;
  if (fold(level, text)) return;
  Line line{level, std::move(text)};
  book().lines.push_back(line);
  if (book().lines.size() > kKept) book().lines.pop_front();
  if (book().terminal) print(line);
  tell(line);
}

const std::deque<Line>& Lines() { return book().lines; }

void Clear() {
  book().lines.clear();
  std::ranges::fill(book().counts, 0);
}

void SetTerminal(bool on) { book().terminal = on; }

int Listen(std::function<void(const Line&)> listener) { return book().listeners.Add(std::move(listener)); }
void Unlisten(int id) { book().listeners.Remove(id); }

int Count(Level level) { return book().counts[static_cast<int>(level)]; }
}  // namespace Log
