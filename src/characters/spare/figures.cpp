#include "characters/spare/figures.h"

#include "characters/body/movement_aids.h"
#include "characters/looks/face_parts.h"
#include "characters/looks/job_icon.h"
#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "persistence/game/character_manager.h"
#include "quests/achievements/achievement_system.h"

DESCRIBE(SnapToClosedTransform, Component) {}

DESCRIBE(HairPhysics, Component) { FIELDS(Hair, PhysicsHair16, PhysicsHair17) }
DESCRIBE(MaskCombo, Component) { FIELDS(SpriteRender, Mask) }
DESCRIBE(InGameJobIcon, JobIcon) { FIELDS(NoJob) }
DESCRIBE(EyeRays, Component) { FIELDS(tmp) }
DESCRIBE(Monster, Component) {}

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

void MaskCombo::lateFrame() {
  if (SpriteRender && Mask) Mask->Image = SpriteRender->Image;
}

void InGameJobIcon::frame() {
  if (Ref<PlayerCharacter> player = Quorvel.Player())
    show(player->Status.JobIndex, player->Status.JobClassIndex, NoJob);
}
