#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/time/routine.h"

enum class SaveType { String, Float, Int };

// A value that has been read from the save, as it was last read or written.
struct SaveBuffer {
  using Any = std::variant<std::string, float, int32_t>;
  std::string Key;
  Any Value;
};

// One entry of the save, for a developer to look at.
struct SaveOwn {
  using Any = SaveBuffer::Any;
  SaveOwn(std::string owner, std::string key, Any value);

  std::string Owner, Key;
  Any Value;
  std::string PeviewValue;
  SaveType Type;
};

// Everything the game remembers, under text keys. A value keeps its kind: what was written as a text doesn't read as a
// number. All of it is in memory; what changes goes to the file as the frame ends.
namespace SaveTool {
std::string GetString(std::string_view key, std::string_view defaultValue = "");
int32_t GetInt(std::string_view key, int32_t defaultValue = 0);
float GetFloat(std::string_view key, float defaultValue = 0);
float GetFloatWithin(std::string_view key, float defaultValue, float least, float most);  // a save may be a stranger's
void SetString(std::string_view key, std::string_view value);
void SetInt(std::string_view key, int32_t value);
void SetFloat(std::string_view key, float value);
bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();  // the preferences too: whoever was signed in is no longer
std::vector<std::string> GetKeys();
bool IsExists(std::string_view fileName);  // beside the save

void Save();           // the file gets what has changed, beside the next frames
Task<bool> Written();  // waits until it holds all that was changed so far; false when the disk refuses
bool WriteNow();       // the same without waiting for a frame: the game may be ended any moment
uint64_t Changes();    // grows with each
bool IsHeld();         // changes wait for others that belong to them

// What changes while one of these exists reaches the file together: a save that takes some frames is there whole or
// not at all.
class Together {
 public:
  Together();
  ~Together();
  Together(const Together&) = delete;
};

std::string GetSaveData();  // the whole save as text
// Takes such a text in place of the save; false, and nothing changes, when it isn't whole. The kept keys stay as they
// are on this device, also those that it doesn't have.
bool ApplySaveData(std::string_view data, std::span<const std::string_view> kept = {});
// The keys that belong to the device, not to the game that is played, and `more`. With PERMADEATH among these, whoever
// has died for good stays dead, whatever save comes.
std::vector<std::string_view> OfThisDevice(std::initializer_list<std::string_view> more);
void ReadAllSaveKeys(std::string_view path = "");  // lists them in the log
inline void ReadAllSave() {}

// --- what has been read since the last change of scene, sorted by key. It follows every write, deletion and import.
inline std::vector<SaveBuffer> SaveGameBuffers;
const SaveBuffer::Any* ReadBuffer(std::string_view key);  // for reading at once
void WriteBuffer(std::string_view key, SaveBuffer::Any value);
void UpdateBuffer(std::string_view key, SaveBuffer::Any value);  // only what is in it
void DeleteBuffer(std::string_view key);
void ClearSaveBuffer();

// --- upkeep (save_upkeep.cpp)
// Keys of characters that no longer exist are junk.
inline int32_t JunkFound = 0;  // by the last cleanup
inline bool Cleared = false;   // ... which has deleted them
void ClearLostUID();
void ClearingJunk();  // the same, a moment later, and told to the player
bool isFindingKey(std::string_view key);
void PreloadCharacters();
}  // namespace SaveTool
