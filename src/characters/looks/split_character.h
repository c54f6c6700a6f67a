#pragma once
#include <vector>

#include "engine/drawing/sprite.h"

class AIController;
class CharacterInventory;
class ItemData;
class NPCCharacter;

// A half-transparent double of the player, with the same look, gear and strength, that fights along for a while.
class SplitCharacter : public Component {
 public:
  Ref<AIController> AI;
  Ref<NPCCharacter> Character;
  Ref<CharacterInventory> Inventory;
  std::vector<Ref<Sprite>> Parts;  // face, eyes, hair
  float LifeTime = 0;
  Ref<Object> FX;  // where it comes and goes
  std::vector<Ref<Sprite>> SelfElepent;
  int Face = 0, Eye = 0, Hair = 0;

  void ApplyHP(float hp);

  void enabled() override;
  void frame() override;
  void lateFrame() override;
  void disabled() override;

 private:
  void copyLook();
  void copyGear();
  void equip(const Ref<ItemData>& item);
  void wield(const ItemData& weapon);
  void fade();

  float lifeTimeTmp = 0;
};
