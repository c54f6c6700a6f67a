#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

// Getting on, staying on, and the ways of coming off.

namespace {
constexpr int kRidingStand = 9;
constexpr float kTurningTilt = 100 * kDegrees;  // a hundred radians: whole turns, and the nose up by 30 degrees
constexpr const char* kCrashedEvent = "BIKECRASHED";

void comeBackAtHome() {
  if (Ref<SceneLoader> loader = Quorvel.sceneLoader)
    loader->PreviousScene = loader->StayingScene = loader->SceneKey = "myhouse";
}
}  // namespace

void Bike::Driving() {
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->IsAlive) return;
  if (player->Status.RestLevel > 0) player->Rest(0);
  if (Quorvel.save) Quorvel.save->BikeRiding(UID, true);
  player->IsShowLeg = false;
  seat(*player, object());
  object().SetRotation(object().Scale().x > 0 ? -20.0f : 25.0f);
  ResetVelocity();
}

void Bike::DriveThis(Ref<Object> bike) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->IsAlive) return;
  seat(*player, bike);
  ResetVelocity();
}

void Bike::seat(PlayerCharacter& player, const Ref<Object>& bike) {
  player.startDriving();
  player.FlipDirectly(-1);  // as the seat faces
  ScaleFlip = oldscale = {object().Scale().x < 0 ? -1.0f : 1.0f, 1};
  Driver = player.object();
  keepSeated(bike);
  player.StandType = kRidingStand;
  if (player.animator) player.animator->SetInt("StandType", kRidingStand);
}

void Bike::keepSeated(const Ref<Object>& bike) {
  if (!Driver || !Seat) return;
  Driver->SetParent(bike);
  Driver->SetPosition(Seat->Position());
  Driver->SetRotation(Seat->Rotation());
  Driver->SetScale(Seat->Scale());
}

void Bike::Pop() {
  driverRig = {};
  Driver = {};
  Rided = false;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (player) player->GetOff();
  if (Audio && !SoundCrash.empty()) Audio->PlayOnce(Chance::Pick(SoundCrash), VolumeRunBike * Quorvel.SFXVolume);
  if (player) player->GoIdle();
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
}

// --- the physics step of a ridden vehicle

void Bike::carryRider() {
  if (driverRig) {
    driverRig->SetSimulated(false);
    if (CanRunItself) driverRig->SetKind(BodyKind::Static);
  } else {
    driverRig = Driver->Get<Body>();
  }
  if (Seat && Distance(Driver->Position(), Seat->Position()) > LengthofBike) {
    if (timeExist > 1) return Pop();
    timeExist += Clock::FrameTime();
  }
  if (ScaleFlip != oldscale) turnAround();
  object().SetScale({ScaleFlip.x, ScaleFlip.y, 0});
  if (object().Up().y < -0.6f) crash();
  if (HasHappened(kCrashedEvent)) Crashed = true;
}

void Bike::turnAround() {
  Force = 0;
  oldscale = ScaleFlip;
  object().SetRotation(WrapAngle(ScaleFlip.x > 0 ? kTurningTilt : -kTurningTilt));
  object().SetScale({ScaleFlip.x, ScaleFlip.y, 0});
  float sunk = 0;  // how deep the turn has put a wheel into the ground, from where it would drive backwards
  for (const Ref<Body>& wheel : wheelBodies()) {
    const Vec2 hub = wheel->object().Position().xy();
    if (const auto ground = Facade::FindGround(hub + Vec2(0, 2))) sunk = std::max(sunk, ground->y - hub.y);
  }
  if (sunk > 0) object().SetPosition(object().Position() + Vec3(0, sunk + 0.1f));
}

void Bike::crash() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return Pop();
  DamagePackage hit;
  if (!CanDieWhenCrash) {
    hit.Damage = 10;
    hit.Force = {0, 30};
  } else if (IsFullsus && !Quorvel.playerManager->IsEvented(kCrashedEvent)) {
    Quorvel.playerManager->SetEvented(kCrashedEvent);
    hit.Damage = 2 * player->HealthPointMax;
    hit.Force = {0, 100};
    hit.RealDead = Quorvel.GameMode <= 0;
  }
  if (hit.Damage > 0) {
    if (player->HealthPoint <= hit.Damage) comeBackAtHome();
    player->ApplyDamage(hit);
  }
  Pop();
}
