#pragma once
#include <functional>

#include "engine/time/routine.h"

// What shall happen after some seconds:  Run(Later(3, [] { ... })).  It ends with the component that runs it.
inline Routine Later(float seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  action();
}
