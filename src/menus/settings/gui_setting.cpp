#include "menus/settings/gui_setting.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/gui_tool_tip.h"
#include "menus/settings/settings.h"
#include "menus/settings/settings_rows.h"
#include "persistence/online/game_services.h"
#include "skills/skill_data.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/side_scroll_camera.h"

DESCRIBE(GUISetting, Component) {
  FIELDS(FocusValue, SigninedIDText, IconBlood, IconEffect, IconAutoPick, IconHaptic, IconSnap, IconPreview, IconSR,
         AutoEquipOptions, SFXHanndle, BGMHanddle, ZoomHanndle, SizeHanddle, ButtonPick, ButtonBlood, ButtonEffect,
         LanguageFlag, Language, LanguageChoice)
  FIELDS(BGMVolume, SFXVolume, ZoomCamera, GUISize, FocusSlide, TextBlood, TextEffect, TextAutoPick, TextGUISize,
         TextSR, TextHaptic, TextSnap, TextPreview, TextBGM, TextSFX, TextZoomCamera, ButtonSave, SavingObj, SettingObj,
         ConsoleObj, UploaderIcon)
  METHODS(DoneBT, done, BackToMainMenuBT, backToMainMenu, DirectSaveGameBT, directSaveGame, OpenIngameConsole,
          BackSetting, AskToResetJob, RateMe, SignIn, UploadSaveToCloud, servicesStillWorking)
  METHODS(ChangeLanguage, ChooseLanguage, ChangeEquipOption, AutoEquip, EnableAutoPick, EnableEffect, EnableBlood,
          EnableSnap, EnableHaptic, EnableSR, PreviewingToggle, OnChangeFocus, OnChangeGUISize, OnChangedZoom)
}

using SettingsRows::Flip;
using SettingsRows::Percent;
using SettingsRows::ShowSwitch;

// --- reading and writing

void GUISetting::enabled() {
  Show(ButtonSave);
  Show(SavingObj, false);
  loadSetting();
  BackSetting(false);
}

void GUISetting::disabled() {
  applySaveSetting();
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
}

void GUISetting::loadSetting() {
  Settings::LoadInGame();
  CurrentLanguage = SaveTool::GetInt("LANGUAGE", !IsEnglish()) > 0;
  if (BGMVolume) BGMVolume->Set(Quorvel.BGMVolume);
  if (SFXVolume) SFXVolume->Set(Quorvel.SFXVolume);
  if (ZoomCamera) ZoomCamera->Set(Quorvel.ZCamera);
  if (GUISize) GUISize->Set(Quorvel.GUIScale);
  if (FocusSlide) FocusSlide->Set(Quorvel.FocusSize);
  updateEquipOption();
}

void GUISetting::applySaveSetting() {
  followSliders();
  Settings::SaveInGame();
  SaveTool::SetInt("LANGUAGE", CurrentLanguage);
}

// --- ways out

void GUISetting::DoneBT() {
  done();
  Quorvel.PlayButtonSound();
}

void GUISetting::done() { object().Hide(); }

void GUISetting::BackToMainMenuBT() {
  backToMainMenu();
  Quorvel.PlayButtonSound();
}

void GUISetting::backToMainMenu() {
  object().Hide();
  if (Quorvel.HUD) Quorvel.HUD->BackToMainMenu();
}

Routine GUISetting::savingNow() {
  Notice("Please wait", "โปรดรอ...", GameIcon(&GameData::SaveIcon), "savings", 2, false);
  co_await Seconds(0.05f);
  Show(ButtonSave, false);
  Show(SavingObj);
  Quorvel.PlayButtonSound();
  directSaveGame();
  Show(SavingObj, false);
  Log::Info("Direct <color=#3dfc03>Save</color> Game!!!");
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->DisableToolTip();
  done();
}

void GUISetting::directSaveGame() {
  if (Quorvel.playerManager) Quorvel.playerManager->SaveGame();
}

void GUISetting::AskToResetJob() {
  if (!Quorvel.Player() || Quorvel.Player()->Status.JobIndex == 0) {
    Notice("You have no job yet", "ยังไม่มีอาชีพเลย", GameIcon(&GameData::WarningIcon), "nojob");
    return Quorvel.PlayErrorSound();
  }
  done();
  std::string question = Tr("Give up your job? Its level and all its skills are gone for good.",
                            "จะลาออกจากอาชีพนี้ไหม ระดับอาชีพและทักษะทั้งหมดจะหายไปเลยนะ");
  const CharacterStatus& status = Quorvel.Player()->Status;
  const auto isMaster = [&](JobsName job) {
    return status.JobIndex == static_cast<int>(job) && status.JobClassIndex == 2;
  };
  if (isMaster(JobsName::Merchant))
    question +=
        Tr(" Stakes at the exchange wait until you trade there again.", " เงินในกระดานลงทุนจะรอจนกว่าจะได้กลับไปลงทุนอีก");
  if (isMaster(JobsName::Farmer) && Quorvel.playerManager->IsReached("skillfield"))
    question +=
        Tr(" All on your secret field waits until you are a Magnate again.", " ของในทุ่งลับจะรอจนกว่าจะได้เป็นนายหัวอีก");
  Quorvel.Asking(
      question, [] { Quorvel.gameData->ResetJob(); }, Tr("Give it up", "ลาออก"), *Color::Parse("#d54848"), {},
      Tr("Keep it", "ทำต่อ"), *Color::Parse("#60c268"), {}, "", {}, GameIcon(&GameData::WarningIcon));
}

void GUISetting::OpenIngameConsole() {
  Quorvel.PlayButtonSound();
  Show(SettingObj, false);
  Show(ConsoleObj);
}

void GUISetting::BackSetting(bool sfx) {
  if (SettingObj && ConsoleObj) {
    SettingObj->Show();
    ConsoleObj->Hide();
  }
  if (sfx) Quorvel.PlayButtonSound();
}

void GUISetting::RateMe() {
  Quorvel.PlayButtonSound();
  if (Quorvel.gameData) Quorvel.gameData->RateThisGame();
}

// --- the cloud

void GUISetting::SignIn() {
  const auto turn = [] {
    if (Quorvel.Services) Quorvel.Services->Run(Quorvel.Services->SigningIn());
  };
  if (Quorvel.Services && Quorvel.Services->IsSignedIn) return turn();  // asks whether to sign out
  if (Quorvel.HUD && Quorvel.HUD->PopUp)
    Quorvel.HUD->PopUp->Asking(Tr("Do you want to Sign in to Cloud?", "คุณต้องการเข้าสู้ระบบ Cloud หรือไม่"), turn);
  Quorvel.PlayButtonSound();
}

void GUISetting::UploadSaveToCloud() {
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp || !Quorvel.Services || !Quorvel.Services->IsSignedIn) return;
  Quorvel.PlayButtonSound();
  Quorvel.HUD->PopUp->Asking(
      Tr("Do you want publish your currently Save to the Cloud?", "คุณต้องการเผยแพร่ บันทึกเกม ของเครื่องนี้ไปที่ Cloud?"),
      [] {
        Quorvel.PlayButtonSound();
        if (Quorvel.playerManager) Quorvel.playerManager->SaveGameToCloud();
      },
      showCloudTips);
}

void GUISetting::showCloudTips() {
  if (!Quorvel.playerManager) return;
  Quorvel.JustTellDialog(
      Tr("Publish save to cloud before quit, will make others with same User can use that save!",
         "การเผยแพร่บันทึกเกม ไปที่ cloud ทุกครั้งก่อนปิดเกม จะทำให้เครื่องที่ใช้ User เดียวกัน สามารถรับบันทึกเกมนั้นไปใช้ได้"),
      Tr("How to use Cloud!", "การใช้ Cloud!"), Quorvel.PlayerUID() + "_menucloudtips", 1);
}

void GUISetting::servicesStillWorking() { Quorvel.PlayErrorSound(); }

// --- the controls

// The place and its doors were named when the player came.
static void namePlacesAgain() {
  if (const Ref<LevelConfig> place = Quorvel.SceneConfig) place->LevelName = Quorvel.GetLevelName(place->SceneName);
  for (const Ref<TeleportOnPress>& door : Find::AllWithHidden<TeleportOnPress>()) door->NameAgain();
}

void GUISetting::ChangeLanguage() {
  Quorvel.PlayButtonSound();
  Quorvel.Language = IsEnglish() ? GameLanguage::TH : GameLanguage::EN;
  CurrentLanguage = !IsEnglish();
  SaveTool::SetInt("LANGUAGE", CurrentLanguage);
  updateEquipOption();
  SaveTool::SetInt("MC_LANGUAGE", 1);
  namePlacesAgain();
}

void GUISetting::ChooseLanguage(int row) {
  if ((row == 0) != IsEnglish()) ChangeLanguage();
}

void GUISetting::ChangeEquipOption(int type) {
  Quorvel.SureBetterEquip = type;
  SaveTool::SetInt("AUTOEQUIP", type);
}

void GUISetting::AutoEquip() { Quorvel.SureBetterEquip = 2; }
void GUISetting::updateEquipOption() { SettingsRows::ShowEquipChoices(AutoEquipOptions); }

void GUISetting::addEquipOption(const std::string& option) {
  if (AutoEquipOptions) AutoEquipOptions->Options.push_back(option);
}

void GUISetting::EnableAutoPick() { Flip(Quorvel.AutoPicking); }
void GUISetting::EnableEffect() { Flip(Quorvel.HasFX); }
void GUISetting::EnableBlood() { Flip(Quorvel.HasBlood); }
void GUISetting::EnableSnap() { Flip(Quorvel.SnapPlant); }
void GUISetting::EnableSR() { Quorvel.PlayButtonSound(); }
void GUISetting::PreviewingToggle() { Quorvel.CharacterPreview = !Quorvel.CharacterPreview; }

void GUISetting::EnableHaptic() {
  Flip(Quorvel.HasHaptic);
  if (Quorvel.HasHaptic) Quorvel.Haptic(2);
}

void GUISetting::OnChangeFocus() {
  if (FocusSlide) Quorvel.FocusSize = FocusSlide->Value;
}

void GUISetting::OnChangeGUISize() {
  if (GUISize) Quorvel.GUIScale = GUISize->Value = Numbers::FloatOr0(Numbers::Fixed(GUISize->Value, 1));
}

void GUISetting::OnChangedZoom() {
  if (ZoomCamera) Quorvel.ZCamera = ZoomCamera->Value;
  if (const Ref<SideScrollCamera> camera = Facade::FindSSCamera())
    camera->CameraOffset.z = camera->PlayingOffset.z = Quorvel.ZCamera;
}

// --- each frame

void GUISetting::frame() {
  constexpr float kUsualDistance = 15;
  Quorvel.TellConnection();
  if (SigninedIDText && Quorvel.Services) SigninedIDText->Set(Quorvel.Services->PlayerID);
  showSwitches();
  followSliders();
  SetText(TextBGM, Tr("Music Volume ", "ระดับเสียงเพลง ") + Percent(Quorvel.BGMVolume));
  SetText(TextSFX, Tr("SFX Volume ", "ระดับเสียงเอฟเฟก ") + Percent(Quorvel.SFXVolume));
  SetText(TextZoomCamera,
          Str(Tr("Camera Distance ", "ระยะกล้อง "), Numbers::RoundEven(Quorvel.ZCamera + kUsualDistance)));
  SetText(TextGUISize, Tr("GUI Size ", "ขนาดปุ่ม GUI ") + Percent(Quorvel.GUIScale));
}

void GUISetting::lateFrame() { SetText(FocusValue, Numbers::Percent(Quorvel.FocusSize, 0)); }

void GUISetting::followSliders() {
  if (BGMVolume) Quorvel.BGMVolume = BGMVolume->Value;
  if (SFXVolume) Quorvel.SFXVolume = SFXVolume->Value;
  if (ZoomCamera) Quorvel.ZCamera = ZoomCamera->Value;
}

void GUISetting::showSwitches() {
  if (LanguageChoice) LanguageChoice->Set(IsEnglish() ? 0 : 1);
  if (Language && CurrentLanguage < std::ssize(LanguageFlag))
    Language->Shown = LanguageFlag[static_cast<size_t>(CurrentLanguage)];
  ShowSwitch(Quorvel.HasBlood, IconBlood, TextBlood, "Show Blood", "แสดงเลือด", "Hide Blood", "ไม่แสดงเลือด");
  ShowSwitch(Quorvel.AutoPicking, IconAutoPick, TextAutoPick, "Auto Pick Items", "เก็บของอัตโนมัติ", "Manual Pick Items",
             "ไม่เก็บของอัตโนมัติ");
  ShowSwitch(Quorvel.HasFX, IconEffect, TextEffect, "Show Effects", "แสดง Effects", "Hide Effects", "ไม่แสดง Effects");
  ShowSwitch(Quorvel.HasHaptic, IconHaptic, TextHaptic, "Haptic", "สั่น", "No Haptic", "ไม่สั่น");
  ShowSwitch(Quorvel.SnapPlant, IconSnap, TextSnap, "Snap Plant", "ขุด-ระเบียบ", "Unsnap Plant", "ขุด-อิสระ");
  ShowSwitch(Quorvel.CharacterPreview, IconPreview, TextPreview, "Preview", "แสดงตัวอย่าง", "Unpreview", "ไม่แสดงตัวอย่าง");
}
