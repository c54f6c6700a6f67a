#include "world/effects/faders.h"

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/drawing/shapes.h"
#include "engine/time/clock.h"

DESCRIBE(Fader, Component) { FIELDS(SpriteRender, ColorTarget, Speed, TimeAfter) }
DESCRIBE(OnEnableFader, Component) { FIELDS(SpriteRender, Speed, Alpha) }
DESCRIBE(SpriteAlpha, Component) { FIELDS(SpritePlane, StartAlpha, Speed, DestroyAfterInvisible) }
DESCRIBE(StartFader, Component) { FIELDS(Renderers, StartAlpha, FadeSpeed, TargetAlpha) }
DESCRIBE(TextFader, Component) {
  FIELDS(Mesh, MainText, StartBlendTime, BlendingSpeed)
  METHODS(RestartFade)
}

static void setAlpha(const Ref<Sprite>& picture, float alpha) {
  if (picture) picture->Tint.a = std::clamp(alpha, 0.0f, 1.0f);
}

void Fader::lateFrame() {
  if (timeTmp_ < TimeAfter)
    timeTmp_ += Clock::FrameTime();
  else if (SpriteRender)
    SpriteRender->Tint = Lerp(SpriteRender->Tint, ColorTarget, Speed);
}

void OnEnableFader::created() { setAlpha(SpriteRender, 0); }

void OnEnableFader::lateFrame() {
  alpha_ = Lerp(alpha_, target_, Speed);
  setAlpha(SpriteRender, alpha_);
}

void SpriteAlpha::started() {
  alpha_ = StartAlpha;
  setAlpha(SpritePlane, alpha_);
}

void SpriteAlpha::frame() {
  if (!SpritePlane) return;
  setAlpha(SpritePlane, alpha_);
  if (DestroyAfterInvisible && alpha_ <= 0) object().Destroy();
  alpha_ += Speed * Clock::FrameTime();
}

void StartFader::frame() {
  alpha_ = std::max(0.0f, std::min(alpha_ + FadeSpeed * Clock::FrameTime(), TargetAlpha));
  for (const Ref<Sprite>& picture : Renderers) setAlpha(picture, alpha_);
}

void TextFader::RestartFade() {
  startAlpha_ = 1;
  timeTmp_ = 0;
  showAt(1);
  Log::Info("Restart <color=yellow>Fade</color>");
}

void TextFader::frame() {
  if (!Quorvel.HasFX || !MainText) return;
  if (MainText->Text.find_first_not_of("0123456789,") == std::string::npos)
    MainText->Text = Facade::ToMoneyFormat(MainText->Text);
  if (timeTmp_ >= StartBlendTime) {
    showAt(startAlpha_);
    startAlpha_ = Lerp(startAlpha_, 0, BlendingSpeed);
  }
  timeTmp_ += Clock::FrameTime();
}

void TextFader::showAt(float alpha) {
  if (!MainText) return;
  MainText->Tint.a = alpha;
  if (Mesh) Mesh->Tint = MainText->Tint;
}
