#pragma once
#include <any>
#include <map>
#include <optional>
#include <string>

#include "engine/objects/component.h"

// A table of any values that lasts as long as the game runs, up to a size.
class PlayerPrefsManager : public Component {
 public:
  static inline int MaxSize = 0;
  static inline std::map<std::string, std::any> Entries;

  static void AddEntry(const std::string& key, std::any value);
  static float CalculateCurrentSize();
  static void DeleteEntry(const std::string& key);
  static void DeleteAll();

  void created() override;
};
namespace PlayerPrefSaved {
inline void AddKey(const std::string& key, std::any value) { PlayerPrefsManager::AddEntry(key, std::move(value)); }
inline void DeleteAll() { PlayerPrefsManager::DeleteAll(); }
}  // namespace PlayerPrefSaved

struct StoreCloudPrefs {
  std::string hp, ammo;
};

// Writes and reads one record, in a file of its own.
class StoreCloudTest : public Component {
 public:
  void Save(const StoreCloudPrefs& storeCloudPrefs);
  std::optional<StoreCloudPrefs> Load();
};

// Takes the shop's picture and name off the menu, then itself.
class StoreProfile : public Component {
 public:
  void created() override;
  void frame() override;
};
