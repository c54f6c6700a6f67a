#include "skills/objects/trimmings.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/shapes.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(BoundSFX, Component) {
  FIELDS(Rig, SFX, Active, CooldownMax, VolumeMult, Renderer, ParticleRender)
  METHODS(PlayBound, BackDepth, Activation)
}
DESCRIBE(SkillActive, Component) { FIELDS(EQPower, EQDuration, MaxDistance) }
DESCRIBE(SkillSpriteActivation, Component) {
  FIELDS(RendererSprite, SpriteActivated, Before, After)
  METHODS(Activation)
}
DESCRIBE(SkillTrigger, Component) {
  FIELDS(Light, LightFX)
  METHODS(Play)
}
DESCRIBE(TrailStopByVelocity, Component) { FIELDS(Rig, StopVelocity, Trail, DisableSpeed) }
DESCRIBE(RandomStartSFX, Component) { FIELDS(Audio, SFX, RandomDelayMax) }
DESCRIBE(ParticleSpeedController, Component) { FIELDS(Particles) }
DESCRIBE(ParticleDisabled, Component) { FIELDS(FX, LifeTime) }

void BoundSFX::started() {
  if (!ParticleRender) return;
  ParticleRender->Stops = [self = Ref(this)](Vec2 from, Vec2 to) {
    if (!self || !IsGroundBetween(from, to, 0)) return false;
    self->PlayBound();
    self->BackDepth();
    return true;
  };
}

void BoundSFX::touchBegan(const Touch& touch) {
  if (!Active || touch.IsTrigger) return;
  PlayBound();
  BackDepth();
}

void BoundSFX::PlayBound() {
  if (cooldown > 0 || SFX.empty()) return;
  PlayOneOf(SFX, object().Position(), VolumeMult);
  cooldown = CooldownMax;
}

void BoundSFX::BackDepth() {
  if (Renderer) Renderer->Order = -10;
  if (ParticleRender) ParticleRender->Order = -10;
}

void BoundSFX::Activation(bool active) {
  Active = active;
  if (!active && Rig) Rig->SetSimulated(false);
}

void BoundSFX::frame() {
  if (cooldown > 0) cooldown -= Clock::FrameTime();
}

void SkillActive::enabled() {
  if (!Quorvel.Player()) return;
  const float away = Distance(Quorvel.Player()->object().Position(), object().Position());
  const float nearness = std::clamp(MaxDistance / std::max(away, 0.001f), 0.001f, 2.0f);
  const auto share = [&](float full) { return std::min(std::max(full * nearness, 0.1f), full); };
  Quorvel.Eq(share(EQDuration), share(EQPower));
}

void SkillSpriteActivation::Activation() {
  if (RendererSprite) RendererSprite->Image = SpriteActivated;
  Show(Before, false);
  Show(After);
}

void SkillTrigger::Play() {
  Show(Light, false);
  Show(LightFX);
}

void TrailStopByVelocity::started() {
  if (!Trail) Trail = Get<::Trail>();
}

void TrailStopByVelocity::lateFrame() {
  if (Rig && Trail && Rig->Velocity().Length() < StopVelocity) Trail->Seconds = Lerp(Trail->Seconds, 0, DisableSpeed);
}

void RandomStartSFX::created() {
  if (Audio) Audio->PlayOnStart = false;
}

Routine RandomStartSFX::playLater() {
  co_await Seconds(Chance::Real(0, RandomDelayMax));
  if (!Audio || SFX.empty() || Audio->IsPlaying()) co_return;
  Audio->Clip = Chance::Pick(SFX);
  Audio->Play();
}

void ParticleSpeedController::frame() {
  if (Particles) Particles->SimulationSpeed = Quorvel.TimeScale > 0 ? 1 : 0;
}

void ParticleDisabled::disabled() {
  LetFade(FX);
  if (FX) FX->object().Destroy(LifeTime);
}
