#include "engine/data/data_files.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "engine/base/log.h"
#include "engine/base/root.h"
#include "engine/data/template_store.h"

namespace fs = std::filesystem;

static std::string& folderName() {
  static std::string folder = [] {
    if (const char* chosen = std::getenv("QUORVEL_DATA")) return std::string(chosen);
    return ProjectRoot() + "/data";
  }();
  return folder;
}
static std::set<std::string> mistakes;  // each counts once, however often its file is read

std::string DataFiles::Path(const std::string& file) { return folderName() + "/" + file; }
void DataFiles::SetFolder(std::string folder) {
  folderName() = std::move(folder);
  mistakes.clear();
  TemplateStore::Get().Forget();
}
bool DataFiles::Exists(const std::string& file) {
  std::error_code noSuchName;
  return fs::exists(Path(file), noSuchName);
}

std::vector<std::string> DataFiles::Below(const std::string& folder) {
  std::vector<std::string> files;
  std::error_code error;
  fs::path top = Path(folder);
  for (fs::recursive_directory_iterator at(top, error), end; !error && at != end; at.increment(error))
    if (at->is_regular_file()) files.push_back(at->path().lexically_relative(top).generic_string());
  std::ranges::sort(files);
  return files;
}

std::unique_ptr<Data> DataFiles::Load(const std::string& file) {
  std::string error;
  std::unique_ptr<Data> data = Data::Load(Path(file), error);
  if (!data) Mistake(file, 0, error);
  return data;
}

void DataFiles::Mistake(const std::string& file, int line, const std::string& what) {
  const std::string told = Str(file, line ? Str(":", line) : "", ": ", what);
  if (mistakes.insert(told).second) Log::Error(told);
}
int DataFiles::Mistakes() { return static_cast<int>(mistakes.size()); }

static std::map<std::string, void (*)()>& Readers() {
  static std::map<std::string, void (*)()> readers;
  return readers;
}
bool DataFiles::AddReader(std::string path, void (*readAll)()) {
  return Readers().emplace(std::move(path), readAll).second;
}

int DataFiles::CheckAll() {
  // One comma can have a hundred others miss what its file holds, and so can a row of a table.
  const std::vector<std::string> files = Below("");
  for (const std::string& file : files)
    if (file.ends_with(".json")) Load(file);
  TemplateStore::Get().Paths();  // reads the tables
  if (Mistakes() > 0) return Mistakes();
  for (const auto& [path, readAll] : Readers()) {
    if (!fs::exists(Path(path))) Mistake(path, 0, "is missing");
    readAll();
  }
  for (const std::string& file : files) {
    bool isRead = std::ranges::any_of(Readers(), [&](const auto& reader) {
      return reader.first.ends_with('/') ? file.starts_with(reader.first) : file == reader.first;
    });
    if (!isRead) Mistake(file, 0, "nothing in the game reads this file");
  }
  return Mistakes();
}
