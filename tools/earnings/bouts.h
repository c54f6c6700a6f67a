#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "devtools/walks/fair_fighter.h"

// A great fight, in an empty field and with the outfit of its level.
struct Bout {
  std::string Foe;  // a template
  int32_t Level = 1;
};

struct BoutResult {
  FightTally Tally;
  bool Won = false;
  float FoesHealth = 0;  // the share it has left
};

namespace Bouts {
const std::vector<Bout>& All();
BoutResult Fight(const Bout& bout, int32_t job, Manner manner, uint32_t seed);
}  // namespace Bouts
