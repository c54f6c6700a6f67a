#include "characters/damage/arrows.h"

#include "characters/damage/damage_object.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(ArrowStopChecker, Component) { FIELDS(MyRig, Normal, Hitted) }
DESCRIBE(PickingArrow, Component) { FIELDS(Item, Count, Delay) }
DESCRIBE(StickingRemover, Component) { FIELDS(TimeDuration) }

void ArrowStopChecker::lateFrame() {
  if (!MyRig) return;
  if (Normal && Hitted) {
    if (MyRig->Velocity() == Vec2()) {
      Hitted->Show();
      Normal->Hide();
    }
    if (object().Parent()) MyRig->SetSimulated(false);
  }
  if (!MyRig->Simulated) MyRig->SetKind(BodyKind::Static);
}

void PickingArrow::lateFrame() {
  if (delayCounter < Delay) {
    delayCounter += Clock::FrameTime();
    return;
  }
  const Ref<DamageObject> shot = Get<DamageObject>();
  if (object().IsDoomed() || (shot && shot->IsCompanions())) return;  // else some would be picked up twice, or be free
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory || Distance(player->object().Position(), object().Position()) > 3) return;
  player->Inventory->AddItemByItemData(Item, Count);
  object().Destroy();
}

void StickingRemover::frame() {
  if (object().Parent()) object().Destroy(TimeDuration);
}
