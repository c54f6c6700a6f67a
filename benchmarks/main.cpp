#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <random>
#include <vector>

#include "engine/base/log.h"
#include "figures.h"
#include "quests/unasked.h"

using bench::Measure;

static std::vector<Measure>& Measures() {
  static std::vector<Measure> measures;
  return measures;
}
bool Measure::Add() const {
  Measures().push_back(*this);
  return true;
}

// Looks for a thousand things in a tree: a frame's time, too, goes into jumps through memory and branches that can't be
// foreseen.
static double YardstickMilliseconds() {
  static std::minstd_rand chance;
  static std::map<uint32_t, std::array<char, 60>> tree;
  while (tree.size() < 1000) tree[static_cast<uint32_t>(chance())] = {};
  std::array<uint32_t, 1000> wanted;
  for (uint32_t& key : wanted) key = static_cast<uint32_t>(chance());

  const double start = bench::ProcessorMilliseconds();
  static volatile size_t found = 0;
  for (uint32_t key : wanted) found = found + (tree.lower_bound(key) != tree.end());
  const double time = bench::ProcessorMilliseconds() - start;

  // On a quiet machine much would still lie in the processor's cache when the next is timed, on a busy one nothing.
  static std::vector<char> other(4 << 20);
  for (size_t i = 0; i < other.size(); i += 64) ++other[i];
  return time;
}
double bench::Fair(double milliseconds) { return milliseconds * 0.1 / YardstickMilliseconds(); }

double bench::Usual(int times, const std::function<double()>& measure) {
  std::vector<double> figures(static_cast<size_t>(times));
  std::ranges::generate(figures, measure);
  std::ranges::sort(figures);
  return figures[figures.size() / 2];
}

// In a process of its own: none finds what another one left in memory.
static double TakeAlone(const Measure& measure) {
  int ends[2];
  if (pipe(ends) != 0) return INFINITY;
  const pid_t child = fork();
  if (child == 0) {
    const double value = measure.measure();
    _exit(write(ends[1], &value, sizeof value) == sizeof value ? 0 : 1);
  }
  close(ends[1]);
  double value = INFINITY;
  if (read(ends[0], &value, sizeof value) != sizeof value) value = INFINITY;
  close(ends[0]);
  waitpid(child, nullptr, 0);
  return value;
}

int main(int count, char** names) {
  Log::SetTerminal(false);
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // each row as soon as it is known
  Unasked::MaySpeak = false;
  setenv("LP_NO_RAST", "1", 1);  // the software driver needn't draw what nobody looks at
  std::printf(
      "Milliseconds are those of a machine that needs 0.1 ms for the yardstick, a piece of bare work timed beside all\n"
      "else: so a slow machine tells the same, or a busy one with a core to spare. What is over is taken three times\n"
      "more; the middle one counts.\n"
      "%-66s %16s %16s\n",
      "", "figure", "at most");
  bool allOk = true, isAny = false;
  for (const Measure& m : Measures()) {
    auto isMeant = [&](const char* name) { return m.name.find(name) != std::string::npos; };
    if (count > 1 && std::none_of(names + 1, names + count, isMeant)) continue;
    isAny = true;
    double value = TakeAlone(m);
    if (value > m.limit) value = bench::Usual(3, [&] { return TakeAlone(m); });
    const bool isOk = value <= m.limit;
    std::printf("%-66s %8.3g %-7s %8.3g %-7s %s\n", m.name.c_str(), value, m.unit.c_str(), m.limit, m.unit.c_str(),
                isOk ? "ok" : "over");
    allOk &= isOk;
  }
  if (!isAny) std::puts("No figure has that in its name.");
  return allOk && isAny ? 0 : 1;
}
