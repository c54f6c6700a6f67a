#include "world/placed/ground_snaps.h"

#include "core/ext/debug_gui.h"
#include "core/quorvel.h"
#include "engine/physics/physics.h"

DESCRIBE(ObjectPlacedSnaper, Component) { FIELDS(Offset) }
DESCRIBE(ObjectPlacedSnaperSlope, Component) { FIELDS(Delay, YOffset) }
DESCRIBE(PlacedNormalToGround, Component) { FIELDS(Offset) }

void ObjectPlacedSnaper::enabled() {
  const Vec3 place = object().Position();
  const auto ground = Physics::Ray(place.xy() + object().Up() * 5, -object().Up(), Physics::kEndless, kGround);
  object().SetPosition((ground ? Vec3(ground->Point) : place) + Offset);
}

Routine ObjectPlacedSnaperSlope::snap() {
  co_await Seconds(Delay);
  const auto hits = Physics::RayAll(object().Position().xy() + Vec2(0, 2), {0, -1}, Physics::kEndless, kGround);
  if (hits.empty()) co_return;
  if (Quorvel.ShowDebugObj)
    for (const RayHit& hit : hits) DebugGUI::DrawPoint(hit.Point, Colors::Red, 60, 1);
  object().SetUp(hits.front().Normal);
  object().SetPosition(Vec3(hits.front().Point + object().Up() * YOffset, 0));
}

void PlacedNormalToGround::started() {
  const Vec2 above = object().Position().xy() + Vec2(0, 0.1f);
  const Vec2 normal = Facade::GetGroundTouchNormal(above);
  if (normal != Vec2()) object().SetUp(normal);
  object().SetPosition(Facade::GetGroundTouch(above) + normal * Offset);
}
