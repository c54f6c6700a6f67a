#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "hud/controls/gui_interactive.h"
#include "hud/feedback/notices.h"
#include "hud/player_hud.h"
#include "hud/widgets/gauges.h"
#include "hud/widgets/value_bar.h"
#include "world/scene/side_scroll_camera.h"

// What the player looks at, the black screen between scenes, and the small services of the screen.

// --- the camera

void PlayerHUD::BackToFocusPlayer() {
  if (const Ref<SideScrollCamera> camera = Facade::FindSSCamera()) camera->FocusingPlayer();
}

void PlayerHUD::OnFocusObject(Ref<Object> obj) { OnFocusObject(obj, Vec3(0, 0, -6)); }

void PlayerHUD::OnFocusObject(Ref<Object> obj, Vec3 offset, bool) { OnFocusObject(obj, offset + Vec3(0, 0, -6)); }

// Whatever belongs to the thing hears of it, and whatever belonged to the last one.
void PlayerHUD::OnFocusObject(Ref<Object> obj, Vec3 offset) {
  const Ref<Object> before = FocusedObject;
  FocusedObject = obj;
  if (!obj) {
    if (!before) return;
    for (const Ref<Object>& part : before->Children()) {
      part->SendUpward("OnUnFocused");
      part->SendUpward("OnSpecting", false);
    }
    return;
  }
  if (!Camera::Main()) return;
  if (const Ref<SideScrollCamera> camera = Facade::FindSSCamera()) camera->DirectFocus(obj, offset);
  for (const Ref<Object>& part : obj->Children()) {
    if (const Ref<PlayerCharacter> player = Quorvel.Player()) part->SendUpward("OnFocused", player->object());
    part->SendUpward("OnSpecting", true);
  }
}

Vec2 PlayerHUD::GetWorldSpaceUIposition(Vec3 place) const {
  const Ref<::Canvas> canvas = Canvas ? ::Canvas::Of(Canvas->object()) : nullptr;
  return canvas ? canvas->FromWorld(place + Vec3(0, 1)) : Vec2();
}

// --- the black screen

void PlayerHUD::Fade(float fadeVolume) {
  if (!Fading) return;
  if (BlackTexture) BlackTexture->Tint = Colors::Black;
  alphaColor_ = fadeVolume;
}

void PlayerHUD::StartBlack() {
  animationFade_ = false;
  if (BlackTexture) BlackTexture->Tint = Colors::Black;
  alphaColor_ = 2;
}

void PlayerHUD::stepFade() {
  if (!BlackTexture) return;
  const bool isClear = BlackTexture->Tint.a <= 0;
  if (Fading && isClear) startGameFirst_ = false;
  BlackTexture->object().Show(Fading && !isClear);
  if (!Fading || isClear || !animationFade_) return;
  alphaColor_ -= (startGameFirst_ ? 0.7f : 1.0f) * Clock::FrameTime();
  BlackTexture->Tint.a = std::clamp(alphaColor_, 0.0f, 1.0f);
}

// --- small services

// It can still be touched, and is seen again once the options have gone.
void PlayerHUD::HideJoyStick() {
  if (!JoyStick) return;
  JoyStick->Reset();
  Close(JoyStick->Ring);
}

void PlayerHUD::AddLog(std::string_view log, bool replace) {
  if (!Log) return;
  if (replace) Log->Text.clear();
  Log->Text += log;
  Log->Text += '\n';
}

void PlayerHUD::ShowLoaderBar(float durationSec) {
  if (!LoaderBar) return;
  LoaderBar->SetBar(0, durationSec);
  LoaderBar->object().Show();
}

void PlayerHUD::SetBigNPCIcon(const Picture& icon) {
  if (!icon || !IconNPCBig) return;
  IconNPCBig->Shown = icon;
  IconNPCBig->object().Show();
}

void PlayerHUD::ResetBigIcon() { Close(IconNPCBig); }

void PlayerHUD::ShowMiniText(const std::string& text) {
  if (TextDialog) TextDialog->ShowText(text);
}

void PlayerHUD::ShowNote(const std::string& text) {
  if (Note) Note->ShowDialog(text);
}

void PlayerHUD::SetHPTargetBar(Ref<DamageManager> target) {
  if (!HpTargetInstance || !target || !Quorvel.HasFX) return;
  if (target->HPBar) return target->HPBar->SetTimeDuration();
  const Ref<Object> made = Object::Copy(HpTargetInstance->object(), HpTargetCanvas ? HpTargetCanvas : object());
  if (!made) return;
  target->HPBar = made->Get<GUIHPTarget>();
  target->HPBar->SetTarget(target);
}

void PlayerHUD::JoySetSelected(Ref<Object> obj) {
  if (const Ref<GUIInteractive> prompt = obj ? obj->Get<GUIInteractive>() : nullptr) prompt->SetSelected();
}

void PlayerHUD::RemoveJoySelected() {
  if (Selector) Selector->Destroy();
}

Routine PlayerHUD::RestoreRamDekay(float time) {
  co_await Seconds(time);
  Quorvel.RestoreRam();
}

void PlayerHUD::Hay() { Quorvel.PlayAtPlayerSound(SoundHay); }
