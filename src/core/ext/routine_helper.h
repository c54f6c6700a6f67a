#pragma once
#include "engine/time/routine.h"

// Runs timed steps for code that has no component of its own. They outlive scenes, and none cuts off another.
struct RoutineHelper {
  static const RoutineHelper Instance;
  Running Run(Routine routine) const { return RunLasting(std::move(routine)); }
};
inline const RoutineHelper RoutineHelper::Instance;
