#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls.h"

struct QualityStruct {
  std::string EngText, Text;
  int Index = 0;
};

struct ScreenSizeStruct {
  std::string Text;
  int Index = 0;
  Vec2 SceenSize;
};

// The panel for quality, screen size and full screen. Nothing acts before Apply.
class SettingManager : public Component {
 public:
  Ref<Dropdown> ResolutionDropdown, QualityDropdown;
  Ref<Toggle> ToggleFullScreen;
  std::vector<QualityStruct> Qualitys;  // a row's place is its level
  std::vector<ScreenSizeStruct> SceensSize;
  bool ScreenMode = false;
  int ScreenSizeIndexOnStart = 10, ScreenQualityOnStart = 3;  // until the player has chosen
  QualityStruct currentQuality;
  ScreenSizeStruct currentScreenSize;
  bool currentFullScreen = false;
  int indexQuality = 0, indexScreenSize = 0;

  void SetQuality(int quality);
  void SetResolution(int size);
  void SetFullScreen();
  void ApplyButton();
  void Cancel() { object().Hide(); }
  void LoadStartQuality();
  void ShowPresent();  // without changing anything
  void SetDropdownQuality();
  void SetDropdownScreenSize();
  void RestoreOnce();  // what was chosen in an earlier run

 private:
  int presentSize() const;  // the row that comes nearest to it
  void showChoices() const;
  void applySettings() const;
  void saveSettings() const;
};
