#include "core/behaviours/fitting.h"

#include <algorithm>
#include <cmath>

#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"

DESCRIBE(SwingRect, Component) { FIELDS(CriticalSoundFX, Speed, Scale) }

void SwingRect::started() {
  swing_ = static_cast<float>(Chance::Whole(50, 400)) / 100;
  Quorvel.Play3DSound(CriticalSoundFX, object().Position(), Quorvel.SFXVolume);
}
void SwingRect::physicsStep() {
  DeltaTime += Speed * Clock::FrameTime();
  const float size = std::clamp(swing_ * std::sin(DeltaTime), 1.0f, 2.0f);
  object().SetScale(Lerp(object().Scale(), Vec3(Scale * (size + 0.2f), Scale * size, Scale), 0.2f));
}
