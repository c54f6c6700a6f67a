#include "hud/panels/sleep_and_death.h"

#include "characters/body/character_system.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "hud/player_hud.h"
#include "hud/widgets/gauges.h"
#include "quests/log/player_quests_manager.h"
#include "world/scene/side_scroll_camera.h"

DESCRIBE(GUISleeping, Component) { FIELDS(Black) }

DESCRIBE(DeadGrayScale, Component) { FIELDS(GrayScaleImage, Speed) }

DESCRIBE(GUIPermadeath, Component) {
  FIELDS(Fader, AdvancedFX, DeadSounds, SoundPlayer)
  METHODS(Back)
}

// --- sleep

void GUISleeping::Sleep() {
  alpha_ = 0;
  Run(sleeping());
}

Routine GUISleeping::sleeping() {
  alphaTarget_ = 1;
  if (Quorvel.HUD) Quorvel.HUD->Fade(2);
  co_await Seconds(1);
  if (Quorvel.playerManager) Quorvel.playerManager->SaveGame();
  if (Quorvel.playerQuest) Quorvel.playerQuest->FocusToNextSuccessQuest();
  alphaTarget_ = 0;
  for (const Ref<CharacterSystem>& somebody : Find::All<CharacterSystem>()) {
    if (!somebody) continue;
    if (somebody->object().Parent()) somebody->PopBike();
    somebody->object().SendUpward("DayPassed");
  }
  Quorvel.Sleeping = false;  // another night may follow in the same place
}

void GUISleeping::frame() {
  if (!Black) return;
  alpha_ = Lerp(alpha_, alphaTarget_, 30 * Clock::FrameTime());
  Black->Tint.a = alpha_;
  Black->object().Show(alpha_ > 0.1f);
}

// --- death

void DeadGrayScale::enabled() {
  setAlpha(0);
  AlphaBlend = 0;
  Run(capture());
}

Routine DeadGrayScale::capture() {
  hideAllUI();
  Frame::WantPicture();
  co_await EndOfFrame();
  SSTexture = Screen::Capture();
  if (GrayScaleImage) GrayScaleImage->Shown = toSprite(SSTexture);
}

Picture DeadGrayScale::FlipTextureVertically(const Picture& texture) { return Screen::UpsideDown(texture); }

void DeadGrayScale::hideAllUI() {
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  for (const char* tag : {"NumFX", "Option"})
    for (const Ref<Object>& thing : Find::Tagged(tag)) thing->Destroy();
  for (const Ref<GUIHPTarget>& bar : Find::All<GUIHPTarget>()) bar->object().Destroy();
}

void DeadGrayScale::frame() {
  if (!GrayScaleImage || !GrayScaleImage->Shown) return;
  AlphaBlend = std::min(1.0f, AlphaBlend + Speed * Clock::FrameTime());
  setAlpha(AlphaBlend);
}

void DeadGrayScale::setAlpha(float alpha) {
  if (GrayScaleImage) GrayScaleImage->Tint.a = alpha;
}

// --- the end

void GUIPermadeath::created() {
  if (SoundPlayer) {
    SoundPlayer->Clip = Chance::Pick(DeadSounds);
    SoundPlayer->Volume = Quorvel.SFXVolume;
    SoundPlayer->Play();
  }
  Input::ShowPointer(true);
  if (const Ref<SideScrollCamera> camera = Find::First<SideScrollCamera>()) camera->object().Destroy();
  Show(AdvancedFX, Quorvel.GameMode > 1);
}

void GUIPermadeath::Back() { Run(leaving()); }

Routine GUIPermadeath::leaving() {
  Show(Fader);
  co_await Seconds(0.2f);
  Quorvel.BackToMainmenuScene();
}
