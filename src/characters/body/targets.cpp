#include "characters/body/targets.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "npcs/character/npc_character.h"

Targets Targets::Tagged(const std::vector<std::string>& tags) {
  Targets found;
  for (const std::string& tag : tags) std::ranges::copy(Find::Tagged(tag), std::back_inserter(found.list_));
  return found;
}

Targets Targets::Creatures() {
  Targets found;
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) found.list_.push_back(npc->object());
  return found;
}

Targets Targets::Touching(Vec3 center, float radius, const std::vector<std::string>& tags) {
  Targets found;
  for (const Ref<Collider>& collider : Physics::InCircle(center.xy(), radius))
    for (const std::string& tag : tags)
      if (collider->object().HasTag(tag)) found.list_.push_back(collider->object());
  return found;
}

Targets Targets::Within(float range, Vec3 of) && {
  return std::move(*this).Where([&](const Object& target) { return Distance(target.Position(), of) <= range; });
}

Targets Targets::CloserThan(float range, Vec3 to) && {
  return std::move(*this).Where([&](const Object& target) { return Distance(target.Position(), to) < range; });
}

Targets Targets::InFrontOf(Vec3 place, float facing) && {
  return std::move(*this).Where([&](const Object& target) {
    return Quorvel.IsInFront({facing, 1, 1}, place, target.Position());
  });
}

Targets Targets::NotOfTeam(int team) && {
  return std::move(*this).Where([&](const Object& target) {
    const Ref<DamageManager> character = target.Get<DamageManager>();
    return character && character->Team != team;
  });
}

Targets Targets::StillHostile() && {
  return std::move(*this).Where([peace = Quorvel.IsBossKilled()](const Object& target) {
    const Ref<NPCCharacter> npc = target.Get<NPCCharacter>();
    return !peace || !npc || npc->NPCKey != "ELP";
  });
}

Targets Targets::First(float count) && {
  if (count < static_cast<float>(list_.size())) list_.resize(static_cast<size_t>(std::ceil(std::max(count, 0.0f))));
  return std::move(*this);
}

Ref<Object> Targets::Nearest(Vec3 to, OnTie onTie) const {
  Ref<Object> nearest;
  float least = std::numeric_limits<float>::max();
  for (const Ref<Object>& target : list_) {
    const float away = Distance(target->Position(), to);
    if (away > least || (away == least && onTie == OnTie::First)) continue;
    nearest = target;
    least = away;
  }
  return nearest;
}

Targets Targets::NearestFirst(Vec3 to) && {
  std::ranges::stable_sort(list_, {}, [&](const Ref<Object>& target) { return Distance(target->Position(), to); });
  return std::move(*this);
}
