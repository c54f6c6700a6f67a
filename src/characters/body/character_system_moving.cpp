#include "characters/body/character_system.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"

// How characters get about. A driver tells the wanted way every frame; the physics step moves the figure along the
// ground and leaves height to the physics.

void CharacterSystem::Move(Vec2 dir) {
  if (timePuhsed > 0) return;
  DesireDirection = dir.x > 0 ? 1 : dir.x < 0 ? -1 : 0;
  if (Quorvel.TimeScale <= 0) dir = {};
  if (!IsAlive || IsStuned) return;

  if (IsGround)
    moveDir = dir;
  else if (IsUnderWater || (moveDir.x >= 0 && dir.x >= moveDir.x) || (moveDir.x <= 0 && dir.x <= moveDir.x))
    moveDir = dir * FlySpeedMult;  // in the air it can hurry on, but not turn or brake

  hearSteps();
  object().SendUpward("MoveClimb", dir);
  if (MoveByRig) moveWithBody(dir);
}

void CharacterSystem::hearSteps() {
  Vec3 moved = object().Position() - oldpos_;
  IsMoved = moved.Length() >= 1e-5f;
  if (!IsMoved) return;
  if (CountTo(footsound_, footsoundmax - 0.8f * moved.Length() * FootStepDelay)) PlayFootStepSound();
  oldpos_ = object().Position();
}

// The sound at every step, the dust at the first one after a landing.
void CharacterSystem::PlayFootStepSound() {
  if (!IsGround) {
    landed_ = false;
    return;
  }
  if (FootStepEffect && !landed_) {
    SpawnEffect(FootStepEffect, object().Position() + FootStepsEFOffset, FootStepEffectLifeTime);
    landed_ = true;
  }
  PlayOneOf(FootSteps, object().Position(), FootStepsVolume);
}

void CharacterSystem::moveWithBody(Vec2 dir) {
  moveToPositionRig += dir * MoveSpeed * Clock::FrameTime();
  moveToPositionRig.y = Facade::GetGroundTouch(object().Position().xy()).y + FlyHeight;
  if (riggidBody) riggidBody->MoveTo(moveToPositionRig);
}

void CharacterSystem::Jump() {
  if (!IsAlive || IsStuned || !riggidBody) return;
  if (IsGround) riggidBody->SetVelocity({riggidBody->Velocity().x, JumpSpeed});
  if (IsLocked) riggidBody->SetVelocity({});
}

// --- the physics step

void CharacterSystem::physicsStep() {
  IsGround = IsGrounded();
  bool paused = Quorvel.TimeScale <= 0;
  if (riggidBody) {
    riggidBody->Freeze(paused);
    bool rides = IsPlayer && object().Parent();
    if (!paused) riggidBody->SetKind(IsLocked ? BodyKind::Static : rides ? BodyKind::Kinematic : BodyKind::Dynamic);
  }
  if (paused) return StopMoveAnimation();
  if (IsStuned) return standStunned();

  countPhysicsSteps();
  if (!IsAlive || IsLocked) moveDir = {};
  if (animator) walk();
  ActualSpeed = Distance(olderPosition_, object().Position());
  olderPosition_ = object().Position();
}

// By physics alone it would slide down every slope.
void CharacterSystem::standStunned() {
  if (MovementType != MoveType::Walk) return;
  moveDir = {};
  Vec3 place = object().Position();
  followGround(place);
  object().SetPosition(place);
}

void CharacterSystem::countPhysicsSteps() {
  delayAttack_ += Clock::kPhysicsStep;
  if (delayAttack_ >= 1.5f) {
    delayAttack_ = 0;
    if (IsPlayer && animator) animator->SetBool("Hitted", false);
  }
  Show(Month, monthShowCount_ > 0);
  if (monthShowCount_ > 0) monthShowCount_ -= 1;
  if (++backSpeed_ >= 10) {
    ReduceSpeed = 1;
    backSpeed_ = 0;
  }
}

void CharacterSystem::walk() {
  const std::string& pose = animator->StateTag();
  bool acting = StopWhenAction && IsGround && (pose == "action" || pose == "action_stay");
  bool shuffles = pose == "action" && Status.RestLevel <= 0;  // a little, while it swings
  bool halted = acting && shuffles && moveSpeedMult * ReduceSpeed == 0;
  animator->SetFloat("Speed", halted ? 0 : speedMult * MoveMagnitude());

  Vec3 place = object().Position();
  if (!IsSelling && (!acting || shuffles)) {
    float step = acting ? moveSpeedMult * 0.1f : moveSpeedMult * (1 + PerformanceAdditive) + MoveSpeedInWaterAdditive;
    place.x += speedMult * moveDir.x * step * ReduceSpeed;
    if (MovementType == MoveType::Fly && !acting) place.x = besideWalls(place.x);
    if (IsPlayer) place.x = beforeWalls(place.x);
  }
  if (MovementType == MoveType::Fly && !acting) {
    auto phase = static_cast<float>(std::fmod(Clock::Now() + flyRandom_, 2 * kPi));
    place.y = groundPosition.y + FlyHeight + std::sin(phase) * FlyHeight * 0.5f;
    place.x += std::cos(phase) * 0.1f;
  }
  if (MovementType == MoveType::Walk) followGround(place);
  if (MovementType == MoveType::Fly || MovementType == MoveType::Walk) object().SetPosition(place);
  Direction = object().Position() - olderPosition_;
}

// Set down anew each step, a fast runner would be past the middle of a wall before physics pushes back.
float CharacterSystem::beforeWalls(float x) const {
  if (!MyCollider) return x;
  const Vec2 from = object().Position().xy();
  const float way = x - from.x, foot = MyCollider->Bounds().size.x * 0.4f;
  for (const RayHit& hit : Physics::RayAll(from + Vec2(0, 1), {way < 0 ? -1.0f : 1.0f, 0}, std::abs(way) + foot))
    if (hit.Distance > 0 && !hit.Hit->IsTrigger && hit.HitObject->HasTag("Blocker"))
      return from.x + std::copysign(std::max(hit.Distance - foot, 0.0f), way);
  return x;
}

float CharacterSystem::besideWalls(float x) const {
  Vec2 from = object().Position().xy();
  if (Physics::Ray(from, {1, 0}, BlockXSize, kGround)) x -= BlockXPushingBack;
  if (Physics::Ray(from, {-1, 0}, BlockXSize, kGround)) x += BlockXPushingBack;
  return x;
}

// Feet keep to slopes and low steps, and go with ground that moves. By physics alone a walker would slide back and
// stumble.
void CharacterSystem::followGround(Vec3& place) {
  constexpr float kStepUp = 0.35f, kStepDown = 0.25f, kLanding = 0.5f, kSteepest = 0.6f, kGrip = 0.85f, kGap = 0.01f;
  if (!riggidBody || !MyCollider) return;
  Vec2 speed = riggidBody->Velocity();
  const bool falls = speed.y < -2;
  if (speed.y > 2 || (!IsGround && !falls)) return;
  // Feet land before the body does, which would bounce off a slope and slide on for as long as it hops.
  const float reach = falls ? kLanding : kStepDown;

  auto groundAt = [&](float x) {
    std::optional<RayHit> ground;
    for (size_t i = 0; i < GoundLayer.size() && !ground; ++i)
      ground = Physics::Ray({x, place.y + kStepUp}, {0, -1}, kStepUp + reach, Layers{GoundLayer[i]});
    return ground;
  };
  std::optional<RayHit> ground = groundAt(place.x);
  if (!ground) return;
  if (ground->Distance <= 0 || ground->Normal.y < kSteepest) {
    place.x = object().Position().x;
    return;
  }
  float foot = MyCollider->Bounds().size.x / 2;
  place.y = ground->Point.y;
  // A round foot stands a little above the middle of a slope. Any lower, it would be pushed down the slope.
  if (ground->Normal.y < 0.999f) {
    place.y += foot * (1 / ground->Normal.y - 1) + kGap;
    for (float side : {-0.6f, -0.3f, 0.3f, 0.6f})
      if (std::optional<RayHit> beside = groundAt(place.x + side * foot); beside && beside->Distance > 0)
        place.y = std::max(place.y, beside->Point.y - foot * (1 - std::sqrt(1 - side * side)) + kGap);
  }
  if (moveDir.x != 0) {
    std::optional<RayHit> step = groundAt(place.x + (moveDir.x > 0 ? foot : -foot) * 1.1f);
    if (step && step->Distance > 0 && step->Normal.y > 0.99f) place.y = std::max(place.y, step->Point.y);
  }
  if (Ref<Body> moving = ground->Hit->AttachedBody()) place.x += moving->Velocity().x * Clock::kPhysicsStep;
  float weight = -Physics::Gravity().y * riggidBody->GravityScale * Clock::kPhysicsStep;
  riggidBody->SetVelocity({falls ? 0 : speed.x * kGrip, weight});  // what this step will take away again
  IsGround = true;
}

bool CharacterSystem::IsGrounded() {
  Vec2 from = object().Position().xy();
  groundPosition = {};
  for (int layer : GoundLayer) {
    std::optional<RayHit> ground = Physics::Ray(from, {0, -1}, GroundRay, Layers{layer});
    if (!ground) continue;
    groundPosition = ground->Point;
    if (!Shadow) return true;
    if (!object().Parent()) Shadow->Show();  // it was hidden in the saddle
    layShadow(*ground);
    return true;
  }
  if (!Shadow) return false;
  Shadow->Show(!object().Parent());
  if (Shadow->IsShown())
    for (int layer : GoundLayer)
      if (std::optional<RayHit> ground = Physics::Ray(from, {0, -1}, 20, Layers{layer})) layShadow(*ground);
  return false;
}

void CharacterSystem::layShadow(const RayHit& ground) {
  Shadow->SetUp(ground.Normal == Vec2() ? Vec2(0, 1) : ground.Normal);
  Shadow->SetPosition(Vec3(ground.Point, 0));
}

// --- speed

void CharacterSystem::StopMove() { moveDir = {}; }

// A second stop makes the first one longer; the speed from before the first is the one that comes back.
void CharacterSystem::StopMove(float seconds) {
  stopUntil_ = std::max(stopUntil_, Clock::Now() + seconds);
  if (!speedBeforeStop_) Run(stopMoveDelay());
}

Routine CharacterSystem::stopMoveDelay() {
  speedBeforeStop_ = MoveSpeed;
  ApplyMoveSpeed(0);
  co_await Until([this] { return Clock::Now() >= stopUntil_; });
  ApplyMoveSpeed(*speedBeforeStop_);
  speedBeforeStop_.reset();
}

void CharacterSystem::ApplyMoveSpeed(float speed) {
  MoveSpeed = speed;
  moveSpeedMult = speed * Clock::kPhysicsStep;
  StopMoveAnimation();
}

void CharacterSystem::ResumeMoveSpeed() {
  MoveSpeed = moveSpeedSaved;
  moveSpeedMult = MoveSpeed * Clock::kPhysicsStep;
}

void CharacterSystem::StopMoveAnimation() {
  if (animator) animator->SetFloat("Speed", 0);
}

float CharacterSystem::MoveMagnitude() const { return std::abs(moveDir.x); }

void CharacterSystem::PopBike() {
  if (Ref<Object> ride = object().Parent()) ride->Send("Pop");
}

void CharacterSystem::GetOff() {
  const bool carried = bool(object().Parent());
  const float facing = object().WorldScale().x > 0 ? -1.0f : 1.0f;
  object().SetParent({});
  object().SetRotation(0);
  if (carried) Fliping(facing);
  if (!riggidBody) return;
  riggidBody->SetSimulated(true);
  riggidBody->SetKind(BodyKind::Dynamic);
  riggidBody->SetVelocity({});
  riggidBody->SetAngularVelocity(0);
}
