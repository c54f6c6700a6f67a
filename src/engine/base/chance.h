#pragma once
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <vector>

// The game's one source of chance. Tests choose the seed.
namespace Chance {
void Seed(uint64_t seed);
uint64_t Bits();

int Whole(int from, int below);  // from <= n < below; `from` where nothing lies between
float Real(float a, float b);    // both ends included, in any order
inline float Real() { return Real(0, 1); }
inline bool Percent(float percent) { return percent >= 100 || Real(0, 100) < percent; }

// One entry of a list by chance, or an empty value from an empty list.
template <class T>
T Pick(const std::vector<T>& list) {
  return list.empty() ? T{} : list[static_cast<size_t>(Whole(0, static_cast<int>(list.size())))];
}
}  // namespace Chance
