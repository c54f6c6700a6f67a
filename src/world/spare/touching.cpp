#include "world/spare/touching.h"

#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/item_equip.h"
#include "quests/story/story_line.h"
#include "skills/jobs/merchant/tank_skill.h"
#include "world/effects/pushers.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/side_scroll_camera.h"
#include "world/vehicles/bike.h"
#include "world/vehicles/wheels.h"

DESCRIBE(HitAndHideCollsion, Component) { FIELDS(Collisions, DistanceBack) }
DESCRIBE(HitedDead, Component) {}
DESCRIBE(ObjectSentry, Component) { FIELDS(Tag) }
DESCRIBE(InteractiveTriggerClick, Component) {
  FIELDS(Type, ActiveMethod)
  METHODS(DoActive)
}
DESCRIBE(InteractiveObject, Component) {
  FIELDS(ReceiverCallback)
  METHODS(Active)
}
DESCRIBE(WheelDestroyer, Component) { FIELDS(Parrent, DestroyTag) }

void HitAndHideCollsion::started() { Collisions.push_back(Get<Collider>()); }

void HitAndHideCollsion::touchBegan(const Touch& touch) {
  if (!touch.IsTrigger) return;
  hitter_ = touch.OtherObject;
  switchColliders(false);
}

void HitAndHideCollsion::frame() {
  if (hitter_ && Distance(hitter_->Position(), object().Position()) > DistanceBack) switchColliders(true);
}

void HitAndHideCollsion::switchColliders(bool on) const {
  for (const Ref<Collider>& listed : Collisions)
    if (listed) listed->Get<Collider>()->SetEnabled(on);
}

void InteractiveTriggerClick::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.phase != Input::Phase::Began || finger.overInterface) continue;
    for (const Ref<PickArea>& area : PickArea::Under(finger.position))
      if (&area->object() == &object()) {
        Log::Info("Clicking...");
        return DoActive(player->object());
      }
  }
}

void InteractiveTriggerClick::DoActive(Ref<Object> player) {
  if (Quorvel.HUD && Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->OnSelectActive(object());
  if (Type == InteractType::CallHUD && Quorvel.HUD) Quorvel.HUD->object().SendUpward(ActiveMethod, object());
  if (Type == InteractType::CallPlayer) {
    if (player) player->SendUpward(ActiveMethod, Ref<InteractiveTriggerClick>(this));
  } else {
    object().SendUpward(ActiveMethod, player);
  }
  if (Quorvel.story) Quorvel.story->OnThingDoAction(object(), "DoActive");
}

void InteractiveObject::Active(Ref<Object> player) {
  if (player) player->Send(ReceiverCallback, object());
}

void WheelDestroyer::touchBegan(const Touch& touch) {
  if (Parrent && touch.OtherObject && touch.OtherObject->HasTag(DestroyTag)) Parrent->Destroy();
}
