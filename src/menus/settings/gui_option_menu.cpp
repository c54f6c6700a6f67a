#include "menus/settings/gui_option_menu.h"

#include "core/ext/makers_page.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"
#include "hud/feedback/game_log.h"
#include "menus/settings/apply_save_data.h"
#include "menus/settings/setting_manager.h"
#include "menus/settings/settings.h"
#include "menus/settings/settings_rows.h"
#include "persistence/online/game_services.h"

DESCRIBE(GUIOptionMenu, Component) {
  FIELDS(MainIDIcon, MainIDIcon2, SaveApplyer, SettingQuality, LanguageChoice, SFXVolumeText, BGMVolumeText,
         GUISizeText, AutoPickText, BloodText, FXText, SnapText, PreviewText, ShaderText, SmoothText, JoyImage,
         SmoothImage, FocusText, FPSValue, FPSSlider, BGMSlide, SFXSlide, GUISizeSlide, FocusSlide, StartSFX, StartBGM,
         StartGUISize, Flags, Flag, BloodImage, FXImage, AutoPickImage, HapticImage, SnapImage, PreviewImage,
         ShaderImage, AutoEquipOptions, RPSelector, SignInButton, SignInText, SigninTipsText, IconCloudSignedIn,
         IconCloudSignedOut, DownloadCloudButton, UploadCloudButton)
  METHODS(ChooseLanguage, EnableSmoothGraphics, OpenQualitySetting, LoadSetting, Apply, SaveSetting, Cancel,
          ChangeLanguage, FPSSelected, OnChangeFocus, EnableShader, EnableSnap, EnablePreview, EnableAutoPick, EnableFX,
          EnableBlood, EnableHaptic, EquipOption, RefreshedEquipType, RPSelect, restartGame, GetSaveFile, Supporter,
          RateMe)
}

using SettingsRows::Flip;
using SettingsRows::Percent;
using SettingsRows::ShowSwitch;

// The menu has no other way to read what the player chose last time: this page runs once at the start, unseen.
void GUIOptionMenu::started() {
  if (SettingQuality) SettingQuality->RestoreOnce();
  object().Hide();
}

void GUIOptionMenu::enabled() {
  LoadSetting();
  targetText.clear();
}

// --- reading and writing

void GUIOptionMenu::LoadSetting() {
  Settings::Load({.SFX = StartSFX, .BGM = StartBGM, .GUISize = StartGUISize});
  SFXvol = Quorvel.SFXVolume;
  BGMvol = Quorvel.BGMVolume;
  GUISize = Quorvel.GUIScale;
  Quorvel.RP_Settings = SaveTool::GetInt("RP_Setting");
  if (RPSelector) RPSelector->Set(Quorvel.RP_Settings);
  Screen::SetInStep(Quorvel.RP_Settings == 0);
  before = {.blood = Quorvel.HasBlood,
            .autoPick = Quorvel.AutoPicking,
            .effects = Quorvel.HasFX,
            .autoEquip = Quorvel.SureBetterEquip,
            .rp = Quorvel.RP_Settings,
            .language = SaveTool::GetInt("LANGUAGE"),
            .pictures = Settings::PicturesPerSecond()};
  showSliders();
  RefreshedEquipType();
}

void GUIOptionMenu::showSliders() {
  if (BGMSlide) BGMSlide->Set(BGMvol);
  if (SFXSlide) SFXSlide->Set(SFXvol);
  if (GUISizeSlide) GUISizeSlide->Set(GUISize);
  if (FocusSlide) FocusSlide->Set(Quorvel.FocusSize);
  if (FPSSlider) FPSSlider->Set(before.pictures);
}

void GUIOptionMenu::Apply(bool includedSlider) {
  if (includedSlider) followSliders();
  Settings::SaveSwitches();
  if (RPSelector) {
    const bool changed = SaveTool::GetInt("RP_Setting", Quorvel.RP_Settings) != RPSelector->Value;
    SaveTool::SetInt("RP_Setting", RPSelector->Value);
    if (changed) Quorvel.RestartGame();
  }
  SaveSetting(includedSlider);
}

void GUIOptionMenu::SaveSetting(bool includeSlider) {
  if (includeSlider) Settings::SaveVolumes();
  SaveTool::SetInt("BLOOD", Quorvel.HasBlood);
  SaveTool::SetInt("AUTOPICK", Quorvel.AutoPicking);
  SaveTool::SetInt("FX", Quorvel.HasFX);
  SaveTool::SetInt("AUTOEQUIP", Quorvel.SureBetterEquip);
  Settings::SaveLanguage();
  if (FPSSlider) SaveTool::SetFloat("FPS_Setting_Slider", FPSSlider->Value);
}

void GUIOptionMenu::Cancel() {
  if (FPSSlider) FPSSlider->Set(before.pictures);
  Quorvel.AutoPicking = before.autoPick;
  Quorvel.HasBlood = before.blood;
  Quorvel.HasFX = before.effects;
  Quorvel.RP_Settings = before.rp;
  Quorvel.SureBetterEquip = before.autoEquip;
  Quorvel.Language = before.language > 0 ? GameLanguage::TH : GameLanguage::EN;
  Log::Info(IsEnglish() ? "Rest language to <color=#3dfc03>EN</color>" : "Language to <color=#3dfc03>TH</color>");
  GameLog::ClearLog();
  RefreshedEquipType();
}

// --- the controls

void GUIOptionMenu::ChangeLanguage() {
  SaveTool::SetInt("MC_LANGUAGE", 1);
  Quorvel.Language = IsEnglish() ? GameLanguage::TH : GameLanguage::EN;
  Log::Info("Change Language to <color=yellow>", NameOf(Quorvel.Language), "</color>");
  Quorvel.PlayButtonSound();
  RefreshedEquipType();
}

void GUIOptionMenu::ChooseLanguage(int row) {
  if ((row == 0) != IsEnglish()) ChangeLanguage();
}

void GUIOptionMenu::RefreshedEquipType() { SettingsRows::ShowEquipChoices(AutoEquipOptions); }
void GUIOptionMenu::EquipOption(int type) { Quorvel.SureBetterEquip = type; }

void GUIOptionMenu::applyFPS(float value) { Settings::ChoosePicturesPerSecond(value); }
void GUIOptionMenu::FPSSelected() {
  if (FPSSlider) applyFPS(FPSSlider->Value);
}
void GUIOptionMenu::OnChangeFocus() {
  if (FocusSlide) Quorvel.FocusSize = FocusSlide->Value;
}

void GUIOptionMenu::EnableSnap() { Flip(Quorvel.SnapPlant); }
void GUIOptionMenu::EnablePreview() { Flip(Quorvel.CharacterPreview); }
void GUIOptionMenu::EnableAutoPick() { Flip(Quorvel.AutoPicking); }
void GUIOptionMenu::EnableFX() { Flip(Quorvel.HasFX); }
void GUIOptionMenu::EnableBlood() { Flip(Quorvel.HasBlood); }

void GUIOptionMenu::EnableHaptic() {
  Flip(Quorvel.HasHaptic);
  SaveTool::SetInt("HAPTIC", Quorvel.HasHaptic);
  if (Quorvel.HasHaptic) Quorvel.Haptic(2);
}

void GUIOptionMenu::EnableShader() {
  Flip(Quorvel.AdvancedShader);
  if (Quorvel.AdvancedShader)
    Quorvel.WarningBadge(Tr("Advanced Shader in Sprite Renderer,can cause your device to low performances",
                            "การปรับ Shader ขั้นสูง\nอาจทำให้เครื่องของท่านกระตุกได้\nหากเครื่องของท่านไม่แรงพอ"),
                         10);
  else
    Quorvel.WarningBadge(Tr("Simple Render Shader\nwill optimized to higher performance",
                            "Shader แบบบ้านๆ กากๆ\nจะทำให้ต้นไม้ไม่พริ้วไหว\nแต่จะประหยัดเครื่องมากขึ้น"),
                         10);
}

void GUIOptionMenu::EnableSmoothGraphics() { Quorvel.PlayButtonSound(); }

void GUIOptionMenu::OpenQualitySetting() {
  Quorvel.PlayButtonSound();
  if (SettingQuality) SettingQuality->object().Show();
}

void GUIOptionMenu::RPSelect() {
  if (RPSelector) Quorvel.RP_Settings = before.rp = RPSelector->Value;
}

void GUIOptionMenu::restartGame() { Device::Restart(); }

void GUIOptionMenu::GetSaveFile() {
  if (SaveApplyer) SaveApplyer->object().Show();
  Quorvel.PlayButtonSound();
}

void GUIOptionMenu::Supporter() {
  Quorvel.PlayButtonSound();
  Quorvel.IsInternetWarning = 0;
  if (Quorvel.IsInternetReached()) OpenMakersPage("/Quorvel/invite.php");
}

void GUIOptionMenu::RateMe() {
  Quorvel.PlayButtonSound();
  if (Quorvel.gameData) Quorvel.gameData->RateThisGame();
}

// --- each frame

void GUIOptionMenu::frame() {
  Quorvel.TellConnection();
  followSliders();
  showSwitches();
  showCloud();
  typeTip();
}

// A slider that moves is heard and seen at once.
void GUIOptionMenu::followSliders() {
  if (SFXSlide) Quorvel.SFXVolume = SFXSlide->Value;
  if (BGMSlide) Quorvel.BGMVolume = BGMSlide->Value;
  if (GUISizeSlide) Quorvel.GUIScale = GUISizeSlide->Value;
  SetText(SFXVolumeText, Str(Tr("SFX Volume : ", "ระดับเสียงเอฟเฟ็ก : "), Percent(Quorvel.SFXVolume)));
  SetText(BGMVolumeText, Str(Tr("Music Volume : ", "ระดับเสียง เพลง : "), Percent(Quorvel.BGMVolume)));
  SetText(GUISizeText, Str(Tr("GUI Size : ", "ขนาด GUI : "), Percent(Quorvel.GUIScale)));
  if (FPSSlider) SetText(FPSValue, Str("FPS", Numbers::ToInt(FPSSlider->Value * 120)));
  if (FocusSlide) SetText(FocusText, Str(FocusSlide->Value * 100, "%"));
}

void GUIOptionMenu::showSwitches() {
  if (LanguageChoice) LanguageChoice->Set(IsEnglish() ? 0 : 1);
  if (Flag && Flags.size() >= 2) Flag->Shown = Flags[IsEnglish() ? 0 : 1];
  ShowSwitch(Quorvel.HasHaptic, HapticImage, {}, "", "", "", "");
  ShowSwitch(Quorvel.AutoPicking, AutoPickImage, AutoPickText, "Auto Picks", "เก็บของอัตโนมัติ", "Manual Picks",
             "ไม่เก็บของอัตโนมัติ");
  ShowSwitch(Quorvel.HasBlood, BloodImage, BloodText, "Show Blood", "แสดงเลือด", "Hide Blood", "ไม่แสดงเลือด");
  ShowSwitch(Quorvel.HasFX, FXImage, FXText, "Show Effects", "แสดง Effects", "Hide Effects", "ไม่แสดง Effects");
  ShowSwitch(Quorvel.SnapPlant, SnapImage, SnapText, "Snap Plant", "ขุดระเบียบ", "Unsnap Plant", "ขุดอิสระ");
  ShowSwitch(Quorvel.CharacterPreview, PreviewImage, PreviewText, "Preview Character", "แสดงตัวอย่าง",
             "Unpreview Character", "ไม่แสดงตัวอย่าง");
  ShowSwitch(Quorvel.AdvancedShader, ShaderImage, ShaderText, "Advanced Shader", "Shader ขั้นสูง", "Simple Shader",
             "Shader บ้านๆ");
}

void GUIOptionMenu::showCloud() {
  if (SignInButton) SignInButton->Usable = Quorvel.Services && Quorvel.IsInternetReached();
  if (!Quorvel.Services) return;
  const bool signedIn = Quorvel.Services->IsSignedIn;
  Show(DownloadCloudButton, signedIn);
  Show(UploadCloudButton, signedIn);
  Show(MainIDIcon, signedIn && Quorvel.Services->CloudState == 0);
  Show(MainIDIcon2, signedIn && Quorvel.Services->CloudState == 1);
  Show(IconCloudSignedIn, signedIn);
  Show(IconCloudSignedOut, !signedIn);
  SetText(SignInText, signedIn ? Tr("Sign out", "ออกจากระบบ") : Tr("Sign In", "เข้าสู่ระบบ"));
}

// The tip about the cloud types itself, and begins anew when it changes.
void GUIOptionMenu::typeTip() {
  constexpr float kLetter = 0.01f;
  if (!SigninTipsText || !Quorvel.Services) return;
  const std::string tip =
      Quorvel.Services->IsSignedIn
          ? Tr("You can sync save with multiple devices\nBut Save/Load speed will depending on Internet",
               "คุณสามารถแบ่งปัน \"บันทึกเกม\" ระหว่างกันได้หลายเครื่อง\nแต่เกมอาจ \"ช้าลง\" ตามความเร็ว Internet")
          : Tr("You are not signed in", "คุณยังไม่ได้เข้าสู่ระบบ");
  if (tip != targetText) typewriter_.Begin(*SigninTipsText, targetText = tip);
  typewriter_.Step(*SigninTipsText, Clock::FrameTime(), kLetter);
}
