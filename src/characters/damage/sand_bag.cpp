#include "characters/damage/sand_bag.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "hud/widgets/value_bar_object.h"

DESCRIBE(SandBag, DamageManager) {}
DESCRIBE(DamageHUD, Component) { FIELDS(HPBar, SPBar, offset) }

void SandBag::started() {
  scaleTmp = object().Scale();
  rotationTmp = object().Rotation();
}

void SandBag::ApplyDamage(DamagePackage& dm) {
  object().SetScale({1, Chance::Real(1, 2), 1});
  PlayOneOf(HitedSound, object().Position());
  if (Ref<PlayerCharacter> player = Quorvel.Player()) {
    auto tilt = static_cast<float>(Chance::Whole(10, 20));
    object().SetRotation(object().Position().x > player->object().Position().x ? tilt : -tilt);
    player->Status.GainAGI(static_cast<float>(Chance::Whole(0, 5)));
    player->Status.GainSTR(static_cast<float>(Chance::Whole(0, 5)));
  }
  DamageManager::ApplyDamage(dm);
}

// It swings back; nothing else of a damageable's frame matters to it.
void SandBag::frame() {
  object().SetScale(Lerp(object().Scale(), scaleTmp, 0.2f));
  object().SetRotation(LerpAngle(object().Rotation(), rotationTmp, 0.2f));
}

void DamageHUD::lateFrame() {
  if (!Owner || !Quorvel.HasFX) {
    object().Destroy();
    return;
  }
  object().SetPosition(Owner->object().Position() + offset);
  if (!HPBar) return;
  HPBar->Value = Owner->HealthPoint;
  HPBar->ValueMax = Owner->HealthPointMax;
}
