#include "minigames/space_war/space_bullets.h"

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "minigames/space_war/space_war_game_play.h"

DESCRIBE(BulletSpace, Component) { FIELDS(Type, Damage, Speed, Aim, MyRig, Actived, FX, SFX) }
DESCRIBE(EnemyBullet, Component) {
  FIELDS(MyRig, Direction, Speed, Damage, FX)
  METHODS(ApplyDirection)
}

void BulletSpace::enabled() {
  positionToGo = object().Position();
  dir = positionToGo - targetVector;
  randomY = Chance::Real(-Aim, Aim);
}

void BulletSpace::physicsStep() {
  if (Actived) {
    positionToGo += (Type == 1 ? homingDirection() * Speed : Vec3(Speed, randomY)) * Clock::FrameTime();
    if (MyRig) MyRig->MoveTo(positionToGo.xy());
  }
  const Vec3 here = object().Position();
  if (here != dir) object().SetRotation(Facade::LookAt2D(dir, here));
  dir = here;
}

Vec3 BulletSpace::homingDirection() {
  const Vec3 here = object().Position();
  if (!choosedTarget && Shooter)
    for (const Ref<Object>& enemy : Find::Tagged("Enemy")) {
      const float distance = Distance(enemy->Position(), Shooter->Position());
      if (distance >= closedTarget || enemy->Position().x <= here.x) continue;
      closedTarget = distance;
      selectedTarget = enemy;
    }
  if (selectedTarget) {
    choosedTarget = true;
    targetVector = selectedTarget->Position() - here;
  }
  return targetVector.Normalized();
}

void BulletSpace::touchBegan(const Touch& touch) {
  if (!Actived || !touch.OtherObject || !touch.OtherObject->HasTag("Enemy")) return;
  touch.OtherObject->SendUpward("ApplyDamage", Numbers::ToInt(Chance::Real(Damage * 0.5f, Damage * 1.5f)));
  Actived = false;
  if (MyRig) {
    MyRig->Push({Speed * 0.5f, Chance::Real(-Speed * 0.5f, Speed * 0.5f)});
    MyRig->SetGravityScale(1);
  }
  SpawnEffect(FX, object().Position() + Vec3(1, 0), 3);
  PlayOneOf(SFX, object().Position());
  if (Type == 1) object().Destroy();
}

void EnemyBullet::physicsStep() {
  position += Direction * Speed * Clock::FrameTime();
  if (MyRig) MyRig->MoveTo(position.xy());
}

void EnemyBullet::touchBegan(const Touch& touch) {
  if (IsDoomed() || !touch.OtherObject || !touch.OtherObject->HasTag("Player")) return;
  if (GamePlay) GamePlay->Hit(Damage);
  SpawnEffect(FX, object().Position(), 3);
  object().Destroy();
}
