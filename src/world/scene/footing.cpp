#include "world/scene/footing.h"

#include <algorithm>

#include "characters/body/character_system.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/drawing/sprite.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(Footing, Component) { FIELDS(Steps, Pace, Splash) }
DESCRIBE(Water, Footing) { FIELDS(IsPond) }
DESCRIBE(LevelPerformanceAdditive, Component) {}

static Ref<CharacterSystem> walkerOf(const Touch& touch) {
  return touch.OtherObject && !touch.Other->IsTrigger ? touch.OtherObject->Get<CharacterSystem>() : nullptr;
}

void Footing::take(const Ref<CharacterSystem>& walker) {
  for (const auto& [known, steps] : walkers_)
    if (known == walker) return;
  walkers_.emplace_back(walker, walker->FootSteps);
  if (!Steps.empty()) walker->FootSteps = Steps;
}

void Footing::frame() {
  if (Get<Collider>()) return;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) take(player);
}

void Footing::touchBegan(const Touch& touch) {
  const Ref<CharacterSystem> walker = walkerOf(touch);
  if (!walker) return;
  take(walker);
  SpawnEffect(Splash, touch.OtherObject->Position(), 1);
  PlayOneOf(Steps, touch.OtherObject->Position(), 0.4f);
}

void Footing::touching(const Touch& touch) {
  if (const Ref<CharacterSystem> walker = walkerOf(touch); walker && Pace < 1) walker->SlowPassed(Pace);
}

void Footing::touchEnded(const Touch& touch) {
  const Ref<CharacterSystem> walker = walkerOf(touch);
  for (auto& [known, steps] : walkers_)
    if (known && known == walker) known->FootSteps = steps;
  std::erase_if(walkers_, [&](const auto& one) { return !one.first || one.first == walker; });
}

void Water::enabled() {
  if (Get<Collider>()) return;
  const Ref<Sprite> surface = Get<Sprite>();
  if (!surface || !surface->Image) return;
  const float width = surface->Image.Size().x * 0.01f * surface->Tiles.x;
  const Ref<BoxCollider> box = object().Add<BoxCollider>();
  box->IsTrigger = true;
  box->Offset = {width / 2, -0.45f};
  box->Size = {width, 0.7f};
  at_ = object().LocalPosition().x;
}

bool Water::IsPondAt(Vec3 place) {
  const Vec2 ground = Facade::GetGroundTouch(place.xy() + Vec2(0, 2));
  return std::ranges::any_of(Physics::At(ground + Vec2(0, 0.1f)), [](const Ref<Collider>& there) {
    const Ref<Water> water = there->object().Get<Water>();
    return water && water->IsPond;
  });
}

// The surface is never quite still. Its ends lie under the banks.
void Water::frame() {
  const Vec3 place = object().LocalPosition();
  object().SetLocalPosition({at_ + 0.07f * static_cast<float>(std::sin(Clock::Now() * 0.9)), place.y, place.z});
}

void LevelPerformanceAdditive::frame() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && player->Inventory)
    player->MoveSpeedInWaterAdditive = player->Inventory->IsEquiped("BOOT4") ? 0.05f : 0;
}
