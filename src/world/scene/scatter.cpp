#include "world/scene/scatter.h"

#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/objects/floor.h"
#include "world/interaction/teleport_on_press.h"

DESCRIBE(Scatter, Component) { FIELDS(Of, Length, Every, Smallest, Largest, Order, Tint) }

// From 0 to 1, always the same for the same number. The game's own chance isn't drawn on for looks.
static float unevenness(float seed) {
  const double wide = std::sin(static_cast<double>(seed) * 12.9898) * 43758.5453;
  return static_cast<float>(wide - std::floor(wide));
}

static bool isAtDoor(float x) {
  return std::ranges::any_of(Find::All<TeleportOnPress>(), [x](const Ref<TeleportOnPress>& door) {
    return !door->EnterScene.empty() && std::abs(door->object().Position().x - x) < 2.2f;
  });
}

void Scatter::started() {
  if (Of.empty() || Every <= 0) return;
  const std::vector<Ref<Floor>> floors = Find::All<Floor>();
  const int count = static_cast<int>(Length / Every);
  for (int i = 0; i < count; ++i) {
    const float from = object().Position().x + Every * static_cast<float>(i);
    const float x = from + Every * (0.15f + 0.7f * unevenness(from));
    const std::optional<float> height = Floor::Highest(floors, x - 0.4f);
    const Ref<Object> kind = Of[static_cast<size_t>(i) % Of.size()];
    if (kind && height && height == Floor::Highest(floors, x + 0.4f) && !isAtDoor(x)) plant(*kind, {x, *height});
  }
}

void Scatter::plant(Object& kind, Vec2 at) {
  const Ref<Object> copy = Object::Copy(kind, Vec3(at), object());
  const Ref<Sprite> picture = copy ? copy->Get<Sprite>() : nullptr;
  if (!picture) return;
  const float size = Smallest + (Largest - Smallest) * unevenness(at.x);
  copy->SetScale({size, size, size});
  picture->FlipX = unevenness(at.x + 1) < 0.5f;
  picture->Order += Order;
  picture->Tint = picture->Tint * Tint;
}
