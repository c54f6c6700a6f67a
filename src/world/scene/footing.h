#pragma once
#include <utility>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class CharacterSystem;

// What one walks on: how steps sound, and how fast one gets on. It holds for a whole place, or, on a collider, for
// those who are in it.
class Footing : public Component {
 public:
  std::vector<Sound> Steps;
  float Pace = 1;      // share that is left
  Ref<Object> Splash;  // template, where somebody comes in

  void frame() override;
  void touchBegan(const Touch& touch) override;
  void touching(const Touch& touch) override;
  void touchEnded(const Touch& touch) override;

 private:
  void take(const Ref<CharacterSystem>& walker);
  std::vector<std::pair<Ref<CharacterSystem>, std::vector<Sound>>> walkers_;  // with their usual steps
};

// Water in a hollow, knee-deep. As wide as its picture.
class Water : public Footing {
 public:
  bool IsPond = false;  // no field: a crop in it would drown

  static bool IsPondAt(Vec3 place);  // on the ground there

  void enabled() override;
  void frame() override;

 private:
  float at_ = 0;
};

// In this place flippers make a swimmer faster.
class LevelPerformanceAdditive : public Component {
 public:
  void frame() override;
};
