#pragma once
#include <chrono>
#include <cstdint>
#include <future>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Typed values under text keys, in memory, and as one encrypted file. The kind of a value is kept exactly: 1 is
// not 1.0.
//
// A write goes to a temporary file, is flushed and renamed, and the last good copy stays beside it: a kill at any
// moment leaves the old or the new state, whole. A file that doesn't read is set aside and reported, never overwritten.
class SaveStore {
 public:
  using Value = std::variant<std::string, int32_t, float>;
  using Values = std::map<std::string, Value, std::less<>>;
  enum class State { New, Good, FromBackup, Damaged };  // what Open found

  SaveStore() = default;
  SaveStore(const SaveStore&) = delete;
  SaveStore& operator=(const SaveStore&) = delete;
  ~SaveStore();  // writes what is changed
  // One for the whole run. It is written when the engine stops and never destroyed, for by then the ciphers are gone.
  static SaveStore& Lasting();

  // What stood in memory is replaced, and written first if it was changed.
  State Open(const std::string& file, const std::string& password);
  const std::string& Problem() const { return problem_; }  // what went wrong with Open or a write, in a line

  bool Has(std::string_view key) const { return values_.contains(key); }
  const Value* Find(std::string_view key) const;
  void Set(std::string_view key, Value value);
  void Delete(std::string_view key);
  void DeleteAll();
  std::vector<std::string> Keys() const;  // stable order
  size_t Size() const { return values_.size(); }

  // Whether something isn't safely in the file yet. Each frame's end sends the changes of all open stores to their
  // files, without waiting for the disk.
  bool IsChanged() const { return written_ != changes_; }
  uint64_t Changes() const { return changes_; }                            // counts them...
  bool HasWritten(uint64_t changes) const { return written_ >= changes; }  // ... and tells how far the file has come
  bool HasFailed() const { return failed_; }                               // the last write did
  int WritesBegun() const { return writesBegun_; }
  // While held, changes stay in memory, so that what belongs together reaches the file together.
  void Hold(bool on) { held_ += on ? 1 : -1; }
  bool IsHeld() const { return held_ > 0; }
  // Writes now and waits for the disk. False when it said no; the old file stays, and the changes are tried again
  // later.
  bool Write();

  // The whole content as plain text that shows the keys, and back. Bad text changes nothing.
  std::string Export() const;
  bool Import(std::string_view text);
  static std::optional<Values> Parse(std::string_view text);

  static void WriteAll();  // every open store, before the program ends
  void frameEnd();         // called by the engine

 private:
  std::optional<Values> read(const std::string& file) const;
  std::string write(const std::string& lines) const;  // what went wrong; empty when all is well
  bool beginWrite();
  void finish(const std::string& problem);
  void change() { changes_++; }

  Values values_;
  std::string file_, password_, problem_;
  uint64_t changes_ = 0, written_ = 0, writingUpTo_ = 0;
  bool failed_ = false;
  int held_ = 0, writesBegun_ = 0;
  std::future<std::string> writing_;
  std::chrono::steady_clock::time_point nextTry_{};
};

// Small texts kept beside the save, such as the account's token, in a protected form.
namespace Preferences {
std::string Get(std::string_view key, std::string_view otherwise = "");
void Set(std::string_view key, std::string value);
void Delete(std::string_view key);
void DeleteAll();
}  // namespace Preferences

// Where this player's files lie, and the settings of whoever publishes the game (data/settings.json, and settings.json
// in the player's folder over it). Secrets stand there and nowhere else.
namespace Storage {
const std::string& Folder();  // the save folder; "" when there is none and none can be made
void SetFolder(std::string folder);
bool MayWrite(std::string_view path);  // false: another game that runs saves in the folder
std::string Setting(std::string_view key);
// A secret that is made at the first start and kept in the player's folder.
std::string OwnSecret(std::string_view name, int length);
// Tries again to bring such a secret to a disk that has refused it. Returns what went wrong; "" once it is safe there,
// and for any other text.
std::string KeepSecret(std::string_view text);

std::optional<std::string> ReadFile(const std::string& path);
// To a temporary file, flushed, renamed: the old or the new content stands there at any moment. The old one may be kept
// under another name.
bool WriteFileSafely(const std::string& path, std::string_view content, std::string* problem = nullptr,
                     const std::string& keepOldAs = "");
}  // namespace Storage
