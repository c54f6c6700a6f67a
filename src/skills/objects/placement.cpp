#include "skills/objects/placement.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/data/scenes.h"
#include "engine/physics/physics.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(PointAtPlayer, Component) { FIELDS(PlayerObj, Offset) }
DESCRIBE(KeepPositionAtPlayer, PointAtPlayer) {}
DESCRIBE(KeepPointToObject, Component) { FIELDS(ObjectTarget, Offset) }
DESCRIBE(Shallow, Component) { FIELDS(Obj, PositionTarget, Speed) }
DESCRIBE(RotateToNormal, Component) { METHODS(rayCast) }
DESCRIBE(TrailToPlayer, Component) {}
DESCRIBE(KeepSameDirection, Component) { FIELDS(Target) }
DESCRIBE(RejectThingWhenDisable, Component) {}

void PointAtPlayer::frame() {
  if (PlayerObj)
    object().SetPosition(PlayerObj->Position() + Offset);
  else
    StayWithPlayer(object(), Offset);
}

void KeepPointToObject::physicsStep() {
  if (ObjectTarget) object().SetPosition(ObjectTarget->Position());
}

void Shallow::frame() {
  if (Obj) Obj->SetLocalPosition(Lerp(Obj->LocalPosition(), PositionTarget, Speed));
}

void RotateToNormal::rayCast() {
  const Vec2 above = object().Position().xy() + Vec2(0, 0.5f);  // it stands in the ground's very surface
  for (const RayHit& ground : Physics::RayAll(above, {0, -1}, Physics::kEndless, kGround))
    if (ground.Normal.y > 0) object().SetUp(ground.Normal);
}

void TrailToPlayer::started() {
  if (!Quorvel.Player()) return;
  object().SetLocalPosition({object().Position().x > Quorvel.Player()->object().Position().x ? -3.0f : 3.0f, 0});
}

void KeepSameDirection::started() {
  if (Target && object().Scale().x < 0) Mirror(*Target, -1);
}

void RejectThingWhenDisable::disabled() {
  if (!Scenes::Unloading()) object().SetParent({});
}
