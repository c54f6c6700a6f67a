#include "characters/body/character_system.h"
#include "characters/body/targets.h"
#include "core/quorvel.h"
#include "engine/physics/physics.h"

// Whom a character sees.

static Targets aliveAtHeight(Targets targets, float height, float leeway) {
  return std::move(targets).Where([&](const Object& one) {
    const Ref<DamageManager> body = one.Get<DamageManager>();
    return body && body->IsAlive && std::abs(one.Position().y - height) <= leeway;  // a cut thicket still stands there
  });
}

bool CharacterSystem::IsInTargetTag(std::string_view tag) const { return std::ranges::count(TargetTags, tag) > 0; }

Ref<DamageManager> CharacterSystem::FindCloserFrontTarget(Vec3 muzzlePos, bool findFront, float maxDistance) {
  const Object& me = carrier();
  return aliveAtHeight(Targets::Tagged(TargetTags), muzzlePos.y, ShootHeight)
      .Within(maxDistance, me.Position())
      .Where(
          [&](const Object& one) { return Facade::IsInFront(me.Scale(), me.Position(), one.Position()) == findFront; })
      .NearestWith<DamageManager>(me.Position(), Targets::OnTie::Last);
}

Ref<DamageManager> CharacterSystem::FindCloserFrontTargetDirection(Vec3 muzzlePos, float startDistance) {
  if (DesireDirection == 0) return {};
  const Vec3 here = object().Position();
  return aliveAtHeight(Targets::Tagged(TargetTags), muzzlePos.y, ShootHeight)
      .Within(startDistance, here)
      .InFrontOf(here, -static_cast<float>(DesireDirection))
      .NearestWith<DamageManager>(here, Targets::OnTie::Last);
}

bool CharacterSystem::IsEnemiesAround(float startDistance) const {
  return !Targets::Tagged(TargetTags).CloserThan(startDistance, object().Position()).empty();
}

Vec3 CharacterSystem::GetTargetPosition() const {
  const Vec3 here = object().Position();
  Vec3 aim = here * 100 * object().Scale().x;
  float nearest = std::numeric_limits<float>::max();
  for (const Ref<Object>& other : Targets::Tagged(TargetTags)) {
    if (Distance(here, other->Position()) >= nearest) continue;
    nearest = Distance(here, other->Position());
    if (const Ref<DamageManager> target = other->Get<DamageManager>())
      aim = other->Position() + target->OffsetCharacter;
  }
  return aim;
}

std::vector<Ref<Object>> CharacterSystem::inFront(Vec2 size) const {
  Vec3 place = object().Position();
  float side = std::clamp(-object().Scale().x, -1.0f, 1.0f);
  std::vector<Ref<Object>> found;
  for (const Ref<Collider>& collider : Physics::InBox(place.xy() + Vec2(size.x * 0.5f * side, -0.1f), size))
    found.push_back(collider->object());
  Vec3 hand = place - Vec3(object().Scale().x, 0);
  std::ranges::stable_sort(found, [hand](const Ref<Object>& a, const Ref<Object>& b) {
    return Distance(a->Position(), hand) < Distance(b->Position(), hand);
  });
  return found;
}
