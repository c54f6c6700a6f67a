#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/data/data_files.h"
#include "engine/storage/ciphers.h"
#include "engine/storage/save_store.h"

namespace fs = std::filesystem;

namespace {
std::string folder;
int folderChanges = 0;  // 0: not chosen yet
int folderLock = -1;
bool othersFolder = false;

// Whether this program may write there. Of two games that save in one folder, the later would undo what the first has
// saved. The lock goes with the program, however it ends; one that was just closed may take some seconds.
bool lockFolder() {
  constexpr int kPatience = 50;  // tenths of a second
  if (folderLock >= 0) close(folderLock);
  folderLock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  for (int patience = othersFolder ? 0 : kPatience; folderLock >= 0; --patience) {
    if (flock(folderLock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
    if (patience <= 0) return false;
    usleep(100'000);
  }
  return true;
}

using Settings = std::map<std::string, std::string, std::less<>>;

void readSettings(const std::string& file, Settings& into) {
  auto text = Storage::ReadFile(file);
  if (!text) return;
  auto json = nlohmann::json::parse(*text, nullptr, false, true);
  if (!json.is_object())
    return DataFiles::Mistake(file, 0, "expected a list of settings: { \"name\": \"value\", ... }");
  for (const auto& [key, value] : json.items()) into[key] = value.is_string() ? value.get<std::string>() : value.dump();
}

const Settings& publishersSettings() {
  static const Settings settings = [] {
    Settings read;
    readSettings(DataFiles::Path("settings.json"), read);
    return read;
  }();
  return settings;
}

std::string usualFolder() {
  auto name = publishersSettings().find("folder");
  char* path = SDL_GetPrefPath("", name == publishersSettings().end() ? "game" : name->second.c_str());
  std::string usual = path ? path : "";
  SDL_free(path);
  return usual;
}

// The store of Preferences, in the present folder.
SaveStore& preferences() {
  static SaveStore& store = SaveStore::Lasting();
  static int openedIn = 0;
  const std::string& folder = Storage::Folder();
  if (openedIn != folderChanges)
    store.Open(folder.empty() ? "" : folder + "Preferences", Storage::OwnSecret("preferences", 32));
  openedIn = folderChanges;
  return store;
}

// A secret's file also tells whether it is whole: without its secret, a save is lost.
std::optional<std::string> readSecret(const std::string& file, size_t length) {
  auto content = Storage::ReadFile(file);
  if (!content || content->size() <= length) return {};
  std::string secret = content->substr(0, length);
  return content->substr(length) == " " + Ciphers::ToHex(Ciphers::Sha256(secret)) ? std::optional(secret)
                                                                                  : std::nullopt;
}

std::string newSecret(int length) {
  std::string secret = Ciphers::RandomBytes(length);
  for (char& c : secret) c = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_"[c & 63];
  return secret;
}

struct Secret {
  std::string text;
  bool isOnDisk = false;
};
std::map<std::string, Secret> secrets;  // by their files

// One good copy is enough. Returns what went wrong when there is none.
std::string keep(const std::string& file, Secret& secret) {
  std::string problem;
  for (const std::string& copy : {file, file + ".copy"})
    if (readSecret(copy, secret.text.size()) == secret.text ||
        Storage::WriteFileSafely(copy, secret.text + " " + Ciphers::ToHex(Ciphers::Sha256(secret.text)), &problem,
                                 copy + ".old"))
      secret.isOnDisk = true;
  return secret.isOnDisk ? "" : problem;
}
}  // namespace

static const bool settingsAreChecked = DataFiles::AddReader("settings.json", [] { publishersSettings(); });

namespace Preferences {
std::string Get(std::string_view key, std::string_view otherwise) {
  const SaveStore::Value* value = preferences().Find(key);
  const std::string* text = value ? std::get_if<std::string>(value) : nullptr;
  return text ? *text : std::string(otherwise);
}
void Set(std::string_view key, std::string value) { preferences().Set(key, std::move(value)); }
void Delete(std::string_view key) { preferences().Delete(key); }
void DeleteAll() { preferences().DeleteAll(); }
}  // namespace Preferences

namespace Storage {
const std::string& Folder() {
  if (folderChanges == 0) SetFolder(usualFolder());
  return folder;
}

void SetFolder(std::string path) {
  folderChanges++;
  std::error_code problem;
  if (!path.empty()) fs::create_directories(path, problem);
  folder = !path.empty() && fs::is_directory(path, problem) ? (fs::absolute(path) / "").string() : "";
  if (folder.empty()) Log::Error("There is no folder to save in. Give one with --save FOLDER.");
  othersFolder = !folder.empty() && !lockFolder();
  if (othersFolder) Log::Error("The game runs already and saves in ", folder, ". What is played here isn't saved.");
}

bool MayWrite(std::string_view path) { return !othersFolder || !path.starts_with(folder); }

std::string Setting(std::string_view key) {
  static int readFrom = 0;
  static Settings settings;
  const std::string& own = Folder();
  if (readFrom != folderChanges) {
    settings = publishersSettings();
    if (!own.empty()) readSettings(own + "settings.json", settings);
  }
  readFrom = folderChanges;
  auto found = settings.find(key);
  return found == settings.end() ? "" : found->second;
}

std::string OwnSecret(std::string_view name, int length) {
  const std::string file = Str(Folder(), name, ".key");
  Secret& secret = secrets[file];
  if (!secret.text.empty()) return secret.text;
  for (const std::string& copy : {file, file + ".copy"})
    if (secret.text.empty()) secret.text = readSecret(copy, static_cast<size_t>(length)).value_or("");
  if (secret.text.empty()) secret.text = newSecret(length);
  if (Folder().empty()) return secret.text;
  if (const std::string problem = keep(file, secret); !problem.empty()) Log::Error(problem);
  return secret.text;
}

std::string KeepSecret(std::string_view text) {
  for (auto& [file, secret] : secrets)
    if (secret.text == text && !secret.isOnDisk) return keep(file, secret);
  return "";
}
}  // namespace Storage
