#pragma once
#include <string>
#include <vector>

#include "engine/pictures/picture.h"
#include "engine/ui/controls.h"
#include "hud/widgets/typewriter.h"

class ApplySaveData;
class SettingManager;

// The settings page of the menu. Each change acts at once and is kept when the player leaves the page, unless it is
// cancelled.
class GUIOptionMenu : public Component {
 public:
  Ref<Object> MainIDIcon, MainIDIcon2;
  Ref<ApplySaveData> SaveApplyer;
  Ref<SettingManager> SettingQuality;
  Ref<Label> SFXVolumeText, BGMVolumeText, GUISizeText, AutoPickText, BloodText, FXText, SnapText, PreviewText,
      ShaderText, SmoothText, FocusText, FPSValue;
  Ref<Slider> FPSSlider, BGMSlide, SFXSlide, GUISizeSlide, FocusSlide;
  float StartSFX = 1, StartBGM = 0.1f, StartGUISize = 1;  // where the player hasn't chosen yet
  std::vector<Picture> Flags;                             // English, Thai
  float SFXvol = 1, BGMvol = 0.1f, GUISize = 1;           // as they were loaded
  Ref<Image> Flag, JoyImage, SmoothImage;
  Ref<Image> BloodImage, FXImage, AutoPickImage, HapticImage, SnapImage, PreviewImage, ShaderImage;  // seen while on
  Ref<Dropdown> AutoEquipOptions, RPSelector, LanguageChoice;
  Ref<Button> SignInButton;
  Ref<Label> SignInText, SigninTipsText;
  Ref<Object> IconCloudSignedIn, IconCloudSignedOut, DownloadCloudButton, UploadCloudButton;

  void LoadSetting();
  void Apply(bool includedSlider);
  void SaveSetting(bool includeSlider);
  void Cancel();

  void ChangeLanguage();
  void ChooseLanguage(int row);  // 0 English, 1 Thai
  void FPSSelected();
  void applyFPS(float value);
  void OnChangeFocus();
  void EnableShader();
  void EnableSnap();
  void EnablePreview();
  void EnableAutoPick();
  void EnableFX();
  void EnableBlood();
  void EnableHaptic();
  void EnableSmoothGraphics();
  void OpenQualitySetting();
  void EquipOption(int type);
  void RefreshedEquipType();
  void RPSelect();
  void restartGame();
  void GetSaveFile();
  void Supporter();
  void RateMe();

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  void showSliders();
  void followSliders();
  void showSwitches();
  void showCloud();
  void typeTip();

  struct Before {  // what Cancel brings back
    bool blood = false, autoPick = false, effects = false;
    int autoEquip = 0, rp = 0, language = 0;
    float pictures = 0;
  } before;
  std::string targetText;  // the tip that is being typed
  Typewriter typewriter_;
};
