#pragma once
#include <vector>

#include "engine/objects/component.h"

class ItemData;

struct Provision {
  Ref<ItemData> Item;
  int32_t Number = 1;
};

// What a player has by some level.
struct LevelOutfit {
  int32_t Level = 1;
  int32_t Forged = 0;
  std::vector<Ref<ItemData>> Worn;
  std::vector<Provision> Quick;  // on the quick slots
};

// The yardstick for the game's numbers: the player as one would be at each level. Walks and tests begin from it.
class Outfits : public Component {
 public:
  std::vector<LevelOutfit> Levels;  // rising

  // Raises the player to this level, spends its points, dresses it anew, tops up its provisions and lets it rest. A
  // job comes with the job level of that age, its points unspent.
  static void Give(int32_t level, int32_t job = 0);
};
