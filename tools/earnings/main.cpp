#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "day.h"

// Prints what a game day of each activity earns, level by level. tools/earn calls it once for each cell.
//   earnings ACTIVITY LEVEL [JOB]
int main(int count, char** arguments) {
  if (count < 3) {
    for (const std::string& activity : Day::Activities()) std::puts(activity.c_str());
    return 0;
  }
  const Takings day = Day::Play(arguments[1], std::atoi(arguments[2]), count > 3 ? std::atoi(arguments[3]) : 0);
  const double level = day.Level, toNextLevel = 5 * level * level + 45;
  std::printf("%-9s %5d %8.0f %8.0f %8.1f", day.Activity.c_str(), day.Level, day.Earned, day.Spent,
              day.Experience > 0 ? 10 * toNextLevel / day.Experience : 0);
  if (day.Foes > 0)
    std::printf(" %6d %8.1f %8.1f %8.0f %6d", day.Foes, day.Swings / double(day.Foes), day.FightSeconds / day.Foes,
                day.BarsLost > 0 ? day.Wounds / day.BarsLost : 999, day.Falls);
  std::puts("");
  for (const std::string& goods : day.Goods) std::fprintf(stderr, "  %s\n", goods.c_str());
}
