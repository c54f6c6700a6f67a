#include "world/farming/fence.h"

#include "engine/physics/collider.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

DESCRIBE(Fence, Component) {}

void Fence::touching(const Touch& touch) {
  constexpr float kAway = 2.5f;
  const Ref<NPCCharacter> animal = touch.OtherObject ? touch.OtherObject->Get<NPCCharacter>() : nullptr;
  if (!animal || !animal->CanFarm || !animal->AI || animal->AI->Leader) return;
  const Vec3 here = object().Position();
  animal->AI->MoveBackTo(here + Vec3(animal->object().Position().x > here.x ? kAway : -kAway, 0));
}
