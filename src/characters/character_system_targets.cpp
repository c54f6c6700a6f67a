#include "characters/character_system.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"

// Whom a character sees.

bool CharacterSystem::IsInTargetTag(std::string_view tag) const {
  return std::find(TargetTags.begin(), TargetTags.end(), tag) != TargetTags.end();
}

// The nearest thing of its target tags that can be hurt, no farther than `distance` from `from`. Of equally near ones
// the last.
Ref<DamageManager> CharacterSystem::nearestTarget(Vec3 eye, Vec3 from, float distance,
                                                  const std::function<bool(Vec3)>& accept) const {
  Ref<DamageManager> nearest;
  for (const std::string& tag : TargetTags)
    for (const Ref<Object>& candidate : Find::Tagged(tag)) {
      Vec3 place = candidate->Position();
      float away = Distance(from, place);
      if (away > distance || std::abs(place.y - eye.y) > ShootHeight || !accept(place)) continue;
      Ref<DamageManager> target = candidate->Get<DamageManager>();
      if (!target) continue;
      nearest = target;
      distance = away;
    }
  return nearest;
}

Ref<DamageManager> CharacterSystem::FindCloserFrontTarget(Vec3 muzzlePos, bool findFront, float maxDistance) {
  const Object& me = carrier();
  return nearestTarget(muzzlePos, me.Position(), maxDistance,
                       [&](Vec3 target) { return Facade::IsInFront(me.Scale(), me.Position(), target) == findFront; });
}

Ref<DamageManager> CharacterSystem::FindCloserFrontTargetDirection(Vec3 muzzlePos, float startDistance) {
  if (DesireDirection == 0) return {};
  Vec3 me = object().Position();
  Vec3 wish(static_cast<float>(-DesireDirection), 1, 1);
  return nearestTarget(muzzlePos, me, startDistance, [&](Vec3 target) { return Facade::IsInFront(wish, me, target); });
}

bool CharacterSystem::IsEnemiesAround(float startDistance) {
  for (const std::string& tag : TargetTags)
    for (const Ref<Object>& candidate : Find::Tagged(tag))
      if (Distance(candidate->Position(), object().Position()) < startDistance) return true;
  return false;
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
