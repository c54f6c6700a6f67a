#include "world/effects/sways.h"

#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"

DESCRIBE(Sway, Component) { FIELDS(Degrees, Seconds) }
DESCRIBE(LoopRotationAbit, Component) { FIELDS(Sound, Speed, Size, Offset) }
DESCRIBE(WaveUpDown, Component) { FIELDS(SpeedMin, SpeedMax, AngleSpeed, AngleSize, Size, RandomSizeY, Divide) }
DESCRIBE(HitEffect, Component) {
  FIELDS(SizeAfterHit, RotationPower, Pivot)
  METHODS(OnHit)
}
DESCRIBE(StartDot, Component) { FIELDS(ScaleTarget, StartSFX, MonoSound, Speed) }

static float swingNow(float speed) { return static_cast<float>(std::sin(Clock::Now() * speed)); }

void Sway::started() { SetEnabled(Quorvel.AdvancedShader); }

void Sway::frame() {
  const double phase = Clock::Now() / Seconds * 6.283 + static_cast<double>(object().Position().x);
  object().SetLocalRotation(Degrees * static_cast<float>(std::sin(phase) + 0.4 * std::sin(phase * 2.3)));
}

void LoopRotationAbit::started() {
  rest_ = object().Position();
  object().SetRotation(0);
  Run(Later(1, [this] { PlayOneOf(Sound, object().Position()); }));
}

void LoopRotationAbit::physicsStep() {
  const float swing = swingNow(Speed) * Clock::kPhysicsStep;
  object().SetPosition(rest_ + Vec3{0, swing * Quorvel.TimeScale});
  if (Quorvel.TimeScale != 0) target_ = Offset + Size * swing;
  object().SetRotation(LerpAngle(object().Rotation(), target_, 0.1f));
}

void WaveUpDown::enabled() {
  yTmp_ = Divide != 0 ? Chance::Real(-RandomSizeY, RandomSizeY) / Divide : 0;
  speed_ = Chance::Real(SpeedMin, SpeedMax);
}

void WaveUpDown::lateFrame() {
  object().SetRotation(object().Rotation() + AngleSize * swingNow(AngleSpeed) * 0.5f);
  object().SetPosition(object().Position() + Vec3{0, swingNow(speed_) * (Size + yTmp_)});
}

void HitEffect::enabled() {
  restTurn_ = object().Rotation();
  restScale_ = object().Scale();
}

void HitEffect::OnHit() {
  const float turn = Chance::Real(-RotationPower, RotationPower);
  object().SetPosition(object().Position() + Vec3(Pivot.xy() - Pivot.xy().Turned(turn)));
  object().SetRotation(object().Rotation() + turn);
  object().SetScale(object().Scale() * SizeAfterHit);
}

void HitEffect::frame() {
  constexpr float kBack = 0.2f;
  object().SetRotation(LerpAngle(object().Rotation(), restTurn_, kBack));
  object().SetScale(Lerp(object().Scale(), restScale_, kBack));
}

void StartDot::enabled() {
  if (MonoSound)
    Quorvel.Play2DSound(StartSFX, true);
  else
    PlayOneOf({StartSFX}, object().Position(), 1, 0);
}
