#include "characters/looks/character_cam_preview.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"

DESCRIBE(CharacterCamPreview, Component) {
  FIELDS(FocusObject, Offset, Cam, Output, timeRefresh)
  METHODS(RefreshPreview)
}

void CharacterCamPreview::RefreshPreview() {
  if (Cam) Cam->SetEnabled(true);
  timeRefresh = 0.1f;
}

void CharacterCamPreview::physicsStep() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  if (!FocusObject) FocusObject = player->object();
  object().SetPosition(FocusObject->Position() + Offset);
}

void CharacterCamPreview::lateFrame() {
  if (!Cam) return;
  if (Output) Output->Shown = Cam->Drawing();
  // However long the last frame took, one is drawn after each change.
  if (timeRefresh <= 0) Cam->SetEnabled(false);
  timeRefresh -= Clock::FrameTime();
}
