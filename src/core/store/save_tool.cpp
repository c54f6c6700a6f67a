#include "core/store/save_tool.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <optional>
#include <utility>

#include "core/ext/effects.h"
#include "core/game_data.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

namespace {
constexpr double kRemindEvery = 30;  // seconds

bool isOpen = false;
SaveStore::State found = SaveStore::State::New;
double nextReminder = 0;

std::string password() {
  std::string chosen = Storage::Setting("savePassword");
  return chosen.empty() ? Storage::OwnSecret("save", 32) : chosen;
}

// The store, opened at the first use.
SaveStore& store() {
  static SaveStore& store = SaveStore::Lasting();
  if (!std::exchange(isOpen, true)) {
    found = store.Open(Facade::SaveGamePath(), password());
    nextReminder = 0;
    SaveTool::ClearSaveBuffer();
  }
  return store;
}

auto placeInBuffer(std::string_view key) {
  return std::ranges::lower_bound(SaveTool::SaveGameBuffers, key, {}, &SaveBuffer::Key);
}

SaveBuffer* buffered(std::string_view key) {
  const auto entry = placeInBuffer(key);
  return entry != SaveTool::SaveGameBuffers.end() && entry->Key == key ? &*entry : nullptr;
}

// The store decides whether a key is there, and of which kind.
template <class T>
T read(std::string_view key, T otherwise, const char* kind) {
  const SaveStore::Value* value = store().Find(key);
  if (!value) return otherwise;
  const T* stored = std::get_if<T>(value);
  if (!stored) {
    Log::Warning(kind, " <color=yellow>", key, "</color> is <color=red>Wrong</color> Type");
    return otherwise;
  }
  if (const T* known = std::get_if<T>(SaveTool::ReadBuffer(key))) return *known;
  SaveTool::WriteBuffer(key, *stored);
  return *stored;
}

template <class T>
void write(std::string_view key, T value) {
  SaveTool::UpdateBuffer(key, value);
  store().Set(key, std::move(value));
}

// Not while the game starts or a place loads: nobody would read it.
bool canTell() {
  if (!Quorvel.gameData || !Quorvel.gameData->PreloadID.empty() || Scenes::IsLoading()) return false;
  return Scenes::Current() == "menu" || (Quorvel.IsPlayable && Quorvel.Player());
}

// A player who can't save must know it at once, and as long as it lasts.
void tellTrouble() {
  if (!isOpen) return;
  if (!store().HasFailed() && found < SaveStore::State::FromBackup) return;
  if (!canTell() || Clock::RealNow() < nextReminder) return;
  nextReminder = Clock::RealNow() + kRemindEvery;
  Picture icon = GameIcon(&GameData::WarningIcon);
  if (store().HasFailed())
    Notice("<color=red>Can't be saved!</color> Is the device full? Does the game run twice?",
           "<color=red>บันทึกเกมไม่ได้</color>! เครื่องเต็มหรือเปล่า หรือเปิดเกมซ้อนกันอยู่?", icon, "savetrouble", 10);
  if (found == SaveStore::State::FromBackup)
    Notice("Your save was damaged. The last good copy was loaded.", "บันทึกเกมเสียหาย จึงใช้สำเนาล่าสุดที่สมบูรณ์แทน", icon,
           "savetrouble", 10);
  if (found == SaveStore::State::Damaged)
    Notice("Your save is damaged. It was kept beside the new one.", "บันทึกเกมเสียหาย ไฟล์เดิมถูกเก็บไว้ข้างไฟล์ใหม่", icon,
           "savetrouble", 10);
  found = SaveStore::State::Good;  // told once
}
}  // namespace

std::string Facade::SaveGamePath() { return Storage::Folder().empty() ? "" : Storage::Folder() + "SaveFile"; }
Facade::SaveFileSettings Facade::GetSaveFileSettings() { return {SaveGamePath(), password()}; }

SaveOwn::SaveOwn(std::string owner, std::string key, Any value)
    : Owner(std::move(owner)),
      Key(std::move(key)),
      Value(std::move(value)),
      PeviewValue(std::visit([](const auto& plain) { return Str(plain); }, Value)),
      Type(static_cast<SaveType>(Value.index())) {}

namespace SaveTool {
std::string GetString(std::string_view key, std::string_view defaultValue) {
  return read<std::string>(key, std::string(defaultValue), "string");
}
int32_t GetInt(std::string_view key, int32_t defaultValue) { return read(key, defaultValue, "int"); }
float GetFloat(std::string_view key, float defaultValue) {
  const float value = read(key, defaultValue, "float");
  return std::isfinite(value) ? value : defaultValue;
}
float GetFloatWithin(std::string_view key, float defaultValue, float least, float most) {
  return std::clamp(GetFloat(key, defaultValue), least, most);
}

void SetString(std::string_view key, std::string_view value) { write(key, std::string(value)); }
void SetInt(std::string_view key, int32_t value) { write(key, value); }
void SetFloat(std::string_view key, float value) { write(key, value); }

bool HasKey(std::string_view key) { return store().Has(key); }
void DeleteKey(std::string_view key) {
  DeleteBuffer(key);
  store().Delete(key);
}
void DeleteAll() {
  ClearSaveBuffer();
  store().DeleteAll();
  Preferences::DeleteAll();
  Quorvel.SaveID.clear();  // or the next game would pass for this one
}
std::vector<std::string> GetKeys() { return store().Keys(); }

bool IsExists(std::string_view fileName) {
  std::error_code none;
  return std::filesystem::exists(Str(Storage::Folder(), fileName), none);
}

void Save() { store().frameEnd(); }

Task<bool> Written() {
  if (store().HasFailed()) co_return store().Write();
  uint64_t wanted = store().Changes();
  co_await Until([&] { return store().HasWritten(wanted) || store().HasFailed(); });
  co_return store().HasWritten(wanted);
}

bool WriteNow() { return store().Write(); }
uint64_t Changes() { return store().Changes(); }
bool IsHeld() { return store().IsHeld(); }

Together::Together() { store().Hold(true); }
Together::~Together() { store().Hold(false); }

std::string GetSaveData() { return store().Export(); }
bool ApplySaveData(std::string_view data, std::span<const std::string_view> kept) {
  std::map<std::string_view, std::optional<SaveStore::Value>> own;
  for (std::string_view key : kept)
    if (const SaveStore::Value* value = store().Find(key)) {
      own[key] = *value;
    } else {
      own[key] = {};
    }
  if (!store().Import(data)) return false;
  ClearSaveBuffer();
  for (auto& [key, value] : own) value ? store().Set(key, std::move(*value)) : store().Delete(key);
  return true;
}

std::vector<std::string_view> OfThisDevice(std::initializer_list<std::string_view> more) {
  std::vector<std::string_view> keys = {
      "LANGUAGE", "MC_LANGUAGE", "upKey",     "downKey",     "leftKey",   "rightKey", "inventoryKey",
      "craftKey", "questKey",    "mapKey",    "relationKey", "shotKey1",  "shotKey2", "shotKey3",
      "shotKey4", "shotKey5",    "attackKey", "recentlyKey", "acceptKey", "reload",   "RP_Setting",
      "SFX_V",    "BGM_V",       "GUI_Size",  "GUI_Focus",   "CloudState"};
  keys.insert(keys.end(), more);
  return keys;
}

const SaveBuffer::Any* ReadBuffer(std::string_view key) {
  const SaveBuffer* entry = buffered(key);
  return entry ? &entry->Value : nullptr;
}
void WriteBuffer(std::string_view key, SaveBuffer::Any value) {
  SaveGameBuffers.insert(placeInBuffer(key), {std::string(key), std::move(value)});
}
void UpdateBuffer(std::string_view key, SaveBuffer::Any value) {
  if (SaveBuffer* entry = buffered(key)) entry->Value = std::move(value);
}
void DeleteBuffer(std::string_view key) {
  std::erase_if(SaveGameBuffers, [&](const SaveBuffer& entry) { return entry.Key == key; });
}
void ClearSaveBuffer() { SaveGameBuffers.clear(); }

void ReadAllSaveKeys(std::string_view path) {
  Log::Info(path.empty() ? "<color=yellow>Legacy</color> Load" : Str("<color=yellow>Path</color> ", path));
  std::vector<std::string> keys = GetKeys();
  if (keys.empty()) Log::Info("<color=red>No</color> Keys");
  for (size_t i = 0; i < keys.size(); i++)
    Log::Info("<color=#3dfc03>", i, "</color> <color=white>", keys[i], "</color>");
}
}  // namespace SaveTool

static const bool saveToolPart = EnginePart::Add([] {
  EnginePart part("save notices", PartPlace::Last);
  part.beforeDrawing = tellTrouble;
  part.stop = [] { isOpen = false; };  // the next start may save elsewhere
  return part;
}());
