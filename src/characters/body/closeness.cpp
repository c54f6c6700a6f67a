#include "characters/body/closeness.h"

#include "characters/body/character_system.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

float HalfWidthOf(const Object& being) {
  const Ref<BoxCollider> box = being.Get<BoxCollider>();
  return box ? box->Size.x / 2 * std::abs(being.Scale().x) : 0.3f;
}

bool IsInFight(const CharacterSystem& character) {
  constexpr double kJustNow = 5;
  const bool strikes = character.TimeAttackDelay > 0 && Clock::Now() - character.TimeAttackDelay < kJustNow;
  return (strikes || character.TimeAttackingMe > 0) && character.IsEnemiesAround(10);
}

float FreeWay(const Object& being, float way) {
  constexpr float kFeet = 0.3f;
  const float side = way > 0 ? 1.0f : -1.0f;
  const Vec2 belly = being.Position().xy() + Vec2(0, 0.8f);
  for (const RayHit& met : Physics::RayAll(belly, {side, 0}, std::abs(way) + kFeet))
    if (!met.Hit->IsTrigger && met.HitObject->HasTag("Blocker")) return side * std::max(met.Distance - kFeet, 0.0f);
  return way;
}

void TurnToFoe(CharacterSystem& striker, float reach) {
  constexpr float kPreferred = 0.4f;  // who stands in front may be so much farther away
  const Vec3 here = striker.object().Position();
  const float facing = striker.object().Scale().x;
  float least = reach, side = 0;
  for (const Ref<AIController>& brain : Find::All<AIController>()) {
    const Ref<NPCCharacter> foe = brain->Get<NPCCharacter>();
    if (!foe || !foe->IsAlive || foe->Team == striker.Team || brain->ChoosedEnemy.get() != &striker) continue;
    const Vec3 way = foe->object().Position() - here;
    const float gap = std::abs(way.x) - HalfWidthOf(foe->object()) - (way.x * facing <= 0 ? kPreferred : 0);
    if (gap > least || std::abs(way.y) > 3) continue;
    least = gap;
    side = way.x > 0 ? 1.0f : -1.0f;
  }
  if (side * facing <= 0) return;
  striker.Fliping(side);
  striker.flipAfterAttackDelay = 0.4f;  // until the blow has fallen
}

bool StandsFast(const AIController& foe) {
  const Ref<NPCCharacter> body = foe.Get<NPCCharacter>();
  if (!body || !body->IsAlive || body->Team != kEnemyTeam || body->IsPushable) return false;
  return body->IsBoss || (foe.ChoosedEnemy && body->MovementType != MoveType::Fly);
}

float BesideGreatFoes(const CharacterSystem& walker, float x) {
  constexpr float kPace = 6 * Clock::kPhysicsStep, kHalfBody = 0.4f;
  const Vec2 belly = walker.object().Position().xy() + Vec2(0, 0.8f);
  for (const Ref<AIController>& foe : Find::All<AIController>()) {
    const float middle = foe->object().Position().x, room = HalfWidthOf(foe->object()) + kHalfBody;
    if (std::abs(x - middle) >= room || !StandsFast(*foe)) continue;
    const Ref<Collider> box = foe->Get<Collider>();
    if (box && (box->Bounds().min.y > belly.y || box->Bounds().Max().y < belly.y)) continue;
    float out = middle + (belly.x > middle ? room : -room) - belly.x;
    if (FreeWay(walker.object(), out) != out) out = 2 * (middle - belly.x) - out;
    x = belly.x + std::clamp(out, -kPace, kPace);
  }
  return x;
}
