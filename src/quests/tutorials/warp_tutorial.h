#pragma once
#include "engine/objects/component.h"

// Tells, on the world map, that one can travel by it; until the character has done so, or doesn't want to hear it.
class WarpTutorial : public Component {
 public:
  Ref<Object> Tutorial;
  float Delay = 2;  // seconds after the map has opened

  void OnEnableMap();
  void IKnowThat();

  void created() override { Show(Tutorial, false); }
  void frame() override;

 private:
  bool knows_ = true;
  float shownFor_ = 0;
};
