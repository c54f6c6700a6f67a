#pragma once
#include "engine/objects/component.h"

class CharacterInventory;

// The rules of the ring: nothing is worn but boxing gear, and nothing is put down. What comes off at the door is
// remembered, and the scene loader puts it on again outside.
class BoxingScene : public Component {
 public:
  void enabled() override;
  void frame() override;

 private:
  void takeOffAllElse(CharacterInventory& inventory, bool recording);

  bool shouldSave = false;
};
