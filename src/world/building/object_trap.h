#pragma once
#include <string>
#include <vector>

#include "engine/sound/sound.h"
#include "world/placed/object_placed.h"

class NPCCharacter;

// Catches a creature that walks into it and holds it still. Every catch wears it; time alone does not.
class ObjectTrap : public ObjectPlaced {
 public:
  float HP = 1;
  int32_t Chance = 50;  // in a hundred
  float TrapRate = 0;
  int32_t GroundLayer = kGroundLayer;
  bool Trapped = false;
  Ref<Object> MonsterTrapped;
  Ref<Object> TrappedObj;  // the last one that touched it
  Ref<Object> ObjNormal, ObjTrapped;
  Ref<Object> FXTrapped;
  std::vector<Sound> SoundTraps, SoundRemove;

  void tappedTarget(Ref<Object> target);
  void Remove();  // it breaks
  void ApplyData(const std::string& data);
  void PrepareData();

  void touchBegan(const Touch& touch) override;
  void frame() override;
  void destroyed() override;

 private:
  void snapAt(NPCCharacter& creature);
  void setFree(NPCCharacter& creature) const;

  Ref<Object> indicator_;
};
