#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Everything the game remembers, under text keys. A value keeps its kind: what was written as a text doesn't read as a
// number.
namespace SaveTool {
std::string GetString(std::string_view key, std::string_view defaultValue = "");
int32_t GetInt(std::string_view key, int32_t defaultValue = 0);
float GetFloat(std::string_view key, float defaultValue = 0);
void SetString(std::string_view key, std::string_view value);
void SetInt(std::string_view key, int32_t value);
void SetFloat(std::string_view key, float value);
bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();
std::vector<std::string> GetKeys();
void Save();

std::string GetSaveData();                  // the whole save as text...
bool ApplySaveData(std::string_view data);  // ... and back; bad text changes nothing
void ClearSaveBuffer();
}  // namespace SaveTool
