#include "characters/body/character_system.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"

// Whom a character sees.

namespace {
std::vector<Ref<Object>> TaggedAny(const std::vector<std::string>& tags) {
  std::vector<Ref<Object>> all;
  for (const std::string& tag : tags) std::ranges::copy(Find::Tagged(tag), std::back_inserter(all));
  return all;
}

// The nearest that can be hurt, of those at a fitting place. Of equally near ones the last.
Ref<DamageManager> NearestTarget(const std::vector<std::string>& tags, Vec3 from, float maxDistance, auto fits) {
  Ref<DamageManager> nearest;
  for (const Ref<Object>& candidate : TaggedAny(tags)) {
    const float away = Distance(from, candidate->Position());
    if (away > maxDistance || !fits(candidate->Position()) || !candidate->Get<DamageManager>()) continue;
    nearest = candidate->Get<DamageManager>();
    maxDistance = away;
  }
  return nearest;
}
}  // namespace

bool CharacterSystem::IsInTargetTag(std::string_view tag) const { return std::ranges::count(TargetTags, tag) > 0; }

Ref<DamageManager> CharacterSystem::FindCloserFrontTarget(Vec3 muzzlePos, bool findFront, float maxDistance) {
  const Object& me = carrier();
  return NearestTarget(TargetTags, me.Position(), maxDistance, [&](Vec3 place) {
    return std::abs(place.y - muzzlePos.y) <= ShootHeight &&
           Facade::IsInFront(me.Scale(), me.Position(), place) == findFront;
  });
}

Ref<DamageManager> CharacterSystem::FindCloserFrontTargetDirection(Vec3 muzzlePos, float startDistance) {
  if (DesireDirection == 0) return {};
  const Vec3 here = object().Position(), facing(-static_cast<float>(DesireDirection), 1, 1);
  return NearestTarget(TargetTags, here, startDistance, [&](Vec3 place) {
    return std::abs(place.y - muzzlePos.y) <= ShootHeight && Facade::IsInFront(facing, here, place);
  });
}

bool CharacterSystem::IsEnemiesAround(float startDistance) const {
  return std::ranges::any_of(TaggedAny(TargetTags), [&](const Ref<Object>& other) {
    return Distance(object().Position(), other->Position()) < startDistance;
  });
}

Vec3 CharacterSystem::GetTargetPosition() const {
  const Vec3 here = object().Position();
  Vec3 aim = here * 100 * object().Scale().x;
  float nearest = std::numeric_limits<float>::max();
  for (const Ref<Object>& other : TaggedAny(TargetTags)) {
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
  std::stable_sort(found.begin(), found.end(), [hand](const Ref<Object>& a, const Ref<Object>& b) {
    return Distance(a->Position(), hand) < Distance(b->Position(), hand);
  });
  return found;
}
