#include "hud/widgets/sized_by_player.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/ui/ui_place.h"

DESCRIBE(SizedByPlayer, Component) { FIELDS(Needs) }

void SizedByPlayer::lateFrame() {
  constexpr Vec2 kMargin{64, 80};  // for the title plate and the cross, which reach over a frame
  float size = Quorvel.GUIScale > 0 ? Quorvel.GUIScale : 1;
  if (size > 1) {
    const Vec2 needs = Needs == Vec2() ? UiPlaces::SizeOf(object()) + kMargin : Needs;
    const Vec2 screen = UiPlaces::ScreenCanvasSize(true);
    size = std::clamp(std::min(screen.x / needs.x, screen.y / needs.y), 1.0f, size);
  }
  object().SetScale(size);
}
