#include "characters/body/character_system.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"

// Whom a character sees.

// The nearest thing of its target tags that can be hurt. Of equally near ones the last.
Ref<DamageManager> CharacterSystem::FindCloserFrontTarget(Vec3 muzzlePos, bool findFront, float maxDistance) {
  const Object& me = carrier();
  Ref<DamageManager> nearest;
  for (const std::string& tag : TargetTags)
    for (const Ref<Object>& candidate : Find::Tagged(tag)) {
      Vec3 place = candidate->Position();
      float away = Distance(me.Position(), place);
      if (away > maxDistance || std::abs(place.y - muzzlePos.y) > ShootHeight) continue;
      if (Facade::IsInFront(me.Scale(), me.Position(), place) != findFront) continue;
      Ref<DamageManager> target = candidate->Get<DamageManager>();
      if (!target) continue;
      nearest = target;
      maxDistance = away;
    }
  return nearest;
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
