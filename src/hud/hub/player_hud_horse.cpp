#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

// The whistle: a horse that is here comes running; one that isn't is put just out of view first.

namespace {
constexpr const char* kHorse = "HORSE";

bool isHorse(const Ref<Bike>& bike) { return bike && bike->Key == kHorse && !bike->object().IsDoomed(); }

template <class... Parts>
void tellDevelopers(const Parts&... parts) {
  if (Quorvel.ShowDebugObj) Log::Info(parts...);
}

// How far it is from the player to the next wall or hillside.
float roomTo(float side, Vec2 player) {
  const char* name = side < 0 ? "Left" : "Right";
  const Vec2 from = player + Vec2(0, 3);
  for (const RayHit& hit : Physics::RayAll(from, {side, 0})) {
    if (hit.HitObject->Layer() != kGroundLayer && (!hit.HitObject->HasTag("Blocker") || hit.Hit->IsTrigger)) continue;
    tellDevelopers(name, " hit <color=yellow>", hit.HitObject->Name(), "</color>");
    if (Quorvel.ShowDebugObj) DebugGUI::DrawLine(from, hit.Point, Colors::Yellow, 0.05f, 3);
    return hit.Distance;
  }
  tellDevelopers(name, " <color=red>don't hit!!!</color>");
  return Physics::kEndless;
}

Vec2 placeForHorse(Vec2 player) {
  constexpr float kOutOfView = 30, kHalfAHorse = 2;
  const float left = roomTo(-1, player), right = roomTo(1, player);
  tellDevelopers("Need to spawn <color=yellow>", left > right ? "Left" : "Right", "</color>");
  const float way = std::clamp(std::floor(std::max(left, right)) - kHalfAHorse, 0.0f, kOutOfView);
  const float x = player.x + (left > right ? -way : way);
  const Vec2 place = Facade::FindGround({x, player.y + 100}).value_or(player) + Vec2(0, 3);
  if (Quorvel.ShowDebugObj)
    DebugGUI::DrawCircle(place, Color(Chance::Real(), Chance::Real(), Chance::Real()), 0.05f, 1, 16, 3);
  return place;
}
}  // namespace

bool PlayerHUD::hasHorse() const {
  const auto isBought = [](const Ref<Bike>& bike) { return isHorse(bike) && !bike->IsFreeBike && !bike->UID.empty(); };
  return (Quorvel.save && std::ranges::count(Quorvel.save->BikeUID, kHorse, &BikeSaved::Key) > 0) ||
         std::ranges::any_of(Find::All<Bike>(), isBought);  // just now: not in the save yet
}

bool PlayerHUD::someHorseIsStayInScene() const { return std::ranges::any_of(Find::All<Bike>(), isHorse); }

void PlayerHUD::showHorseCall() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (player && player->object().Parent() && IsOpen(CallingButton)) {
    tellDevelopers("Hide <color=yellow>call button</color> when ride thing...");
    Close(CallingButton);
  }
  if (callHorseTmp_ > 0) {
    callHorseTmp_ -= GameFrameTime();
    return;
  }
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  auto isNear = [&](const Ref<Bike>& bike) {
    return isHorse(bike) && Distance(bike->object().Position(), player->object().Position()) <= 10;
  };
  const bool mayCall = place && place->HasBike && place->HasSky && player && !player->object().Parent() && hasHorse();
  if (CallingButton) CallingButton->object().Show(mayCall && std::ranges::none_of(Find::All<Bike>(), isNear));
}

void PlayerHUD::CallHorse() {
  Quorvel.UpdateBikes();
  Quorvel.PlayButtonSound(false, "CallHorse");
  Quorvel.PlayWhistle();
  if (!someHorseIsStayInScene()) {
    tellDevelopers("Need to spawn <color=yellow>horse</color>");
    spawnHorseAround();
  }
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (isHorse(bike)) bike->Calling();
  if (CallingButton) CallingButton->object().Show(false);
  callHorseTmp_ = 5;
}

void PlayerHUD::spawnHorseAround() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !hasHorse()) return;
  BikeSaved& record = *std::ranges::find(Quorvel.save->BikeUID, kHorse, &BikeSaved::Key);
  const std::vector<Ref<Bike>> kinds = Templates::All<Bike>("NPCS");
  const auto kind = std::ranges::find_if(kinds, isHorse);
  if (record.UID.empty() || kind == kinds.end()) return;
  record.SceneStay = Quorvel.SceneName();
  tellDevelopers("<color=#3dfc03>Found</color> Horses!!!");
  const Ref<Object> made = Object::Copy((*kind)->object(), placeForHorse(player->object().Position().xy()), 0);
  if (!made) return;
  tellDevelopers("Spawning ", made->Name());
  const Ref<Bike> horse = made->Get<Bike>();
  horse->SceneStay = record.SceneStay;
  horse->UID = record.UID;
  horse->Calling();
}
