#pragma once
#include "engine/objects/component.h"

// Tells, on the world map, that one can travel by it; until the character has done so, or doesn't want to hear it.
class WarpTutorial : public Component {
 public:
  Ref<Object> Tutorial;
  float Delay = 2;  // seconds after the map has opened
  bool DirectlyClose = false;

  void OnEnableMap();
  void StartWarp();
  void IKnowThat();
  void ApplyOnSaveGame();
  void ResetOnMenuLoad();

  void created() override { hide(); }
  void frame() override;

 private:
  void hide();

  bool knowThat = false;
  bool loaded = false;  // `knowThat` is this character's
  float timeTmp = 0;    // for which the map has been open
};
