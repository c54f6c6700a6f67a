#include "persistence/spare/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"

DESCRIBE(PlayerPrefsManager, Component) {}
DESCRIBE(StoreCloudTest, Component) {}
DESCRIBE(StoreProfile, Component) {}

static constexpr int kEntrySize = 4;

void PlayerPrefsManager::created() {
  MaxSize = 65536;
  Entries.clear();
}
void PlayerPrefsManager::AddEntry(const std::string& key, std::any value) {
  if (CalculateCurrentSize() + kEntrySize <= static_cast<float>(MaxSize)) Entries.try_emplace(key, std::move(value));
}
float PlayerPrefsManager::CalculateCurrentSize() { return static_cast<float>(kEntrySize * Entries.size()); }
void PlayerPrefsManager::DeleteEntry(const std::string& key) { Entries.erase(key); }
void PlayerPrefsManager::DeleteAll() { Entries.clear(); }

static std::string recordFile() { return Storage::Folder() + "StoreCloudPrefs.json"; }

void StoreCloudTest::Save(const StoreCloudPrefs& storeCloudPrefs) {
  nlohmann::json record = {{"hp", storeCloudPrefs.hp}, {"ammo", storeCloudPrefs.ammo}};
  std::string problem;
  if (!Storage::WriteFileSafely(recordFile(), record.dump(), &problem)) Log::Error(problem);
}

std::optional<StoreCloudPrefs> StoreCloudTest::Load() {
  std::optional<std::string> text = Storage::ReadFile(recordFile());
  if (!text) {
    Log::Error("File not found.");
    return {};
  }
  nlohmann::json record = nlohmann::json::parse(*text, nullptr, false);
  auto has = [&](const char* field) {
    return record.is_object() && record.contains(field) && record[field].is_string();
  };
  if (!has("hp") || !has("ammo")) return {};
  return StoreCloudPrefs{record["hp"], record["ammo"]};
}

void StoreProfile::created() { object().SetLasting(); }

void StoreProfile::frame() {
  Ref<Object> picture = Find::Named("0ProfileImage"), name = Find::Named("0NameText");
  if (Scenes::Current() != "menu" || !picture || !name) return;
  picture->Destroy();
  name->Destroy();
  object().Destroy();
}
