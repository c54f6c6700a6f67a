#include "npcs/ai/second_move.h"

#include "characters/body/closeness.h"
#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/ai/danger_mark.h"
#include "npcs/character/npc_character.h"

ENUM(MoveKind, Leap, Charge, Quake, Rain, Call)

DESCRIBE(SecondMove, Component) {
  FIELDS(Kind, Every, Warning, Reach, Share, Count, Pause, Range, Gesture, Shout, Crash, Mark, Burst, Thing)
}

namespace {
constexpr float kLeap = 0.5f, kChargePace = 15;  // seconds; units a second
constexpr float kLeapHeight = 2.5f, kFallHeight = 9, kFall = 0.45f, kRoom = 2;
}  // namespace

void SecondMove::frame() {
  if (Quorvel.TimeScale <= 0) return;
  if (!self_) self_ = Get<NPCCharacter>();
  if (!brain_) brain_ = Get<AIController>();
  if (!self_ || !brain_ || !self_->IsAlive) return;
  switch (phase_) {
    case Phase::Waiting:
      wait_ += brain_->ChoosedEnemy ? GameFrameTime() : 0;
      if (wait_ >= Every && mayBegin()) begin();
      return;
    case Phase::Warning:
      return warn();
    case Phase::Moving:
      return move();
  }
}

// Not in the middle of a blow, and not beside another move.
bool SecondMove::mayBegin() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const bool isBusy = self_->IsStuned || (self_->animator && self_->animator->StateTag() == "action_stay") ||
                      std::ranges::any_of(object().GetAll<SecondMove>(), &SecondMove::IsUnderWay);
  return !isBusy && player && player->IsAlive &&
         std::abs(player->object().Position().x - object().Position().x) < Range;
}

// --- the warning

void SecondMove::begin() {
  const float here = object().Position().x, target = Quorvel.Player()->object().Position().x;
  const float side = target > here ? 1.0f : -1.0f;
  phase_ = Phase::Warning;
  time_ = wait_ = 0;
  struck_.clear();
  startX_ = endX_ = here;
  self_->StopMove();
  self_->Fliping(side);
  if (self_->animator) self_->animator->Play(Gesture);
  PlayOneOf(Shout, object().Position());
  switch (Kind) {
    case MoveKind::Leap:
      endX_ = target;
      return mark(target - Reach, target + Reach, Warning);
    case MoveKind::Charge:
      endX_ = here + FreeWay(object(), target + side * Reach - here);
      return mark(here, endX_, Warning);
    case MoveKind::Quake:
      return mark(here - Reach, here + Reach, Warning);
    case MoveKind::Rain:
      // The first one falls where the player stands, the others to both sides of it, with room between them for whoever
      // runs there and stops. Whoever runs from one into the next is hit only once.
      for (int i = 0; i < Count; ++i) {
        const float aside = static_cast<float>((i + 1) / 2) * (Reach * 2 + kRoom) * (i % 2 != 0 ? side : -side);
        mark(target + aside - Reach, target + aside + Reach, Warning + static_cast<float>(i) * Pause);
      }
      return;
    case MoveKind::Call:
      return;
  }
}

void SecondMove::mark(float from, float to, float after) {
  const float middle = (from + to) / 2;
  Spot spot{.Left = after};
  if (const Ref<Object> ground = SpawnEffect(Mark, {middle, groundAt(middle)})) {
    spot.Mark = ground->Get<DangerMark>();
    spot.Mark->Cover(ground->Position(), from, to);
  }
  if (Kind == MoveKind::Rain) spot.Falling = SpawnEffect(Thing, {middle, groundAt(middle) + kFallHeight});
  spots_.push_back(spot);
}

void SecondMove::warn() {
  time_ += GameFrameTime();
  brain_->StandBy(0.1f);
  if (Kind == MoveKind::Rain) {
    for (Spot& spot : spots_) fall(spot);
    std::erase_if(spots_, [](const Spot& spot) { return spot.Left <= 0; });
    if (spots_.empty()) end();
  } else if (time_ >= Warning) {
    act();
  }
}

void SecondMove::fall(Spot& spot) {
  spot.Left -= GameFrameTime();
  if (!spot.Mark) return;
  const Vec3 foot = spot.Mark->object().Position();
  if (spot.Falling) spot.Falling->SetPosition(foot + Vec3(0, kFallHeight * std::clamp(spot.Left / kFall, 0.0f, 1.0f)));
  if (spot.Left > 0) return;
  strike(spot.Mark->From(), spot.Mark->To());
  SpawnEffect(Burst, foot, 1);
  PlayOneOf(Crash, foot);
  if (spot.Falling) spot.Falling->Destroy();
  spot.Mark->object().Destroy();
}

// --- the move

void SecondMove::act() {
  time_ = 0;
  if (Kind == MoveKind::Call) call();
  if (Kind == MoveKind::Quake || Kind == MoveKind::Call) return end();
  phase_ = Phase::Moving;
  if (self_->animator) self_->animator->Play(Kind == MoveKind::Charge ? "walk" : "swoop", 0.4f);
}

// Its body is led by physicsStep; here falls what it does.
void SecondMove::move() {
  const float before = startX_ + (endX_ - startX_) * std::min(1.0f, time_);
  time_ += GameFrameTime() / (Kind == MoveKind::Leap ? kLeap : std::max(0.2f, std::abs(endX_ - startX_) / kChargePace));
  brain_->StandBy(0.1f);
  if (Kind == MoveKind::Charge) strike(before, startX_ + (endX_ - startX_) * std::min(1.0f, time_));
  if (time_ >= 1) end();
}

void SecondMove::physicsStep() {
  if (phase_ != Phase::Moving || !self_ || Quorvel.TimeScale <= 0) return;
  const float share = std::min(1.0f, time_), x = startX_ + (endX_ - startX_) * share;
  const float height = Kind == MoveKind::Leap ? kLeapHeight * 4 * share * (1 - share) : 0;
  object().SetPosition({x, groundAt(x) + height, object().Position().z});
  if (self_->riggidBody) self_->riggidBody->SetVelocity({});
}

void SecondMove::end() {
  phase_ = Phase::Waiting;
  wait_ = 0;
  if (self_ && self_->animator) self_->animator->Restart();
  if (Kind == MoveKind::Leap || Kind == MoveKind::Quake) {
    for (const Spot& spot : spots_)
      if (spot.Mark) strike(spot.Mark->From(), spot.Mark->To());
    Quorvel.Eq(0.5f, 6);
    PlayOneOf(Crash, object().Position());
    SpawnEffect(Burst, object().Position(), 1);
  }
  for (const Spot& spot : std::exchange(spots_, {})) {
    if (spot.Mark) spot.Mark->object().Destroy();
    if (spot.Falling) spot.Falling->Destroy();
  }
}

void SecondMove::disabled() {
  phase_ = Phase::Waiting;
  for (const Spot& spot : std::exchange(spots_, {})) {
    if (spot.Mark) spot.Mark->object().Destroy();
    if (spot.Falling) spot.Falling->Destroy();
  }
}

// They come from both sides, some steps away, and no more of them than it may have about.
void SecondMove::call() const {
  constexpr float kAway = 5;
  const Ref<NPCCharacter> kind = Thing ? Thing->Get<NPCCharacter>() : nullptr;
  if (!kind) return;
  auto present = std::ranges::count_if(Find::All<NPCCharacter>(),
                                       [&](const auto& npc) { return npc->IsAlive && npc->NPCKey == kind->NPCKey; });
  const Object& player = Quorvel.Player() ? Quorvel.Player()->object() : object();
  for (float side = 1; present < Count; ++present, side = -side) {
    const float way = side * kAway, x = player.Position().x + (FreeWay(player, way) == way ? way : -way);
    Object::Copy(Thing, {x, groundAt(x), player.Position().z}, 0);
  }
}

// Neither a shield nor luck helps whoever stands in the red; who jumps high enough isn't there, nor is who only leans
// into it.
void SecondMove::strike(float from, float to) {
  constexpr float kJumped = 1.2f;
  for (const Ref<Object>& target : Targets::Tagged(self_->TargetTags)) {
    const Vec3 place = target->Position();
    if (place.x < std::min(from, to) || place.x > std::max(from, to)) continue;
    if (place.y > groundAt(place.x) + kJumped || Ext::Has(struck_, target)) continue;
    const Ref<DamageManager> being = target->Get<DamageManager>();
    if (!being || !being->IsAlive) continue;
    struck_.push_back(target);
    DamagePackage hit;
    hit.Damage = std::ceil(being->HealthPointMax * Share);
    hit.PureDamage = hit.ByNPC = true;
    hit.Attacker = self_;
    hit.Team = self_->Team;
    target->Send("ApplyDamage", Argument::Record(hit));
    PlayOneOf(self_->DamagedSound, place, 1, 0);
  }
}

float SecondMove::groundAt(float x) const {
  const Vec2 above(x, object().Position().y + 1.5f);
  return Facade::FindGround(above).value_or(object().Position().xy()).y;
}
