#include "core/behaviours/placing.h"

#include "engine/base/chance.h"
#include "engine/physics/body.h"

DESCRIBE(Pop, Component) { FIELDS(PopForce, PopTorque, Rigs) }

void Pop::started() {
  if (Rigs.empty()) Rigs = object().GetAllBelow<Body>();
  for (const Ref<Body>& part : Rigs) {
    if (!part) continue;
    part->AddTorque(Chance::Real(-PopTorque, PopTorque));
    part->Push(Vec2(Chance::Real(-PopForce, PopForce), Chance::Real(-PopForce, PopForce)));
  }
}
