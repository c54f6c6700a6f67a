#include "hud/widgets/sized_by_player.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_place.h"

DESCRIBE(SizedByPlayer, Component) { FIELDS(Needs) }
DESCRIBE(LettersSizedByPlayer, Component) {}
DESCRIBE(KeepBetween, Component) { FIELDS(Left, Right, Gap) }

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

void LettersSizedByPlayer::created() {
  const Label& label = *object().Need<Label>();
  fontSize_ = label.FontSize;
  lineHeight_ = label.LineHeight;
  frame();
}

void LettersSizedByPlayer::frame() {
  const float size = std::max(1.0f, Quorvel.GUIScale);
  Label& label = *Get<Label>();
  label.FontSize = std::round(fontSize_ * size);
  label.LineHeight = std::round(lineHeight_ * size);
}

void KeepBetween::created() {
  const UiRect& rect = *object().Need<UiRect>();
  usualX_ = rect.At.x;
  usualWidth_ = rect.Size.x;
}

void KeepBetween::lateFrame() {
  if (!Left || !Right) return;
  const auto box = [](const UiRect& rect) { return UiPlaces::OnCanvas(rect.object()).Around(); };
  const float from = box(*Left).Max().x + Gap, to = box(*Right).min.x - Gap;
  UiRect& rect = *Get<UiRect>();
  rect.At.x = usualX_;
  rect.Size.x = std::min(usualWidth_, (to - from) / object().Scale().x);
  const Box own = box(rect);
  rect.At.x += std::max(0.0f, from - own.min.x) - std::max(0.0f, own.Max().x - to);
}
