#include "world/interaction/tapped.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/ui/double_tap.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "quests/story/story_line.h"

DESCRIBE(InteractiveTriggerClick, Component) {
  FIELDS(Type, ActiveMethod)
  METHODS(DoActive)
}
DESCRIBE(InteractiveObject, Component) {
  FIELDS(ReceiverCallback)
  METHODS(Active)
}

void InteractiveTriggerClick::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  for (const Input::Finger& finger : Input::Touches()) {
    if (finger.phase != Input::Phase::Began || finger.overInterface) continue;
    for (const Ref<PickArea>& area : PickArea::Under(finger.position))
      if (&area->object() == &object()) {
        // The second half of a double tap would take the first back.
        const bool isSecond = DoubleTap::IsSecond(tappedAt_);
        if (isSecond && player->ObjectHavesting && object().IsBelow(player->ObjectHavesting)) return;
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
