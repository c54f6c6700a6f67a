#pragma once
#include <cstdint>

// The steps in which a place comes back, in their order. player_manager_restore.cpp tells what each does, and when.
enum class RestoreStep : uint8_t {
  Place,
  Record,
  Bags,
  Things,
  Health,
  Figures,
  Arrival,
  Ground,
  Company,
  Stations,
  None,  // all have been taken
};
