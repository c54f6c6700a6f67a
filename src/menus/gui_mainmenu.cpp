#include "menus/gui_mainmenu.h"

#include <imgui.h>

#include <algorithm>

#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/ext/makers_page.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/sound/audio_manager.h"
#include "core/store/save_tool.h"
#include "devtools/read_outs/console.h"
#include "engine/app.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/particles.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphics.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/screens/gui_detail.h"
#include "menus/characters/frame_drawing.h"
#include "menus/characters/gui_character_start.h"
#include "menus/settings/apply_save_data.h"
#include "persistence/online/game_services.h"
#include "quests/achievements/achievement_system.h"
#include "quests/tutorials/shortcut_tutorials.h"
#include "skills/skill_manager.h"

DESCRIBE(GUIMainmenu, MenuFeed) {
  FIELDS(Rater, StartButton, FirstCreateButton, StoreProfile, ExitAskingPopup, AskingPopup, Page, PointerInCanvas,
         CloudIcon, MainIDIcon, MainIDIcon2, SaveGamePathText, CreateStarter, ApplySaver, WinnerPanelObject, LeafFX,
         FrameDrawing, SFXHanddle, BGMHanddle, SizeHanddle, LastReachedImage)
  METHODS(OpenMail, ChooseMainID, OpenPage, DownlaodSave, UploadSave, ToggleUseCloud, OnCreateCharacter, QuitProgram,
          OpenTellowWeb, OpenConsole, OpenAchievement, WinnerOption, DeleteSave, PlayButtonSound, TryingToCopySave)
}

// --- coming in

void GUIMainmenu::enabled() { Mc_Language = SaveTool::GetInt("MC_LANGUAGE"); }

void GUIMainmenu::started() {
  if (ApplySaver && !ApplySaver->RemovePopup) ApplySaver->RemovePopup = AskingPopup;
  askPermanence = Find::NamedWithHidden("PopUp");
  if (!askPermanence) Log::Info("Find Popup");
  askRemovePopup = Find::NamedWithHidden("AskRemove");
  if (!askRemovePopup) Log::Info("Find Ask Popup");
  SaveTool::PreloadCharacters();
  Quorvel.ClearActionTexts();
  resetGame();
  Run(tellConnection());
  startServices();
  Quorvel.StopWaiting("loadingscene");
  Quorvel.SetVolumeListener(1, true);
  Quorvel.StopWaiting("menu");
  OpenningPage = "Welcome";
  Quorvel.IsPlaying = false;
  if (Quorvel.BGMusic) Quorvel.BGMusic->PlaySong(0);
}

// Nothing of the last game may reach the next one.
void GUIMainmenu::resetGame() {
  if (Quorvel.HUD) {
    Quorvel.HUD->FavoriteThing = {};
    const Ref<GUIDetail> detail = Quorvel.HUD->itemDetail;
    if (detail && detail->ShortcutTips) detail->ShortcutTips->ResetAllTutorial();
  }
  if (const Ref<SkillManager> skills = SkillManager::OfGame()) skills->ResetAllSkill();
}

void GUIMainmenu::startServices() {
  if (Quorvel.Services) Quorvel.Services->StartService();
  if (Quorvel.gameData) Quorvel.gameData->InternetChecking();
}

Routine GUIMainmenu::tellConnection() {
  co_await Seconds(1);
  Quorvel.IsInternetWarning = 0;  // told once more
}

// --- pages

static void hideNamed(std::string_view name) { Show(Find::Named(name), false); }

void GUIMainmenu::OpenPage(const std::string& page) {
  PlayButtonSound();
  hideNamed("FXMaxLevel");
  if (page == "CreateCharacter") {
    if (FrameDrawing) FrameDrawing->NullImage();
    if (CreateStarter) CreateStarter->SaveLatestPreviewIndex();
    hideNamed("FlagSimple");
  } else if (page == "Welcome") {
    if (Ref<::FrameDrawing> frame = Find::First<::FrameDrawing>()) frame->NullImage();
  } else if (page == "Start") {
    if (Quorvel.gameData) Quorvel.gameData->InternetChecking();
    if (Ref<::FrameDrawing> frame = Find::First<::FrameDrawing>()) frame->ResetImage();
  }
  if (Quorvel.gameData) Quorvel.gameData->ResetShowAchievement();
  OpenningPage = page;
  for (const Ref<Object>& each : Page) Show(each, each && each->Name() == page);
  Run(Later(0.5f, [] { Quorvel.StopWaiting("menu"); }));
}

void GUIMainmenu::OnCreateCharacter() {
  if (!CreateStarter) return;
  CreateStarter->OnCreateCharacter();
  Run(flashRemovedFigure());
}

Routine GUIMainmenu::flashRemovedFigure() {
  Ref<Object> figure = CreateStarter->CharacterPreviewerForRemove;
  Show(figure, false);
  co_await Seconds(0.3f);
  Show(figure);
}

// --- buttons

void GUIMainmenu::PlayButtonSound() { Quorvel.PlayButtonSound(); }

void GUIMainmenu::QuitProgram() {
  PlayButtonSound();
  if (ExitAskingPopup) ExitAskingPopup->Asking(" ", [] { App::Quit(); });
}

void GUIMainmenu::Preloading(bool show) {
  if (show)
    Quorvel.StartWaiting(Colors::White, "guimenu", false);
  else
    Quorvel.StopWaiting("guimenu");
}

void GUIMainmenu::DownlaodSave() {
  if (!Quorvel.Services || !AskingPopup) return;
  AskingPopup->Asking(
      Tr("Your save will replacing with Cloud save?", "บันทึกเกมทั้งหมดของคุณ จะถูกแทนที่ด้วย บันทึกเกมจาก Cloud นะ?"),
      [] { Quorvel.Services->Run(Quorvel.Services->DownloadSaveFile()); }, {}, Quorvel.Services->CloudIcon);
}

void GUIMainmenu::UploadSave() {
  if (!Quorvel.Services || !AskingPopup) return;
  AskingPopup->Asking(
      Tr("Do you want to upload save to cloud?", "คุณต้องการที่จะเผยแพร่บันทึกเกม ไปที่ Cloud ไหม?"),
      [] { Quorvel.Services->Run(Quorvel.Services->uploadToCloud()); }, {}, Quorvel.Services->CloudIcon);
}

void GUIMainmenu::ToggleUseCloud() {
  if (!Quorvel.Services) return Quorvel.PlayBurpSound();
  PlayButtonSound();
  Run(Quorvel.Services->SigningIn());
}

void GUIMainmenu::OpenTellowWeb() { OpenMakersPage(""); }
void GUIMainmenu::OpenMail() { Log::Info("Open Email"); }
void GUIMainmenu::ChooseMainID() { Log::Info("Main!!!"); }
void GUIMainmenu::OpenConsole() {
  if (const Ref<Console> console = Console::OfGame()) console->EnableConsole();
}

void GUIMainmenu::OpenAchievement() {
  PlayButtonSound();
  if (Quorvel.Achievements) Quorvel.Achievements->Open();
}

void GUIMainmenu::WinnerOption() {
  if (!Quorvel.IsInternetReached()) {
    AddActionText(Tr("No Internet!", "ไม่มีการเชื่อมต่อ"), GameIcon(&GameData::LostConnectionIcon), "", 3);
    return;
  }
  if (WinnerPanelObject) WinnerPanelObject->Show(!WinnerPanelObject->IsShown());
  PlayButtonSound();
}

void GUIMainmenu::DeleteSave() {
  PlayButtonSound();
  if (AskingPopup)
    AskingPopup->Asking(Tr("Are you sure, do you want to Remove all characters and all Save!",
                           "คุณแน่ใจหรอ ว่าต้องการลบตัวละครและ save ทั้งหมด?"),
                        [] { SaveTool::DeleteAll(); });
}

// --- the save on the clipboard

// Three fingers at once.
void GUIMainmenu::watchCopyGesture() {
  const std::vector<Input::Finger>& fingers = Input::Touches();
  if (fingers.size() != 3) {
    pressCount = 0;
    return;
  }
  for (const Input::Finger& finger : fingers)
    if (finger.phase == Input::Phase::Began) TryingToCopySave();
}

void GUIMainmenu::TryingToCopySave() {
  if (++pressCount < 3) return;
  pressCount = 0;
  if (ApplySaver) ApplySaver->Copy();
}

// Without its root the game is broken, but the player's save must still get out of the device.
void GUIMainmenu::drawGui() {
  if (Quorvel.gameData || !ImGui::GetCurrentContext()) return;
  ImGui::SetNextWindowPos({0, 0});
  ImGui::Begin("##emergency", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground);
  if (ImGui::Button("Emergency Copy the Save!", {Screen::Size().x - 10, 30}) && ApplySaver) ApplySaver->Copy();
  ImGui::End();
}

// --- each frame

void GUIMainmenu::frame() {
  Quorvel.TellConnection();
  watchCopyGesture();
  Show(StoreProfile, false);
  SetText(SaveGamePathText, Facade::SaveGamePath());
  UpdateList();
  showCloudState();
  pauseLeaves();
  Quorvel.TimePressTmp = std::max(0.0f, Quorvel.TimePressTmp - Clock::FrameTime());
  Show(PointerInCanvas, OpenningPage == "OptionMenu");
  if (!settingLanguage) chooseLanguage();
}

void GUIMainmenu::showCloudState() {
  if (!Quorvel.Services) return;
  const bool signedIn = Quorvel.Services->IsSignedIn;
  Show(MainIDIcon, signedIn && Quorvel.Services->CloudState == 0);
  Show(MainIDIcon2, signedIn && Quorvel.Services->CloudState == 1);
  Show(CloudIcon, signedIn);
}

void GUIMainmenu::pauseLeaves() {
  if (!LeafFX) return;
  if (IsOpen(ExitAskingPopup) || IsShown(askPermanence) || IsShown(askRemovePopup))
    LeafFX->Pause();
  else
    LeafFX->Play();
}

// Until the player chooses, the device's language counts.
void GUIMainmenu::chooseLanguage() {
  settingLanguage = true;
  if (Mc_Language > 0 || !App::Options().language.empty()) return;
  Log::Info("Let Device Choose <color=yellow>Language!</color>");
  const std::string language = Device::Language();
  if (language != "en" && language != "th") return;
  Quorvel.Language = language == "en" ? GameLanguage::EN : GameLanguage::TH;
  SaveTool::SetInt("LANGUAGE", language == "th");
}

void GUIMainmenu::lateFrame() {
  if (StartButton && IsShown(FirstCreateButton)) StartButton->Hide();
}
