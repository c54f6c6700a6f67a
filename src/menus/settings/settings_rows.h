#pragma once
#include <string>
#include <string_view>

#include "engine/ui/controls.h"

// What the settings of the menu and those within a game do alike.
namespace SettingsRows {
std::string Percent(float share);  // "70 %"
void Flip(bool& value);            // with the sound of a button
void ShowSwitch(bool on, const Ref<Image>& mark, const Ref<Label>& text, std::string_view onEnglish,
                std::string_view onThai, std::string_view offEnglish, std::string_view offThai);
void ShowEquipChoices(const Ref<Dropdown>& choices);
}  // namespace SettingsRows
