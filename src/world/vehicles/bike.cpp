#include "world/vehicles/bike.h"

#include "characters/body/layers.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "engine/drawing/sprite.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Bike, Component) {
  FIELDS(Key, UID, SceneStay, SceneKey, IsFreeBike, Rig, Wheels, Seat, StandCollider, Sorter, Legs, AnimationControl,
         Trigger, CanAction, LengthofBike, SwingLegs)
  FIELDS(Force, MaxForce, AddingForce, AddingForceMax, SprinForce, ReductionSpeedTime, ScaleFlip, AutoBreak,
         CanRunItself, GoundLayer, GroundRay, WheelIndexMove, IgnoreBodyType, ClimbForce, CanDieWhenCrash, IsFullsus)
  FIELDS(Audio, SoundRunBike, SoundSlowBike, SoundCrash, RandomSoundsIdle, VolumeRunBike, VolumeSlowBike,
         RandomSoundCooldownMax, RandomSoundCooldownMin)
  METHODS(Control, DesirControl, RiderAttack, Pop, Driving, DriveThis, ResetVelocity, Breaking, Stop, PushBack,
          HitBlocker, PushDirectly, CrashDie, CreatUID, RemoveBike, AskToSell, SellThis, Calling)
}

namespace {
void halt(Body& body) {
  body.SetVelocity({});
  body.SetAngularVelocity(0);
}

void onlyFall(Body& body) {
  body.SetVelocity({0, body.Velocity().y});
  body.SetAngularVelocity(0);
}
}  // namespace

void Bike::enabled() {
  if (Sorter) sortTmp = Sorter->Order;
  timeExist = 0;
  Quorvel.WarpingVFX(object().Position(), false);
}

void Bike::started() {
  Audio = Get<SoundSource>();
  Rig = Get<Body>();
  SceneStay = Quorvel.SceneName();
  SceneKey = Quorvel.SceneKey();
  Run(recordWheels());
}

// The rider hangs on it, and must not go with it.
void Bike::disabled() {
  if (Scenes::Unloading()) return;
  if (Driver && Driver->Parent() == &object()) Pop();
  Quorvel.WarpingVFX(object().Position(), false);
}

// --- the wheels

std::vector<Ref<Body>> Bike::wheelBodies() const {
  std::vector<Ref<Body>> bodies;
  for (const Ref<WheelJoint>& joint : Wheels)
    if (joint && joint->Wheel) bodies.push_back(joint->Wheel);
  return bodies;
}

Routine Bike::recordWheels() {
  co_await Until([] { return Quorvel.IsPlayable; });
  co_await Seconds(1);
  pointWheels.clear();
  for (const Ref<Body>& wheel : wheelBodies()) pointWheels.push_back(wheel->object().LocalPosition());
}

void Bike::HoldWheels() {
  const std::vector<Ref<Body>> wheels = wheelBodies();
  if (wheels.size() != pointWheels.size()) return;
  constexpr float kPlay = 0.15f;  // the springs' own; a wheel held tighter is pressed into the ground
  for (size_t i = 0; i < wheels.size(); ++i)
    if (Object& wheel = wheels[i]->object(); Distance(wheel.LocalPosition(), pointWheels[i]) > kPlay)
      wheel.SetLocalPosition(pointWheels[i]);
}

void Bike::turnWheels() {
  wheelAngleSpeed = 0;
  for (const Ref<WheelJoint>& joint : Wheels) {
    if (!joint || !joint->Wheel) continue;
    joint->SetMotor(true, Force * speedMult, joint->MaxMotorTorque);
    wheelAngleSpeed += joint->Wheel->AngularVelocity() / 1000;
  }
}

void Bike::haltWheels() {
  for (const Ref<Body>& wheel : wheelBodies()) {
    halt(*wheel);
    if (CanRunItself) wheel->SetKind(BodyKind::Static);
  }
  Force = 0;
}

// --- steering and braking

void Bike::Control(Vec2 axis) {
  rided = axis.x != 0;
  axited = axis;
  if (!rided) return;
  const bool right = axis.x > 0;
  ScaleFlip = {right ? -1.0f : 1.0f, 1};
  Swinger = std::clamp(Swinger + 0.2f, 0.0f, 10.0f);
  Force = right ? std::clamp(Force + AddingForce, 0.0f, MaxForce) : std::clamp(Force - AddingForce, -MaxForce, 0.0f);
  AddingForce = Lerp(AddingForce, AddingForceMax, SprinForce);
}

void Bike::DesirControl(float x) { IsStopControl = std::abs(x) < 0.3f; }

void Bike::RiderAttack() { timeSlowTmp = 0.1f; }

void Bike::Breaking() {
  if (Called || !IsGrounded()) return;
  Force = 0;
  axited = {};
}

void Bike::Stop() {
  if (!Called) haltWheels();
}

void Bike::HitBlocker() {
  if (!Rided) return;
  for (const Ref<Body>& wheel : wheelBodies()) halt(*wheel);
  if (Rig) Rig->SetVelocity({});
  AddingForce = Force = 0;
}

void Bike::ResetVelocity() {
  timeExist = Force = 0;
  if (driverRig) onlyFall(*driverRig);
  for (const Ref<Body>& wheel : wheelBodies()) {
    onlyFall(*wheel);
    wheel->AngularDrag = 0;
  }
  HoldWheels();
}

void Bike::PushBike(Vec2 power) {
  std::vector<Ref<Body>> bodies = wheelBodies();
  if (Rig) bodies.push_back(Rig);
  for (const Ref<Body>& body : bodies) {
    body->SetVelocity({});
    body->Push(power);
  }
}

bool Bike::IsGrounded() const {
  const Vec2 from = object().Position().xy(), down = -object().Up();
  if (Quorvel.ShowDebugObj) DebugGUI::DrawLine(from, from + down * GroundRay, Colors::Green, 0.05f, Clock::kFrame);
  return Physics::Ray(from, down, GroundRay, Layers{GoundLayer}).has_value();
}

// --- the physics step

void Bike::physicsStep() {
  turnWheels();
  if (Rig && IsGrounded()) standOnGround();
  if (Rig) NowSpeed = Rig->Velocity().Length();
  if (Trigger) Trigger->InSpected = Rided;
  axited.x = Force;
  if (Legs) Legs->object().Show(bool(Driver));
  Rided = bool(Driver);
  if (Rided) carryRider();
}

void Bike::standOnGround() {
  object().SetLayer(Rided ? kRiddenLayer : kParkedLayer);
  if (Rided) {
    Rig->Drag = 0;
    Rig->SetKind(BodyKind::Dynamic);
  } else if (!unRided) {
    Rig->Drag = 3;
  }
  unRided = !Rided;
}

// --- every frame

void Bike::frame() {
  Show(StandCollider, !Driver);
  speedMult = timeSlowTmp > 0 ? 0.5f : 1;
  if (timeSlowTmp > 0) timeSlowTmp -= Clock::FrameTime();
  if (!riderPlayerCharacter && Driver) riderPlayerCharacter = Driver->Get<PlayerCharacter>();
  if (Quorvel.TimeScale < 1)
    haltWheels();
  else
    for (const Ref<Body>& wheel : wheelBodies()) wheel->SetKind(BodyKind::Dynamic);
  sound();
  object().SetTag(Rided ? "Player" : "Bike");
  if (AddingForce > 0 && axited.x == 0) AddingForce = Lerp(AddingForce, 0.005f, 0.5f);
  park();

  if (!Called)
    Force = Lerp(Force, 0, ReductionSpeedTime);
  else if (Rig && !Rided && CanRunItself)
    runToPlayer();
  Swinger = Lerp(Swinger, 0, 0.005f);
  if (Legs && SwingLegs) Legs->SetFloat("Swing", Swinger);
  keepSeated(object());
  idleSound();
  rest();

  const bool moves = Rig && Rig->Kind == BodyKind::Dynamic;
  if (AnimationControl) AnimationControl->SetFloat("Speed", moves ? Rig->Velocity().Length() / 5 * speedMult : 0);
  if (AutoBreak && !rided) Breaking();
  if (AutoBreak && rided)
    for (const Ref<Body>& wheel : wheelBodies()) wheel->AngularDrag = 0;
}

void Bike::park() {
  if (Sorter) Sorter->Order = Rided ? 1 : sortTmp;
  if (!Rided) HoldWheels();
  if (!Rided && !clearSticker)
    for (const Ref<Object>& child : object().Children())
      if (child->HasTag("Projectile")) child->Destroy();
  clearSticker = !Rided;
}

void Bike::rest() {
  if (!Rig) return;
  if (Rided) {
    groundedTmp = 0;
    Rig->SetKind(BodyKind::Dynamic);
    return;
  }
  if (Called || (Rig->Velocity().Length() >= 0.1f && !IsGrounded())) return;
  if (groundedTmp < 1) {
    Rig->SetVelocity(Rig->Velocity() * 0.5f);
    groundedTmp += GameFrameTime();
  } else if (CanRunItself) {
    Rig->SetKind(BodyKind::Static);
  }
}

// --- sounds

void Bike::sound() {
  const float turning = std::abs(wheelAngleSpeed);
  const bool runs = Rided && turning > 1 && IsGrounded();
  if (Rided && riderPlayerCharacter) riderPlayerCharacter->IsMoving = runs;
  if (!Audio) return;
  Audio->Volume = Quorvel.TimeScale * VolumeSlowBike * Quorvel.SFXVolume;
  if (runs)
    loop(SoundRunBike, false);
  else if (turning > 0.01f)
    loop(SoundSlowBike, true);
  else
    Audio->Stop();
}

void Bike::loop(const std::vector<Sound>& clips, bool restarts) {
  const Sound clip = Chance::Pick(clips);
  if (clip == Audio->Clip && (!restarts || !clip || Audio->IsPlaying())) return;
  Audio->Clip = clip;
  Audio->Loop = true;
  Audio->Play();
}

void Bike::idleSound() {
  if (RandomSoundsIdle.empty()) return;
  if (timeCooldownIdleSoundTmp > 0) {
    timeCooldownIdleSoundTmp -= Clock::FrameTime();
  } else if (Chance::Percent(10)) {
    PlayOneOf(RandomSoundsIdle, object().Position());
    timeCooldownIdleSoundTmp = Chance::Real(RandomSoundCooldownMin, RandomSoundCooldownMax);
  }
}
