#include <algorithm>

#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/routine_helper.h"
#include "core/game_data.h"
#include "core/store/identifiers.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"

namespace {
// The ids that keys of characters tell and that no living character has.
std::vector<std::string> lostIds(const std::vector<std::string>& keys) {
  const std::string list = SaveTool::GetString("CHAR");
  // No list that can be read, but characters: then the list is what is lost. A whole one ends in a comma, also with
  // nobody left in it.
  if (!list.ends_with(',')) return {};
  const std::vector<std::string> living = Ext::ReadList(list);
  std::vector<std::string> lost = Ext::ReadList(SaveTool::GetString("PERMADEATH"));
  for (const std::string& key : keys) {
    const std::string id = key.substr(0, key.find('_'));
    if (SaveTool::isFindingKey(key) && !Ext::Has(living, id)) Ext::AddOnce(lost, id);
  }
  std::erase_if(lost, [](const std::string& id) { return !IsUniqueID(id); });
  return lost;
}

Routine clearLostUID() {
  Log::Info("Junk has <color=red>", SaveTool::JunkFound, "</color>");
  co_await EndOfFrame();
  if (Quorvel.gameData && SaveTool::JunkFound > 0 && !SaveTool::Cleared)
    Notice("Clearing junk in save file, Please wait...", "กำลังกวาดล้างขยะในไฟล์บันทึก โปรดรอ...",
           Quorvel.gameData->CleaningIcon, "clearJunk", 5);
  co_await Seconds(0.5f);
  SaveTool::ClearLostUID();
}
}  // namespace

namespace SaveTool {
bool isFindingKey(std::string_view key) {
  return Texts::Contains(key, "_MODE") || Texts::Contains(key, "_NAME") || Texts::Contains(key, "_TUTORIAL1");
}

void ClearLostUID() {
  Cleared = false;
  std::vector<std::string> keys = GetKeys(), lost = lostIds(keys);
  std::erase_if(keys, [&](const std::string& key) {
    return std::ranges::none_of(lost, [&](const std::string& id) { return BelongsTo(key, id); });
  });
  JunkFound = static_cast<int32_t>(keys.size());
  if (Quorvel.gameData && JunkFound > 0) {
    std::string count = Str("<color=red>", Numbers::Grouped(int64_t{JunkFound}), "</color>");
    Notice("Junk found " + count, "พบขยะ " + count, Quorvel.gameData->CleaningIcon, "cleared", 5);
  }
  for (const std::string& key : keys) DeleteKey(key);
  Cleared = true;
}

void ClearingJunk() { RoutineHelper::Instance.Run(clearLostUID()); }

// What the menu will ask about each living character.
void PreloadCharacters() {
  const std::vector<std::string> ended = Ext::ReadList(GetString("PERMADEATH"));
  for (const std::string& uid : Ext::ReadList(GetString("CHAR"))) {
    if (Ext::Has(ended, uid)) continue;
    for (const char* key : {"_APPEAR", "_NAME", "_PLAYERMAP"}) GetString(uid + key);
    for (const char* key : {"_AllInventory_INV_", "_AllEquip_INV_"}) GetString(uid + key + uid);
    GetString("StayingScene_" + uid);
    for (const char* key : {"GlobalInventory_GLOBAL1", "ACHIEVEMENTS"}) GetString(key);
    for (const char* key : {"_LEVEL", "_MODE", "_STR", "_AGI", "_INT", "_COMPLETED", "_JobIndex", "_JobClassIndex",
                            "_COMPLETED_SIMPLE", "_COMPLETED2"})
      GetInt(uid + key);
    for (const char* key : {"CHARINDEX", "LANGUAGE", "MC_LANGUAGE"}) GetInt(key);
    GetFloat(uid + "_TIME");
  }
}
}  // namespace SaveTool
