#pragma once
#include <limits>
#include <string>
#include <vector>

#include "engine/objects/object.h"

// Whom a blow, a skill or a task may be for: a list that is narrowed step by step, oldest first.
//   Targets::Enemies().InFrontOf(player).Within(8, place).Nearest(place)
class Targets {
 public:
  static Targets Tagged(const std::vector<std::string>& tags);  // tag after tag
  static Targets Enemies() { return Tagged({"Enemy"}); }
  static Targets Creatures();  // every NPCCharacter, whatever its tag
  static Targets Touching(Vec3 center, float radius, const std::vector<std::string>& tags);  // by their colliders

  template <class Test>
  Targets Where(Test fits) && {
    std::erase_if(list_, [&](const Ref<Object>& target) { return !target || !fits(*target); });
    return std::move(*this);
  }
  template <class T>
  Targets With() && {
    return std::move(*this).Where([](const Object& target) { return bool(target.Get<T>()); });
  }
  Targets Within(float range, Vec3 of) &&;      // the edge counts
  Targets CloserThan(float range, Vec3 to) &&;  // it doesn't
  Targets InFrontOf(Vec3 place, float facing) &&;
  Targets InFrontOf(const Object& one) && { return std::move(*this).InFrontOf(one.Position(), one.Scale().x); }
  Targets NotOfTeam(int team) &&;
  Targets StillHostile() &&;  // the elephants aren't, once the last boss has fallen
  Targets First(float count) &&;

  enum class OnTie { First, Last };
  Ref<Object> Nearest(Vec3 to, OnTie onTie = OnTie::First) const;
  template <class T>
  Ref<T> NearestWith(Vec3 to, OnTie onTie = OnTie::First) && {
    const Ref<Object> nearest = std::move(*this).With<T>().Nearest(to, onTie);
    return nearest ? nearest->Get<T>() : nullptr;
  }
  Targets NearestFirst(Vec3 to) &&;

  bool empty() const { return list_.empty(); }
  auto begin() const { return list_.begin(); }
  auto end() const { return list_.end(); }

 private:
  std::vector<Ref<Object>> list_;
};
