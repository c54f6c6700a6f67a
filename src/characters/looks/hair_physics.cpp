#include "characters/looks/hair_physics.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"

DESCRIBE(HairPhysics, Component) { FIELDS(Hair, PhysicsHair16, PhysicsHair17) }
DESCRIBE(SnapToClosedTransform, Component) {}

void SnapToClosedTransform::lateFrame() {
  if (const Ref<Object> parent = object().Parent()) object().SetUp((parent->Position() - object().Position()).xy());
}

void HairPhysics::frame() {
  if (!Hair) return;
  if (physicHair) physicHair->SetLocalPosition({});
  if (Hair->Image == seen_) return;
  seen_ = Hair->Image;
  if (physicHair) physicHair->Destroy();
  physicHair = {};
  std::string style = seen_ ? seen_.Name() : "";
  if (style == "hair16") physicHair = SpawnEffect(PhysicsHair16, object().Position(), 0, object());
  if (style == "hair17") physicHair = SpawnEffect(PhysicsHair17, object().Position(), 0, object());
  if (Ref<PlayerCharacter> player = object().GetUpward<PlayerCharacter>()) player->ApplyRenderer();
}
