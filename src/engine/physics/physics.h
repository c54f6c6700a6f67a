#pragma once
#include <initializer_list>
#include <optional>
#include <vector>

#include "engine/physics/collider.h"

// A set of layers; empty means all.
class Layers {
 public:
  constexpr Layers() = default;
  constexpr Layers(std::initializer_list<int> layers) {
    for (int l : layers) bits_ |= 1u << l;
  }
  constexpr bool Has(int layer) const { return bits_ == 0 || (bits_ & (1u << layer)); }
  constexpr bool operator==(const Layers&) const = default;

 private:
  unsigned bits_ = 0;
};
inline constexpr Layers kGround{kGroundLayer};

struct RayHit {
  Vec2 Point, Normal;
  float Distance = 0;
  Ref<Collider> Hit;
  Ref<Object> HitObject;
};

// Questions to the physical world. Triggers are found too. A ray that starts inside a collider reports it at distance
// 0; a ray of length 0 asks which colliders hold a point.
namespace Physics {
inline constexpr float kEndless = 100000;

std::optional<RayHit> Ray(Vec2 from, Vec2 direction, float length = kEndless, Layers layers = {});
std::vector<RayHit> RayAll(Vec2 from, Vec2 direction, float length = kEndless, Layers layers = {});  // nearest first
std::vector<Ref<Collider>> InCircle(Vec2 center, float radius, Layers layers = {});  // every collider, oldest first
std::vector<Ref<Collider>> InBox(Vec2 center, Vec2 size, float rotation = 0, Layers layers = {});
std::vector<Ref<Collider>> At(Vec2 point, Layers layers = {});

Vec2 Gravity();
void SetLayersMeet(int a, int b, bool meet);  // all do at the start
}  // namespace Physics
