#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls.h"

// The settings within a game, and what else belongs to a pause: saving now, the cloud, the way back to the menu, and a
// second view for codes. Each change acts at once; all are kept when the panel is hidden, whatever hides it.
class GUISetting : public Component {
 public:
  Ref<Label> FocusValue;
  Ref<TextField> SigninedIDText;
  Ref<Image> IconBlood, IconEffect, IconAutoPick, IconHaptic, IconSnap, IconPreview, IconSR;  // seen while on
  Ref<Dropdown> LanguageChoice, AutoEquipOptions;
  Ref<UiRect> SFXHanndle, BGMHanddle, ZoomHanndle, SizeHanddle, ButtonPick, ButtonBlood, ButtonEffect;
  std::vector<Picture> LanguageFlag;  // English, Thai
  Ref<Image> Language;
  Ref<Slider> BGMVolume, SFXVolume, ZoomCamera, GUISize, FocusSlide;
  Ref<Label> TextBlood, TextEffect, TextAutoPick, TextGUISize, TextSR, TextHaptic, TextSnap, TextPreview, TextBGM,
      TextSFX, TextZoomCamera;
  int CurrentLanguage = 0;  // 0 English, 1 Thai
  Ref<Object> ButtonSave, SavingObj, SettingObj, ConsoleObj, UploaderIcon;

  void loadSetting();
  void applySaveSetting();

  // --- ways out
  void DoneBT();
  void done();
  void BackToMainMenuBT();
  void backToMainMenu();
  void DirectSaveGameBT() { Run(savingNow()); }
  void directSaveGame();
  void OpenIngameConsole();
  void AskToResetJob();
  void BackSetting(bool sfx);
  void RateMe();

  // --- the cloud
  void SignIn();
  void UploadSaveToCloud();
  static void showCloudTips();
  void servicesStillWorking();

  // --- the controls
  void ChangeLanguage();
  void ChooseLanguage(int row);  // 0 English, 1 Thai
  void ChangeEquipOption(int type);
  void AutoEquip();
  void updateEquipOption();
  void addEquipOption(const std::string& option);
  void EnableAutoPick();
  void EnableEffect();
  void EnableBlood();
  void EnableSnap();
  void EnableHaptic();
  void EnableSR();
  void PreviewingToggle();
  void OnChangeFocus();
  void OnChangeGUISize();
  void OnChangedZoom();

  void enabled() override;
  void frame() override;
  void lateFrame() override;
  void disabled() override;
  void appQuitting() override { applySaveSetting(); }

 private:
  Routine savingNow();
  void followSliders();
  void showSwitches();
};
