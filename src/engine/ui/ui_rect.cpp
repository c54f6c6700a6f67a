#include "engine/ui/ui_rect.h"

#include <array>

#include "engine/ui/ui_place.h"

DESCRIBE(UiRect, Component) { FIELDS(Anchor, Pivot, At, Size) }

// --- anchors

static std::optional<Anchors> anchorsNamed(std::string_view name) {
  constexpr std::pair<std::string_view, float> kRows[] = {{"top", 1}, {"middle", 0.5f}, {"bottom", 0}};
  constexpr std::pair<std::string_view, float> kColumns[] = {{"left", 0}, {"center", 0.5f}, {"right", 1}};
  if (name == "stretch") return Anchors{{0, 0}, {1, 1}};
  bool stretches = name.starts_with("stretch-");
  std::string_view part = stretches ? name.substr(8) : name;
  for (auto [row, y] : kRows)
    if (part == row) return stretches ? Anchors{{0, y}, {1, y}} : Anchors{{0.5f, y}, {0.5f, y}};
  for (auto [column, x] : kColumns) {
    if (part == column) return stretches ? Anchors{{x, 0}, {x, 1}} : Anchors{{x, 0.5f}, {x, 0.5f}};
    for (auto [row, y] : kRows)
      if (!stretches && part == std::string(row) + "-" + std::string(column)) return Anchors{{x, y}, {x, y}};
  }
  return {};
}

void ValueOf<Anchors>::read(Anchors& anchors, const Data& data, Reading& reading) {
  const char* expected =
      "\"top-left\", \"top\", \"center\", ..., \"stretch\", \"stretch-top\", ..., or [minX, minY, maxX, maxY]";
  if (data.Is(Data::Kind::Text)) {
    if (auto named = anchorsNamed(data.text))
      anchors = *named;
    else
      reading.Fail(data, expected);
    return;
  }
  std::array<float, 4> numbers{};
  if (ReadNumbers(numbers.data(), 4, 4, data, reading, expected))
    anchors = {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
}

// --- sizes and insets

static Vec2 spanned(const UiRect& rect) { return rect.DrawnSize() - rect.Size; }

Vec2 UiRect::DrawnSize() const { return UiPlaces::SizeOf(object()); }
void UiRect::SetWidth(float width) { Size.x = width - spanned(*this).x; }
void UiRect::SetHeight(float height) { Size.y = height - spanned(*this).y; }

Vec2 UiRect::OffsetMin() const { return At - Size * Pivot; }
Vec2 UiRect::OffsetMax() const { return At + Size * (Vec2{1, 1} - Pivot); }

static void setOffsets(UiRect& rect, Vec2 min, Vec2 max) {
  rect.Size = max - min;
  rect.At = min + rect.Size * rect.Pivot;
}
void UiRect::SetOffsetMin(Vec2 offset) { setOffsets(*this, offset, OffsetMax()); }
void UiRect::SetOffsetMax(Vec2 offset) { setOffsets(*this, OffsetMin(), offset); }
void UiRect::Stretch(float left, float right, float top, float bottom) {
  Anchor = {{0, 0}, {1, 1}};
  setOffsets(*this, {left, bottom}, {-right, -top});
}

// --- places

static Vec2 fromParentsPivot(const UiRect& rect) {
  Ref<Object> parent = rect.object().Parent();
  if (!parent) return {};
  Ref<UiRect> above = parent->Get<UiRect>();
  Vec2 span = rect.Anchor.max - rect.Anchor.min, pivot = above ? above->Pivot : Vec2{0.5f, 0.5f};
  return UiPlaces::SizeOf(*parent) * (rect.Anchor.min + span * rect.Pivot - pivot) + rect.object().LocalPosition().xy();
}
Vec2 UiRect::LocalPosition() const { return fromParentsPivot(*this) + At; }
void UiRect::SetLocalPosition(Vec2 position) { At = position - fromParentsPivot(*this); }

Box UiRect::CanvasBox() const { return UiPlaces::OnCanvas(object()).Around(); }
Box UiRect::ScreenBox() const { return UiPlaces::OnScreen(object()).Around(); }
bool UiRect::Contains(Vec2 screenPoint) const { return UiPlaces::OnScreen(object()).Contains(screenPoint); }
