#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "bouts.h"
#include "day.h"

namespace {
int PrintBout(size_t number, int job, int manner, uint32_t seed) {
  constexpr const char* manners[] = {"holds the key", "and drinks", "and steps aside"};
  const Bout& bout = Bouts::All().at(number);
  const BoutResult result = Bouts::Fight(bout, job, static_cast<Manner>(manner), seed);
  std::printf("%-20s %5d %4d  %-15s|%d|%.1f|%.0f|%.2f|%d\n", bout.Foe.c_str(), bout.Level, job, manners[manner],
              result.Won, result.Tally.Seconds, 100 * result.FoesHealth, result.Tally.BarsLost, result.Tally.Meals);
  return 0;
}
}  // namespace

// Prints what a game day of each activity earns, level by level, or how a great fight goes. tools/earn calls it once
// for each cell.
//   earnings ACTIVITY LEVEL [JOB]
//   earnings bouts NUMBER JOB MANNER SEED    NUMBER as in Bouts::All, MANNER 0 to 2
int main(int count, char** arguments) {
  if (count == 6)
    return PrintBout(std::strtoul(arguments[2], nullptr, 10), std::atoi(arguments[3]), std::atoi(arguments[4]),
                     static_cast<uint32_t>(std::atoi(arguments[5])));
  if (count < 3) {
    for (const std::string& row : Day::Rows()) std::puts(row.c_str());
    return 0;
  }
  const Takings day = Day::Play(arguments[1], std::atoi(arguments[2]), count > 3 ? std::atoi(arguments[3]) : 0);
  const double level = day.Level, toNextLevel = 5 * level * level + 45;
  std::printf("%-9s %5d %8.0f %8.0f %8.1f", day.Activity.c_str(), day.Level, day.Earned, day.Spent,
              day.Experience > 0 ? day.Minutes * toNextLevel / day.Experience : 0);
  if (day.Foes > 0)
    std::printf(" %6d %8.1f %8.1f %8.0f %6d", day.Foes, day.Swings / double(day.Foes), day.FightSeconds / day.Foes,
                day.BarsLost > 0 ? day.Wounds / day.BarsLost : 999, day.Falls);
  std::puts("");
  for (const std::string& goods : day.Goods) std::fprintf(stderr, "  %s\n", goods.c_str());
}
