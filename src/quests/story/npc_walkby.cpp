#include "quests/story/npc_walkby.h"

#include <cmath>

#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "npcs/ai/ai_controller.h"

DESCRIBE(NPCWalkby, Component) {
  FIELDS(EndPoint, EndObj, Controller)
  METHODS(SetEndPass)
}
DESCRIBE(NPCDummy, Component) {}

void NPCWalkby::enabled() { Quorvel.WarpingVFX(object().Position()); }

void NPCWalkby::started() {
  if (!Controller) Controller = Get<AIController>();
  if (!EndPoint.empty()) SetEndPass(EndPoint);
}

void NPCWalkby::SetEndPass(const std::string& name) {
  EndPoint = name;
  if (!EndObj) EndObj = Find::Named(name);
}

void NPCWalkby::frame() {
  if (!EndObj) return;
  if (Controller) {
    Controller->TargetPosition = EndObj->Position();
    Controller->State = AIState::JustGo;
  }
  if (std::abs(EndObj->Position().x - object().Position().x) >= 1) return;
  Quorvel.WarpingVFX(object().Position());
  object().Destroy();
}
