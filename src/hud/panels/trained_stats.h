#pragma once
#include <cstdint>
#include <iterator>

#include "characters/status/character_status.h"

// One of the three stats that can be trained: where it is kept, and what the screens call it and its training.
struct TrainedStat {
  int CharacterStatus::*level;
  float CharacterStatus::*experience, CharacterStatus::*needed;
  const char *name, *nameThai, *training, *trainingThai, *color;

  static const TrainedStat* Of(int32_t type);  // 0 strength, 1 agility, 2 intelligence; else none
};

inline const TrainedStat* TrainedStat::Of(int32_t type) {
  using S = CharacterStatus;
  static constexpr TrainedStat kStats[] = {
      {&S::STR, &S::STRExp, &S::STRExpMax, "Strength", "ความแข็งแรง", "Workout", "การออกกำลังกาย", "#8E113D64"},
      {&S::AGI, &S::AGIExp, &S::AGIExpMax, "Agility", "ความว่องไว", "Exercise", "ฝึกความไว", "#4294226E"},
      {&S::INT, &S::INTExp, &S::INTExpMax, "Intelligent", "สติปัญญา", "Learning", "เรียนรู้", "#116F8E6E"}};
  return type >= 0 && type < std::ssize(kStats) ? &kStats[type] : nullptr;
}
