#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/vec.h"

// A curve through values at 0, 1, 2...; beyond its ends it stays level, and without any it is 1.
inline float CurveAt(const std::vector<float>& values, float at) {
  if (values.empty()) return 1;
  at = std::clamp(at, 0.0f, static_cast<float>(values.size() - 1));
  const auto before = static_cast<size_t>(at);
  return Lerp(values[before], values[std::min(before + 1, values.size() - 1)], at - static_cast<float>(before));
}
