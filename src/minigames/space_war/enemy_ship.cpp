#include "minigames/space_war/enemy_ship.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "minigames/space_war/space_bullets.h"
#include "minigames/space_war/space_war_game_play.h"
#include "minigames/space_war/stage_helpers.h"

DESCRIBE(EnemyShip, Component) {
  FIELDS(Type, Level, MyRig, Direction, RandomDirection, SpeedMin, SpeedMax, RandomScale, RotaionSpeed, DistanStay,
         HasForce, HP, HPByScale, Damage, ScorePlus, Bullet, ShootingDelay, ShootingRate, StartShootingLevel,
         StartAimLevel, Aim, Renderer, FXTextPopUp, FXFollow, FX, Driver, FXSizeFromScale, SFXHit, SFXExplosion,
         ShootingSFXs, VolumeMult)
  METHODS(ApplyDamage, ApplyColor, Shoot, JustRemove)
}
DESCRIBE(AlienDriver, Component) {
  FIELDS(MyRig, TextPop, DriverSprites, DriverRenderer, BloodFX, HittedSFXs)
  METHODS(ApplyDamage)
}
DESCRIBE(SpaceEnemySpawner, Component) { FIELDS(EnemyObjects, TimeDelaySpawn, GamePlay) }

static void floatText(const Ref<FXTextUp>& kind, std::string_view text, Vec3 place, float size, Color colour) {
  const Ref<Object> made = Quorvel.HasFX && kind ? Object::Copy(kind->object(), place) : nullptr;
  if (!made) return;
  FXTextUp& rising = *made->Get<FXTextUp>();
  rising.FontSize = Quorvel.GUIScale * size;
  rising.Gravity = 0;
  rising.Pop(text, 1, colour, false);
}

// --- a ship

void EnemyShip::enabled() {
  if (RandomDirection) {
    const float spread = Chance::Real(-1, 1);
    Direction.y = Chance::Real(-spread / 2, spread / 2);
  }
  const float scale = Chance::Real(RandomScale.x, RandomScale.y);
  object().SetScale(scale);
  if (HPByScale) HP *= scale;
  myScale = object().Scale();
  if (Renderer) myColor = Renderer->Tint;
  hp = HP;
}

void EnemyShip::setOff() {
  currentSpeed = std::clamp(Level, 1.0f, 5.0f) / 5 * Chance::Real(SpeedMin, SpeedMax);
  startPosition = object().Position();
  aim = Aim && Level >= StartAimLevel;
}

void EnemyShip::frame() {
  if (Renderer) Renderer->Tint = Lerp(Renderer->Tint, myColor, 0.1f);
  object().SetScale(Lerp(object().Scale(), myScale, 0.1f));
  if (!player) player = Find::Named("PlayerShip");
  if (!std::exchange(updateted, true)) return setOff();
  shootInTime();
  if (RotaionSpeed > 0) object().SetRotation(object().Rotation() + RotaionSpeed * Clock::FrameTime());
  if (hp <= 0) return dead();
  if (Distance(object().Position(), startPosition) >= DistanStay) return JustRemove();
  if (!MyRig || Clock::Scale() == 0) return;
  if (aim && facesPlayer()) steer();
  MyRig->Push(Direction.xy() * currentSpeed * 0.01f);
}

bool EnemyShip::facesPlayer() const { return player && object().Position().x > player->Position().x; }

void EnemyShip::steer() {
  const float yTarget = std::clamp(player->Position().y - object().Position().y, -1.0f, 1.0f);
  Direction.y = yTarget;
  if (yToGo == yTarget) return;
  MyRig->SetVelocity(MyRig->Velocity() * Vec2(1, 0.9f));
  yToGo = Lerp(yToGo, yTarget, 0.1f);
}

void EnemyShip::shootInTime() {
  if (Level < StartShootingLevel || !Bullet || !facesPlayer()) return;
  if (shootingTmp < ShootingDelay) {
    shootingTmp += Clock::FrameTime();
    return;
  }
  Shoot();
  shootingTmp = 0;
}

void EnemyShip::Shoot() {
  if (ShootingRate * 100 < static_cast<float>(Chance::Whole(0, 101)) || !Bullet || !player) return;
  const Vec3 here = object().Position(), way = (player->Position() - here).Normalized();
  PlayOneOf(ShootingSFXs, here);
  const Ref<Object> shot = SpawnEffect(&Bullet->object(), here, 5);
  if (!shot) return;
  shot->Get<EnemyBullet>()->Direction = way;
  shot->Get<EnemyBullet>()->GamePlay = GamePlay;
}

void EnemyShip::ApplyDamage(float damage) {
  PlayOneOf(SFXHit, object().Position());
  if (Renderer) Renderer->Tint = Colors::Red;
  floatText(FXTextPopUp, Str(damage), object().Position(), 3, Colors::White);
  object().SetScale(myScale * 1.3f);
  hp -= damage;
  if (!MyRig) return;
  const float back = Chance::Real(0.1f, 10);
  const Vec2 push(back, Chance::Real(-1, 1));
  HasForce ? MyRig->AddForce(push) : MyRig->Push(push);
}

void EnemyShip::touchBegan(const Touch& touch) {
  if (IsDoomed() || !touch.OtherObject || !touch.OtherObject->HasTag("Player")) return;
  if (GamePlay) GamePlay->Hit(Damage);
  dead();
}

void EnemyShip::dead() {
  if (IsDoomed()) return;
  if (!SFXExplosion.empty()) Quorvel.Play2DSound(Chance::Pick(SFXExplosion), true, Quorvel.SFXVolume * VolumeMult);
  if (GamePlay) GamePlay->AddScore(ScorePlus, Type);
  const Ref<Object> puff = SpawnEffect(FX, object().Position(), 3);
  if (const Ref<ParticleSizeSetup> size = puff && FXSizeFromScale ? puff->Get<ParticleSizeSetup>() : nullptr)
    size->ApplySize(object().Scale().x);
  throwOutPilot();
  object().Destroy();
}

void EnemyShip::throwOutPilot() const {
  const Ref<Object> pilot = SpawnEffect(Driver, object().Position(), 8);
  const Ref<Body> body = pilot ? pilot->Get<Body>() : nullptr;
  if (!body) return;
  const float ahead = Chance::Real(-5, -1);
  body->Push({ahead, Chance::Real(1, 3)});
  body->Spin(Chance::Real(-1, 1));
}

void EnemyShip::disabled() {
  if (FXFollow && FXFollow->object().IsShown() && !Scenes::Unloading()) FXFollow->DetachAndFade();
}

// --- its pilot

void AlienDriver::started() { gamePlay = Find::First<SpaceWarGamePlay>(); }

void AlienDriver::ApplyDamage(float) {
  const Vec3 here = object().Position();
  PlayOneOf(HittedSFXs, here);
  SpawnEffect(BloodFX, here, 3);
  const int32_t points = Chance::Whole(1, 3);
  floatText(TextPop, Str("+", points), here, 2, Colors::Yellow);
  if (Chance::Whole(0, 101) <= 24) applySprite();
  if (MyRig) MyRig->Push({Chance::Real(0, 5), 0});
  if (gamePlay) gamePlay->AddScore(points, 0);
}

void AlienDriver::applySprite() {
  if (DriverSprites.empty()) return;
  indexDead = std::min(indexDead + 1, static_cast<int32_t>(DriverSprites.size()) - 1);
  if (DriverRenderer) DriverRenderer->Image = DriverSprites[static_cast<size_t>(indexDead)];
}

// --- waves

void SpaceEnemySpawner::frame() {
  if (timeTmp < TimeDelaySpawn) {
    timeTmp += Clock::FrameTime();
    return;
  }
  Log::Info("Spawn a wave of ", NumSpawn);
  for (int32_t i = 0; i < NumSpawn; i++) spawnOne();
  timeTmp = 0;
}

void SpaceEnemySpawner::spawnOne() {
  const Ref<EnemyShip> kind = Chance::Pick(EnemyObjects);
  if (!kind) return;
  const float band = object().Scale().y;
  const Ref<Object> made = Object::Copy(kind->object(), object().Position() + Vec3(0, Chance::Real(-band, band)));
  if (!made) return;
  made->Get<EnemyShip>()->Level = Level;
  made->Get<EnemyShip>()->GamePlay = GamePlay;
}
