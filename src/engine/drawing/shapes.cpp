#include "engine/drawing/shapes.h"

#include "engine/time/clock.h"

DESCRIBE(LineDrawing, Drawn) { FIELDS(Points, InWorld, StartWidth, EndWidth, StartColor, EndColor, Image, Tiled) }
DESCRIBE(Trail, Drawn) { FIELDS(Seconds, StartWidth, EndWidth, StartColor, EndColor) }

// Around points, with half the width of the line on each side.
template <class Points, class PlaceOf>
static Box around(const Points& points, float width, PlaceOf placeOf) {
  if (points.empty()) return {};
  Vec2 low = placeOf(points.front()), high = low;
  for (const auto& point : points) Widen(low, high, placeOf(point));
  const Vec2 edge{width / 2, width / 2};
  return {low - edge, high - low + edge * 2};
}

Box LineDrawing::Bounds() const {
  return around(Points, std::max(StartWidth, EndWidth),
                [&](Vec3 p) { return InWorld ? p.xy() : object().ToWorld(p.xy()); });
}

Box Trail::Bounds() const {
  return around(points_, std::max(StartWidth, EndWidth), [](const auto& p) { return p.first.xy(); });
}

void Trail::enabled() { points_.clear(); }

void Trail::lateFrame() {
  const double now = Clock::Now();
  constexpr float kLeastStep = 0.02f;
  const Vec3 at = object().Position();
  if (points_.size() >= 2 && Distance(points_[points_.size() - 2].first, at) < kLeastStep)
    points_.back() = {at, now};  // hardly moved: the last point goes along
  else
    points_.emplace_back(at, now);
  std::erase_if(points_, [&](const auto& p) { return now - p.second > static_cast<double>(Seconds); });
}
