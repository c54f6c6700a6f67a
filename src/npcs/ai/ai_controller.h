#pragma once
#include "engine/objects/component.h"

class DamageManager;

// The brain of an NPC.
class AIController : public Component {
 public:
  Ref<Object> Leader;  // whom it follows
  Ref<DamageManager> ChoosedEnemy;
  bool IsStop = false;  // frozen in place
  Vec3 TargetPosition;  // where it walks
  Vec3 StayPosition;    // the middle of its wandering
};
