#include "minigames/space_war/player_ship.h"

#include "characters/looks/player_appearance.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "engine/drawing/sprite.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "minigames/space_war/space_bullets.h"
#include "minigames/space_war/space_war_game_play.h"

DESCRIBE(LevelUp, Component) { FIELDS(RankSprite) }
DESCRIBE(PlayerShip, Component) {
  FIELDS(MyRig, Renderer, InzSpeed, Bullet, SpecialBullet, MuzzleFX, ShootOffset, SoundShooting, SoundFly, ShootDelay,
         Damage, Special, LevelUp, WingTrails)
  METHODS(ApplySpeed, ApplyPosition, Move)
}
DESCRIBE(PlayerHead, Component) { FIELDS(Parts) }

void LevelUp::showRank(int32_t level) {
  for (const Ref<Object>& star : RankSprite) Show(star, level-- > 0);
}

// --- the ship

void PlayerShip::enabled() {
  if (Renderer) myColor = Renderer->Tint;
  speed = InzSpeed;
  firstDamage_ = Damage;
  targetPosition = object().Position();
}

void PlayerShip::ResetGame() {
  Run(hideWings(1));
  ApplyPosition({});
  if (MyRig) MyRig->SetVelocity({});
  press = Special = false;
  ShootDelay = 0.4f;
  Level = 1;
  speed = InzSpeed;
  Damage = firstDamage_;
}

// Or they would draw the whole way back to the middle.
Routine PlayerShip::hideWings(float sec) {
  ShowAll(WingTrails, false);
  co_await Seconds(sec);
  ShowAll(WingTrails, true);
}

void PlayerShip::OnHit(Color colour) {
  if (Renderer) Renderer->Tint = colour;
}

void PlayerShip::ApplyPosition(Vec3 position) {
  object().SetPosition(position);
  targetPosition = position;
}

void PlayerShip::frame() {
  if (specialCooldown > 0) specialCooldown -= Clock::FrameTime();
  if (Level >= 2) ShootDelay = Level >= 4 ? 0.1f : 0.2f;
  if (Level >= 4) Special = true;
  if (Renderer) Renderer->Tint = Lerp(Renderer->Tint, myColor, 0.1f);
  load();
  if (MyRig && Clock::Scale() > 0) obey();
}

void PlayerShip::load() {
  readyShoot = shootingTimeTmp >= ShootDelay;
  if (!readyShoot) shootingTimeTmp += Clock::FrameTime();
}

void PlayerShip::obey() {
  if (GamePlay) Show(GamePlay->MobileController);
  targetPosition += Vec3(Input::Axis("Horizontal"), Input::Axis("Vertical")) * speed * Clock::FrameTime();
  if (Input::WasPressed("Hit"))
    press = true;
  else if (!Input::IsHeld("Hit"))
    press = false;
  else if (press && readyShoot)
    shoot();
  MyRig->MoveTo(targetPosition.xy());
}

void PlayerShip::touching(const Touch& touch) {
  if (touch.OtherObject && touch.OtherObject->HasTag("Blocker")) targetPosition = object().Position();
}

void PlayerShip::shoot() {
  const Vec3 nozzle = object().Position() + ShootOffset;
  if (const Ref<Object> flash = SpawnEffect(MuzzleFX, nozzle, 2)) flash->SetParent(&object());
  fire(Bullet, nozzle, Damage, 3);
  if (Special && specialCooldown <= 0) {
    fire(SpecialBullet, nozzle, Damage * 100, 10);
    specialCooldown = 2;
  }
  shootingTimeTmp = 0;
  readyShoot = false;
  Quorvel.Play3DSound(SoundShooting, nozzle, Quorvel.SFXVolume / 2);
}

void PlayerShip::fire(const Ref<BulletSpace>& kind, Vec3 from, float damage, float life) {
  const Ref<Object> shot = kind ? SpawnEffect(&kind->object(), from, life) : nullptr;
  if (!shot) return;
  shot->Get<BulletSpace>()->Shooter = &object();
  shot->Get<BulletSpace>()->Damage = damage;
}

// --- its pilot

void PlayerHead::enabled() {
  std::vector<std::string> look = Texts::Split(SaveTool::GetString(Quorvel.PlayerUID() + "_APPEAR"), ',');
  look.resize(3);
  Face = Numbers::IntOr0(look[0]);
  Eye = Numbers::IntOr0(look[1]);
  Hair = Numbers::IntOr0(look[2]);
}

void PlayerHead::frame() {
  if (Parts.size() >= 3) PlayerAppearance::Draw(Parts, Face, Eye, Hair);
}
