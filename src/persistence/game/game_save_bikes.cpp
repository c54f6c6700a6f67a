#include <algorithm>
#include <set>

#include "characters/player/player_character.h"
#include "core/ext/debug_gui.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

// The character's vehicles, which stay where they were left, in whatever scene, or come along under their rider.

namespace {
std::string bikesKey() { return "Bike_" + Quorvel.PlayerUID(); }

std::string recordOf(const BikeSaved& bike) { return Record::Write(BikeSaved::Stored(bike), '|') + '&'; }

// One that came to a place without vehicles, as when an errand gives it back there, leaves with the player.
BikeSaved asItStands(const Bike& bike) {
  const bool comesAlong = bike.Rided || (Quorvel.SceneConfig && !Quorvel.SceneConfig->HasBike);
  BikeSaved saved{.UID = bike.UID,
                  .Position = bike.object().Position(),
                  .Scale = bike.object().Scale(),
                  .Rided = comesAlong,
                  .Key = bike.Key};
  if (!comesAlong) {
    saved.SceneStay = Quorvel.SceneName();
    saved.SceneKey = Quorvel.SceneKey();
  }
  return saved;
}
}  // namespace

// --- saving

void GameSave::SaveBike() { SaveTool::SetString(bikesKey(), bikeText()); }

std::string GameSave::bikeText() const {
  std::string text;
  std::set<std::string> here;
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (!bike->object().IsDoomed() && !bike->IsFreeBike && !bike->UID.empty() && here.insert(bike->UID).second)
      text += recordOf(asItStands(*bike));
  for (const BikeSaved& elsewhere : BikeUID)
    if (here.insert(elsewhere.UID).second) text += recordOf(elsewhere);
  return text;
}

// --- restoring

void GameSave::LoadBike() {
  readBikes(SaveTool::GetString(bikesKey()));
  spawnBikes();
}

void GameSave::ReloadBike() {
  const std::string text = bikeText();
  SaveTool::SetString(bikesKey(), text);
  readBikes(text);
  spawnBikes();
}

void GameSave::readBikes(std::string_view text) {
  BikeUID.clear();
  for (const Record& record : Record::AllIn(text, '&', '|', 2))
    if (!record.Text(0).empty()) BikeUID.push_back(record.As<BikeSaved>());
}

void GameSave::spawnBikes() {
  if (Quorvel.SceneConfig && Quorvel.SceneConfig->HasBike)
    for (const BikeSaved& saved : std::vector<BikeSaved>(BikeUID)) {
      if (!saved.Rided && (saved.SceneKey != Quorvel.SceneKey() || saved.SceneStay != Quorvel.SceneName())) continue;
      for (const Ref<Bike>& kind : Templates::All<Bike>("NPCS"))
        if (kind->Key == saved.Key) {
          spawnBike(kind->object(), saved);
          break;
        }
    }
  Quorvel.UpdateBikes();
}

void GameSave::spawnBike(Ref<Object> bikepref, const BikeSaved& saved) {
  if (!checkAlreadyBike(saved.UID)) {
    const Ref<PlayerCharacter> player = Quorvel.Player();
    const bool comesAlong = saved.Rided && player;
    Vec3 at = comesAlong ? player->object().Position() + Vec3(0, 2) : saved.Position;
    if (!comesAlong) {
      const float drop = Quorvel.SceneConfig->HasSky ? 10 : 2;
      if (const std::optional<Vec2> ground = Facade::FindGround(at.xy() + Vec2(0, 1))) {
        if (Quorvel.ShowDebugObj) DebugGUI::DrawMark(*ground, Colors::Red, 0.05f, 10);
        at = Vec3(ground->x, ground->y + drop, 0);
      }
    }
    const Ref<Object> made = Object::Copy(bikepref, at, 0);
    if (!made) return;
    made->SetScale(saved.Scale);
    if (Ref<Bike> bike = made->Get<Bike>()) {
      bike->Key = saved.Key;
      bike->UID = saved.UID;
      bike->SceneStay = Quorvel.SceneName();
      bike->SceneKey = Quorvel.SceneKey();
      if (comesAlong) bike->DriveThis(made);
    }
  }
  clearSameBike();
}

// --- the list of bikes

void GameSave::RemoveBike(std::string_view uid) {
  std::erase_if(BikeUID, [&](const BikeSaved& bike) { return bike.UID == uid; });
}
void GameSave::BikeRiding(std::string_view uid, bool ride) {
  const auto found = std::ranges::find(BikeUID, uid, &BikeSaved::UID);
  if (found != BikeUID.end()) found->Rided = ride;
}
const BikeSaved* GameSave::SavedBike(std::string_view uid) const {
  const auto found = std::ranges::find(BikeUID, uid, &BikeSaved::UID);
  return found == BikeUID.end() ? nullptr : &*found;
}
Ref<Bike> GameSave::GetRealBike(std::string_view uid) const {
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (bike->UID == uid && !bike->object().IsDoomed()) return bike;
  return {};
}
bool GameSave::checkAlreadyBike(std::string_view uid) const { return bool(GetRealBike(uid)); }

// A vehicle exists once.
void GameSave::clearSameBike() {
  std::set<std::string> seen;
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (!bike->UID.empty() && !bike->object().IsDoomed() && !seen.insert(bike->UID).second) bike->object().Destroy();
}

void GameSave::flipBikeToTmpFace(Bike& bike) {
  const Vec3 scale = bike.object().Scale();
  bike.object().SetScale({scale.x * static_cast<float>(Quorvel.PlayerFace), scale.y, scale.z});
}
