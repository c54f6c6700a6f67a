#include "menus/settings/settings.h"

#include <algorithm>

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/time/clock.h"

namespace {
struct Switch {
  const char* key;
  bool Facade::*value;
  bool usual;
};
constexpr Switch kSwitches[] = {
    {"AUTOPICK", &Facade::AutoPicking, true},
    {"BLOOD", &Facade::HasBlood, false},
    {"FX", &Facade::HasFX, true},
    {"SNAP", &Facade::SnapPlant, true},
    {"CP", &Facade::CharacterPreview, true},
    {"AS", &Facade::AdvancedShader, true},
    {"HAPTIC", &Facade::HasHaptic, false},
};

struct Amount {
  const char* key;
  float Facade::*value;
};
constexpr Amount kVolumes[] = {
    {"SFX_V", &Facade::SFXVolume}, {"BGM_V", &Facade::BGMVolume}, {"GUI_Size", &Facade::GUIScale}};

void loadAmounts(float usualSFX, float usualBGM) {
  Quorvel.SFXVolume = SaveTool::GetFloatWithin("SFX_V", usualSFX, 0, 1);
  Quorvel.BGMVolume = SaveTool::GetFloatWithin("BGM_V", usualBGM, 0, 1);
  Quorvel.FocusSize = SaveTool::GetFloatWithin("GUI_Focus", 0.5f, 0, 1);
  Quorvel.ZCamera = SaveTool::GetFloatWithin("SIZE_Z", Quorvel.ZCamera, -30, -5);
  Quorvel.SureBetterEquip = std::clamp(SaveTool::GetInt("AUTOEQUIP"), 0, 2);
}
}  // namespace

void Settings::LoadLanguage() {
  const bool thai = SaveTool::GetInt("LANGUAGE", Device::IsThai()) > 0;
  Quorvel.Language = thai ? GameLanguage::TH : GameLanguage::EN;
  SaveTool::SetInt("LANGUAGE", thai);
  const std::string& forThisRun = App::Options().language;
  if (!forThisRun.empty()) Quorvel.Language = forThisRun == "EN" ? GameLanguage::EN : GameLanguage::TH;
}

void Settings::Load(const Start& start) {
  for (const Switch& s : kSwitches) Quorvel.*s.value = SaveTool::GetInt(s.key, s.usual) > 0;
  Quorvel.GUIScale = SaveTool::GetFloatWithin("GUI_Size", start.GUISize, 0.5f, 2);
  loadAmounts(start.SFX, start.BGM);
  LoadLanguage();
  ChoosePicturesPerSecond(PicturesPerSecond());
}

void Settings::LoadInGame() {
  for (const Switch& s : kSwitches)
    if (s.value == &Facade::HasFX || s.value == &Facade::HasBlood || s.value == &Facade::AutoPicking)
      Quorvel.*s.value = SaveTool::GetInt(s.key, s.usual) > 0;
  Quorvel.AutoSave = SaveTool::GetInt("AUTOSAVE", 1) > 0;
  loadAmounts(Quorvel.SFXVolume, Quorvel.BGMVolume);
}

void Settings::SaveInGame() {
  SaveVolumes();
  for (const Switch& s : kSwitches)
    if (s.value != &Facade::AdvancedShader) SaveTool::SetInt(s.key, Quorvel.*s.value);
  SaveTool::SetInt("AUTOSAVE", Quorvel.AutoSave);
  SaveTool::SetFloat("SIZE_Z", Quorvel.ZCamera);
  SaveTool::SetFloat("GUI_Focus", Quorvel.FocusSize);
  SaveTool::SetInt("AUTOEQUIP", Quorvel.SureBetterEquip);
}

void Settings::SaveVolumes() {
  for (const Amount& a : kVolumes) SaveTool::SetFloat(a.key, Quorvel.*a.value);
}

void Settings::SaveSwitches() {
  for (const Switch& s : kSwitches) SaveTool::SetInt(s.key, Quorvel.*s.value);
  SaveTool::SetFloat("GUI_Focus", Quorvel.FocusSize);
  SaveTool::SetInt("AUTOEQUIP", Quorvel.SureBetterEquip);
}

void Settings::SaveLanguage() { SaveTool::SetInt("LANGUAGE", Quorvel.Language != GameLanguage::EN); }

void Settings::ChoosePicturesPerSecond(float share) {
  Clock::SetPicturesPerSecond(Numbers::ToInt(share * 120));  // 0: no limit
}

float Settings::PicturesPerSecond() {
  constexpr int kSmallDevice = 1024;  // megabytes
  constexpr float kSlidersStart = 0.25f;
  if (SaveTool::HasKey("FPS_Setting_Slider")) {
    const float share = SaveTool::GetFloatWithin("FPS_Setting_Slider", 0.5f, 0, 1);
    return share == 0 ? 0 : std::max(share, kSlidersStart);
  }
  if (Device::MemoryMegabytes() >= kSmallDevice) return 0.5f;
  Log::Info("On Low memories device!");
  return 0;
}
