#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <utility>

#include "engine/base/numbers.h"
#include "engine/storage/save_store.h"

namespace fs = std::filesystem;

namespace {
// An open file that closes itself.
struct File {
  int id;
  ~File() { Close(); }
  bool Close() { return id < 0 || close(std::exchange(id, -1)) == 0; }
};

bool writeAll(int file, std::string_view content) {
  while (!content.empty()) {
    ssize_t written = write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(static_cast<size_t>(written));
  }
  return true;
}

bool writeAndFlush(const std::string& path, std::string_view content) {
  File file{open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
  return file.id >= 0 && writeAll(file.id, content) && fsync(file.id) == 0 && file.Close();
}

// A rename is only as lasting as the folder that tells of it.
void flushFolderOf(const std::string& path) {
  std::string folder = fs::path(path).parent_path().string();
  File file{open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
  if (file.id >= 0) fsync(file.id);
}
}  // namespace

namespace Storage {
std::optional<std::string> ReadFile(const std::string& path) {
  File file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
  struct stat about {};
  if (file.id < 0 || fstat(file.id, &about) != 0 || !S_ISREG(about.st_mode)) return {};
  std::string content(static_cast<size_t>(about.st_size), '\0');
  size_t have = 0;
  while (have < content.size()) {
    ssize_t got = read(file.id, content.data() + have, content.size() - have);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return {};
    if (got == 0) break;
    have += static_cast<size_t>(got);
  }
  content.resize(have);
  return content;
}

bool WriteFileSafely(const std::string& path, std::string_view content, std::string* problem,
                     const std::string& keepOldAs) {
  if (!MayWrite(path)) {
    if (problem) *problem = "Another game that runs saves in this folder.";
    return false;
  }
  std::string temporary = path + ".new";
  bool done = writeAndFlush(temporary, content);
  if (done && !keepOldAs.empty()) done = std::rename(path.c_str(), keepOldAs.c_str()) == 0 || errno == ENOENT;
  done = done && std::rename(temporary.c_str(), path.c_str()) == 0;
  if (done) {
    flushFolderOf(path);
    return true;
  }
  if (problem) *problem = Str("Can't write ", path, ": ", std::strerror(errno));
  unlink(temporary.c_str());
  return false;
}
}  // namespace Storage
