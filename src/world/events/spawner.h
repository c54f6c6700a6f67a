#pragma once
#include "engine/objects/component.h"

// Fills a scene with creatures, a few at a time.
class Spawner : public Component {
 public:
  bool SpawnOnStart = false;
  int SpawnCountMax = 0;  // over its whole life; 0: any number
  int KilledCount = 0;
};
