#include "menus/settings/setting_manager.h"

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/drawing/camera.h"

RECORD(QualityStruct) { FIELDS(EngText, Text, Index) }
RECORD(ScreenSizeStruct) { FIELDS(Text, Index, SceenSize) }
DESCRIBE(SettingManager, Component) {
  FIELDS(ResolutionDropdown, QualityDropdown, ToggleFullScreen, Qualitys, SceensSize, ScreenMode,
         ScreenSizeIndexOnStart, ScreenQualityOnStart)
  METHODS(SetQuality, SetResolution, SetFullScreen, ApplyButton, Cancel, LoadStartQuality, ShowPresent,
          SetDropdownQuality, SetDropdownScreenSize)
}

// A row that the table doesn't have gives the usual one.
template <class Row>
static int chooseRow(const std::vector<Row>& table, int row, int usual, Row& chosen) {
  if (table.empty()) return 0;
  if (row < 0 || row >= std::ssize(table)) row = std::clamp(usual, 0, static_cast<int>(table.size()) - 1);
  chosen = table[static_cast<size_t>(row)];
  return row;
}

void SettingManager::SetQuality(int quality) {
  indexQuality = chooseRow(Qualitys, quality, ScreenQualityOnStart, currentQuality);
}

void SettingManager::SetResolution(int size) {
  indexScreenSize = chooseRow(SceensSize, size, ScreenSizeIndexOnStart, currentScreenSize);
}

void SettingManager::SetFullScreen() {
  if (ToggleFullScreen) currentFullScreen = ToggleFullScreen->IsOn;
  Quorvel.PlayButtonSound();
}

void SettingManager::ApplyButton() {
  Quorvel.PlayButtonSound();
  applySettings();
  saveSettings();
  object().Hide();
}

void SettingManager::applySettings() const {
  const bool staysMaximized = Screen::IsMaximized() && !Screen::IsFullScreen() && indexScreenSize == presentSize();
  Screen::SetQuality(indexQuality);
  Screen::SetFullScreen(currentFullScreen);
  if (staysMaximized) return;
  Screen::SetSize(Numbers::ToInt(currentScreenSize.SceenSize.x), Numbers::ToInt(currentScreenSize.SceenSize.y));
}

void SettingManager::saveSettings() const {
  SaveTool::SetInt("Index_Quality", indexQuality);
  SaveTool::SetInt("Index_SceensSize", indexScreenSize);
  SaveTool::SetInt("Index_ScreenMode", currentFullScreen);
}

void SettingManager::LoadStartQuality() {
  SetQuality(SaveTool::GetInt("Index_Quality", ScreenQualityOnStart));
  SetResolution(SaveTool::GetInt("Index_SceensSize", ScreenSizeIndexOnStart));
  currentFullScreen = SaveTool::GetInt("Index_ScreenMode", 1) > 0;
  showChoices();
  applySettings();
}

// The window may have been given its size at the start, or by hand.
int SettingManager::presentSize() const {
  const auto nearest = std::ranges::min_element(
      SceensSize, {}, [](const ScreenSizeStruct& row) { return Distance(row.SceenSize, Screen::WindowSize()); });
  return static_cast<int>(nearest - SceensSize.begin());
}

void SettingManager::ShowPresent() {
  SetDropdownQuality();
  SetDropdownScreenSize();
  currentFullScreen = Screen::IsFullScreen();
  SetQuality(SaveTool::GetInt("Index_Quality", ScreenQualityOnStart));
  SetResolution(currentFullScreen ? SaveTool::GetInt("Index_SceensSize", ScreenSizeIndexOnStart) : presentSize());
  showChoices();
}

void SettingManager::showChoices() const {
  if (QualityDropdown) QualityDropdown->Set(indexQuality);
  if (ResolutionDropdown) ResolutionDropdown->Set(indexScreenSize);
  if (ToggleFullScreen) ToggleFullScreen->Set(currentFullScreen);
}

void SettingManager::RestoreOnce() {
  static bool isRestored = false;
  if (std::exchange(isRestored, true) || !SaveTool::HasKey("Index_SceensSize")) return;
  SetDropdownQuality();
  SetDropdownScreenSize();
  LoadStartQuality();
}

void SettingManager::SetDropdownQuality() {
  std::vector<std::string> captions;
  for (const QualityStruct& row : Qualitys) captions.push_back(Tr(row.EngText, row.Text));
  if (QualityDropdown) QualityDropdown->SetOptions(captions);
}

void SettingManager::SetDropdownScreenSize() {
  std::vector<std::string> captions;
  for (const ScreenSizeStruct& row : SceensSize) captions.push_back(row.Text);
  if (ResolutionDropdown) ResolutionDropdown->SetOptions(captions);
}
