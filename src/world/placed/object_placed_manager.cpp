#include "world/placed/object_placed_manager.h"

#include <algorithm>
#include <unordered_set>

#include "core/clock/timers.h"
#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"
#include "world/farming/plant.h"
#include "world/placed/object_placed.h"

DESCRIBE(ObjectPlacedManager, Component) {
  FIELDS(isHasUpdate)
  METHODS(OnSavePlaced, OnLoadPlaced, UpdateAllObjectPlaced, LevelLoading)
}

namespace {
constexpr size_t kAlwaysWritten = 11;  // all but the key of a scene that many share

std::optional<ObjectPlacedSaved> recordOf(std::string_view text) {
  const Record fields(text, '|');
  if (fields.Size() < 10) return std::nullopt;
  auto record = fields.As<ObjectPlacedSaved>({.Permanence = 1});
  record.Form = std::max(record.Form, 0);
  if (!Facade::IsUpperChar(record.ItemKey))
    record.ItemKey = Facade::GetKeyInsteadOfItemKey(record.ItemKey, Quorvel.itemManager);
  return record;
}

void takeStateOf(ObjectPlaced& placed, ObjectPlacedSaved& record) {
  record.LastTimeShowed = placed.LastTimeShowed;
  placed.object().Send("PrepareData");
  record.Data = placed.Data;
  record.Form = placed.Form;
}
}  // namespace

// --- the list

bool ObjectPlacedManager::CreateObject(Ref<ObjectPlaced> placed, const std::string& data) {
  if (!placed) return false;
  const std::string key = placed->Key = Facade::GetUniqueID();
  Log::Info("Create <color=yellow>", key, "</color>");
  placed->object().SendUpward("ApplyKey", key);
  const size_t before = Objects.size();
  AddMoreObject({.Key = key,
                 .ItemKey = placed->ItemKey,
                 .Scene = Quorvel.SceneName(),
                 .SceneKey = Quorvel.SceneKey(),
                 .Position = placed->object().Position(),
                 .EulerRotation = {0, 0, placed->object().Rotation()},
                 .ObjectPlaced = placed,
                 .Data = data,
                 .CreateTime = GameNow(),
                 .Form = placed->Form,
                 .Permanence = placed->PermaRate});
  return Objects.size() > before;
}

void ObjectPlacedManager::AddMoreObject(ObjectPlacedSaved record) {
  if (std::ranges::find(Objects, record.Key, &ObjectPlacedSaved::Key) == Objects.end())
    Objects.push_back(std::move(record));
}

void ObjectPlacedManager::UpdateData(std::string_view key, std::string_view data) {
  if (auto found = std::ranges::find(Objects, key, &ObjectPlacedSaved::Key); found != Objects.end()) found->Data = data;
}

void ObjectPlacedManager::RemoveByKey(std::string_view key) {
  std::erase_if(Objects, [&](const ObjectPlacedSaved& record) { return record.Key == key; });
}

int ObjectPlacedManager::SeedPlaced(std::string_view itemKey) const {
  return static_cast<int>(std::ranges::count(Objects, itemKey, &ObjectPlacedSaved::ItemKey));
}

Ref<ObjectPlaced> ObjectPlacedManager::GetObjectPlacedByKey(std::string_view key) {
  for (const Ref<ObjectPlaced>& placed : Find::All<ObjectPlaced>())
    if (placed->Key == key) return placed;
  return {};
}

void ObjectPlacedManager::UpdateAllObjectPlaced() {
  Log::Info("Update All Placed Object");
  for (const Ref<ObjectPlaced>& placed : Find::All<ObjectPlaced>()) placed->object().SendUpward("UpdatePlaced");
}

void ObjectPlacedManager::LevelLoading() {
  Log::Info("Clear");
  Objects.clear();
  owner_.reset();
}

// --- saving

bool ObjectPlacedManager::outlastsSave(const ObjectPlacedSaved& record) const {
  const float weight = Ext::Has(IsOwnedScene, record.Scene) ? 1 : record.Permanence;
  return record.ItemKey == "DIGER" || weight * 101 > static_cast<float>(Chance::Whole(0, 99));
}

void ObjectPlacedManager::OnSavePlaced() {
  const std::string uid = Quorvel.PlayerUID();
  if (owner_ != uid) return;  // these aren't its records yet
  SaveTool::SetString("OWNED_" + uid, Ext::WriteList(IsOwnedScene));
  const bool keepsAll = GameSave::StaysHere();
  std::string text;
  for (ObjectPlacedSaved& record : Objects) {
    if (record.ObjectPlaced && record.ObjectPlaced->object().IsDoomed()) continue;  // taken up a moment ago
    if (record.ObjectPlaced) takeStateOf(*record.ObjectPlaced, record);
    if (keepsAll || outlastsSave(record))
      text += Record::Write(ObjectPlacedSaved::Stored(record), '|', kAlwaysWritten) + '&';
  }
  SaveTool::SetString("OBJ_" + uid, text);
}

// --- restoring

void ObjectPlacedManager::OnLoadPlaced() {
  loadOwnedScenes();
  owner_ = Quorvel.PlayerUID();
  Objects.clear();
  std::unordered_set<std::string> keys;
  for (const std::string& text : Ext::ReadList(SaveTool::GetString("OBJ_" + *owner_), '&')) {
    std::optional<ObjectPlacedSaved> record = recordOf(text);
    if (!record)
      Log::Warning("A placed thing's record is too short and is left out");
    else if (keys.insert(record->Key).second)
      Objects.push_back(std::move(*record));
  }
  for (const Ref<ObjectPlaced>& standing : Find::All<ObjectPlaced>())
    if (auto found = std::ranges::find(Objects, standing->Key, &ObjectPlacedSaved::Key); found != Objects.end()) {
      found->ObjectPlaced = standing;
      standing->LoadData(found->Data);
      standing->SetTimeSee();
    }
}

void ObjectPlacedManager::loadOwnedScenes() {
  if (owner_ != Quorvel.PlayerUID()) IsOwnedScene.clear();
  const std::string first = Ext::WriteList(Kinds::Get().OwnedFromTheStart);
  for (const std::string& scene : Ext::ReadList(SaveTool::GetString("OWNED_" + Quorvel.PlayerUID(), first)))
    Ext::AddOnce(IsOwnedScene, scene);
  if (Quorvel.SceneConfig && Quorvel.SceneConfig->IsOwned) Ext::AddOnce(IsOwnedScene, Quorvel.SceneName());
}

void ObjectPlacedManager::frame() {
  if (std::exchange(isHasUpdate, false)) UpdateAllObjectPlaced();
}

// Tents share one scene, but each has its own things. Those of a tent that is gone move to the next that is entered.
// Old saves don't tell whose they are: such things stand in every one.
bool ObjectPlacedManager::settlesHere(ObjectPlacedSaved& record) const {
  if (record.Scene != Quorvel.SceneName()) return false;
  if (record.SceneKey.empty() || record.SceneKey == Quorvel.SceneKey()) return true;
  if (std::ranges::find(Objects, record.SceneKey, &ObjectPlacedSaved::Key) != Objects.end()) return false;
  record.SceneKey = Quorvel.SceneKey();
  return true;
}

void ObjectPlacedManager::PlaceAll() {
  if (!Quorvel.itemManager) return;
  int plants = 0, buildings = 0;
  for (ObjectPlacedSaved& record : Objects) {
    if (!settlesHere(record) || record.ObjectPlaced) continue;
    const Ref<ObjectPlaced> placed = record.ObjectPlaced =
        Quorvel.itemManager->SpawnObjectPlaced(record.ItemKey, record.Key, record.Position, record.EulerRotation.z,
                                               record.Data, record.Form, record.CreateTime);
    if (!placed) {
      Log::Warning("Nothing is placed by the item >", record.ItemKey, "<");
      continue;
    }
    if (const Ref<Plant> plant = placed->Get<Plant>()) {
      ++plants;
      if (plant->CanWet()) plant->Water = plant->WaterMax;
    }
    buildings += placed->IsBuilded;
    placed->LastTimeShowed = record.LastTimeShowed;
    placed->LoadData(record.Data);
    placed->SetTimeSee();
  }
  if (plants > 0) Quorvel.SetScore("plant", plants);
  if (buildings > 0) Quorvel.SetScore("build", buildings);
}
