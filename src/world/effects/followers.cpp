#include "world/effects/followers.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/time/clock.h"

DESCRIBE(MagicTrail, Component) { FIELDS(Self, HitFX, Size, LifeTime) }
DESCRIBE(MoveToPlayer, Component) {}
DESCRIBE(ParrentNull, Component) { FIELDS(LifeTime) }
DESCRIBE(SellingProps, Component) { FIELDS(FX, Offset, DestryTime) }

void MagicTrail::ApplyTarget(Ref<Object> target, Vec3 offset) {
  Target = target;
  offsetTarget_ = offset;
}

void MagicTrail::started() {
  object().Destroy(10);
  offsetRandom_ = {Chance::Real(-Size, Size), Chance::Real(-Size, Size)};
  if (!HitFX) return;
  HitFX->PlayOnStart = false;
  HitFX->Stop();
}

// It is seen at the caster's hand for one frame.
void MagicTrail::lateFrame() {
  constexpr float kSparkling = 0.2f;
  const bool isFirst = timeTmp_ <= 0;
  timeTmp_ += Clock::FrameTime();
  if (isFirst) return;
  if (Target) {
    object().SetPosition(Target->Position() + offsetTarget_ + offsetRandom_);
    if (!std::exchange(hasHit_, true) && HitFX) HitFX->Play();
  }
  if (timeTmp_ > kSparkling && Self) Self->Stop();
}

void MoveToPlayer::physicsStep() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) object().SetPosition(player->object().Position().xy());
}

void ParrentNull::enabled() {
  object().SetParent({});
  object().Destroy(LifeTime);
}

void SellingProps::destroyed() { SpawnEffect(FX, object().Position() + Offset, DestryTime); }
