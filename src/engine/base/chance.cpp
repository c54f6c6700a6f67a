#include "engine/base/chance.h"

#include <algorithm>
#include <bit>

namespace {
// A xoshiro256** generator.
uint64_t state[4] = {0x9E3779B97F4A7C15, 0xBF58476D1CE4E5B9, 0x94D049BB133111EB, 1};

// Spreads neighbouring seeds far apart.
uint64_t scattered(uint64_t& seed) {
  uint64_t z = seed += 0x9E3779B97F4A7C15;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
  z = (z ^ z >> 27) * 0x94D049BB133111EB;
  return z ^ z >> 31;
}
}  // namespace

namespace Chance {
void Seed(uint64_t seed) {
  for (uint64_t& part : state) part = scattered(seed);
}

uint64_t Bits() {
  uint64_t bits = std::rotl(state[1] * 5, 7) * 9;
  uint64_t moved = state[1] << 17;
  state[2] ^= state[0];
  state[3] ^= state[1];
  state[1] ^= state[2];
  state[0] ^= state[3];
  state[2] ^= moved;
  state[3] = std::rotl(state[3], 45);
  return bits;
}

int Whole(int from, int below) {
  if (below <= from) return from;
  uint64_t count = static_cast<uint64_t>(static_cast<int64_t>(below) - from);
  return static_cast<int>(from + static_cast<int64_t>((Bits() >> 32) * count >> 32));
}

float Real(float a, float b) {
  double share = static_cast<double>(Bits() >> 40) / ((1 << 24) - 1);
  return std::clamp(static_cast<float>(a + (static_cast<double>(b) - a) * share), std::min(a, b), std::max(a, b));
}
}  // namespace Chance
