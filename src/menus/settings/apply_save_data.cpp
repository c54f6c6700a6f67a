#include "menus/settings/apply_save_data.h"

#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/store/transfer_cipher.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphics.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "menus/gui_mainmenu.h"
#include "menus/settings/gui_option_menu.h"
#include "persistence/online/game_services.h"
#include "quests/achievements/achievement_system.h"
#include "quests/story/story_line.h"
#include "quests/tutorials/tutorial_pages.h"

DESCRIBE(ApplySaveData, Component) {
  FIELDS(ButtonForCopy, ButtonForPaste, Size, Tips, DeviceIDField, RemovePopup)
  METHODS(Copy, CopyDeviceID, Apply, ResetGame, Cancel)
}

namespace {
constexpr size_t kLargeText = 431854;
constexpr float kLookEvery = 0.25f;  // seconds: reading the clipboard and its cipher takes longer than a frame should
}  // namespace

void ApplySaveData::enabled() {
  if (DeviceIDField) DeviceIDField->Set(Device::Id());
  ownCopy_.clear();
  refreshTip();
}

void ApplySaveData::disabled() { Working = false; }

void ApplySaveData::refreshTip() {
  if (Device::Clipboard().empty()) {
    SetText(Tips,
            Tr("You can copy save from anywhere and press <b>Apply</b> it into this device or press <b>Copy</b> this "
               "save of this device, so you can Paste it to any text editor.",
               "คุณสามารถคัดลอกบันทึกเกมจากที่อื่นมากด <b>นำไปใช้</b> \nกับเครื่องนี้ได้เลย หรือกด <b>คัดลอก</b> ข้อมูลจากบันทึกเกมนี้ "
               "ไว้ใน Clipboard แล้วคุณสามารถนำไป Paste ที่ไหนก็ได้"));
  } else {
    SetText(Tips, Tr("Copied your data to <color=#284f0c>Clipboard</color>",
                     "ข้อมูลถูกคัดลอกไว้ใน <color=#284f0c>Clipboard</color> แล้ว"));
  }
  if (Size) Size->object().Hide();
}

// --- out
void ApplySaveData::Copy() {
  GetSaveFile(true);
  ownCopy_ = Device::Clipboard();
}

void ApplySaveData::GetSaveFile(bool showActionText) {
  Quorvel.PlayButtonSound(false, "GetSaveFile");
  std::optional<std::string> text = TransferCipher::Encrypt(SaveTool::GetSaveData());
  if (!text) return Notice("This save can't be copied.", "คัดลอกบันทึกนี้ไม่ได้", GameIcon(&GameData::WarningIcon), "copied");
  Device::SetClipboard(*text);
  SetText(Tips, Tr("Copied data to <color=#284f0c>Clipboard</color>",
                   "ข้อมูลถูกคัดลอกไว้ใน <color=#284f0c>Clipboard</color> แล้ว"));
  std::string size = Quorvel.ByteToFormatSize(static_cast<int64_t>(text->size()));
  if (showActionText)
    Notice("Save Size <color=yellow>" + size + "</color> Copied!",
           "บันทึกของคุณ ขนาด <color=yellow>" + size + "</color> ถูก copy แล้ว", GameIcon(&GameData::PlayerIcon), "copied",
           3, false);
}

void ApplySaveData::CopyDeviceID() {
  Device::SetClipboard(Device::Id());
  Notice("Device ID Copied!", "คัดลอกรหัสเครื่องแล้ว!", GameIcon(&GameData::PlayerIcon), "deviceidcopied", 7);
  refreshTip();
  Quorvel.PlayButtonSound(false, "CopyDeviceID");
}

void ApplySaveData::Cancel(bool sfx) {
  ownCopy_.clear();
  if (sfx) Quorvel.PlayButtonSound(false, "Cancel");
  object().Hide();
}

// --- in: what the clipboard holds
void ApplySaveData::frame() {
  nextLook_ -= Clock::RealFrameTime();
  if (nextLook_ > 0) return;
  nextLook_ = kLookEvery;
  lookAtClipboard();
}

void ApplySaveData::lookAtClipboard() {
  std::string text = Device::Clipboard();
  if (text.size() > kLargeText)
    Quorvel.WarningBadge(Tr("Your save very large, it may cause the game to freeze. should wait for a while.",
                            "บันทึกเกมขนาดใหญ่มากนะ อาจทำให้เกมเหมือนค้างได้เลย ควรโปรดรอสักพัก"),
                         1);
  if (text != clipboard_) {
    clipboard_ = text;
    offered_ = examine(text);
  }
  Show(ButtonForPaste, offered_);
  if (offered_) showReady();
}

// Any text may be tried, but for this device's own id and for what the same cipher made of something else: that goes.
bool ApplySaveData::examine(const std::string& text) {
  if (text.empty() || Texts::Contains(text, Device::Id())) return false;
  std::optional<std::string> save = TransferCipher::Decrypt(text);
  if (!save || Texts::Contains(*save, "LANGUAGE") || SaveStore::Parse(*save)) return true;
  Log::Info("<color=red>Invalid code</color> of ", save->size(), " bytes");
  Device::SetClipboard("");
  Working = false;
  refreshTip();
  return false;
}

void ApplySaveData::showReady() {
  if (!Size || !Tips) return;
  if (Working) {
    Size->SetText("");
    Tips->SetText(Tr("Working on it...", "กำลังทำงาน..."));
  } else {
    Size->SetText(Quorvel.ByteToFormatSize(static_cast<int64_t>(clipboard_.size())) +
                  Tr("\n<color=#284f0c>★ Ready to Apply ★</color>", "\n<color=#284f0c>★ พร้อมนำไปใช้ ★</color>"));
    Tips->SetText(clipboard_ == ownCopy_ ? Tr("Copied your save file to <color=#284f0c>Clipboard</color>",
                                              "บันทึกเกมของคุณถูกคัดลอกไว้ใน <color=#284f0c>Clipboard</color> แล้ว")
                                         : Tr("Copied data to <color=#284f0c>Clipboard</color>",
                                              "มีข้อมูลถูกคัดลอกไว้ใน <color=#284f0c>Clipboard</color> แล้ว"));
  }
  Size->object().Show();
}

// --- in: taking it
void ApplySaveData::Apply() {
  Quorvel.PlayButtonSound(false, "Apply");
  if (!Quorvel.gameData || Working) return;
  Ref<GUIPopUp>& dialog = Quorvel.gameData->PopUpDialog;
  Ref<GUIMainmenu> menu = Find::First<GUIMainmenu>();
  if (!dialog && menu) dialog = menu->AskingPopup;
  if (!dialog) return;
  Log::Info("Apply <color=yellow>Save</color>");
  dialog->Asking(
      Tr("Your old save will be replace with this save?", "บันทึกเดิมของคุณ จะถูกแทนที่ด้วยบันทึกนี้ คุณแน่ใจแล้วหรอ?"),
      [self = Ref(this)] {
        if (self) self->Run(self->applying());
      },
      {}, Quorvel.gameData->WarningIcon);
}

Routine ApplySaveData::applying() {
  Working = true;
  Notice("Please wait...", "โปรดรอ...", GameIcon(&GameData::SaveIcon), "wait", 5);
  Waiting waiting("applySave");
  co_await Seconds(0.5f);
  bool taken = takeSave(Device::Clipboard());
  co_await Seconds(0.5f);
  if (Quorvel.gameData && Quorvel.gameData->PopUpDialog) Quorvel.gameData->PopUpDialog->JustCloseDialog();
  if (!taken) {
    co_await tellIncomplete();
    Working = false;
    co_return;
  }
  Log::Info("<color=red>Stop</color> waiting on Apply <color=#3dfc03>Save Data</color>");
  if (Quorvel.gameData) Quorvel.Play2DSound(Chance::Pick(Quorvel.gameData->PaperSound));
  Notice("Game Save Applied!", "บันทึกเกมถูกนำมาใช้แล้ว!", GameIcon(&GameData::SaveIcon), "applySave", 7);
  co_await Seconds(0.5f);
  SaveTool::JunkFound = 1;  // so that the cleanup is told
  SaveTool::Cleared = false;
  SaveTool::ClearingJunk();
  co_await Seconds(0.5f);
  Device::SetClipboard("");
  SaveTool::PreloadCharacters();
  Quorvel.StopWaiting("all");
  if (Quorvel.Services) Quorvel.Services->Run(Quorvel.Services->UploadSaveFile(true, true));
  Working = false;
  object().Hide();
}

// In one go, without a wait: a save is never half taken. It may bring back who has died for good since it was copied.
bool ApplySaveData::takeSave(const std::string& text) {
  std::optional<std::string> save = TransferCipher::Decrypt(text);
  if (!save || !SaveTool::ApplySaveData(*save, SaveTool::OfThisDevice({"CP"}))) return false;
  Quorvel.GenerateNewSaveID();
  SaveTool::SetString("LAST_CLOUD_ID", "");
  for (const std::string& uid : Ext::ReadList(SaveTool::GetString("CHAR"))) {
    std::string copies = uid + "_CHAR_COPY_COUNT";
    SaveTool::SetInt(copies, SaveTool::GetInt(copies) + 1);
  }
  return true;
}

Routine ApplySaveData::tellIncomplete() {
  Quorvel.PlayErrorSound();
  Device::SetClipboard("");
  SetText(Tips, Tr("Please make sure!\nyour save game must be copy all",
                   "โปรดตรวจสอบดูให้แน่ใจ\nว่าคุณได้คัดลอกไฟล์บันทึกมาทั้งหมดหรือไม่"));
  co_await Seconds(0.5f);
  if (Quorvel.gameData && Quorvel.gameData->PopUpDialog)
    Quorvel.gameData->PopUpDialog->JustShow(Tr("The save file may not be completed.", "ไฟล์บันทึกอาจมาไม่สมบูรณ์"));
}

// --- everything anew
void ApplySaveData::ResetGame() {
  Quorvel.PlayButtonSound(false, "ResetGame");
  if (!RemovePopup) return;
  RemovePopup->Asking(Tr("Do you want to Reset by Remove all characters and save?",
                         "คุณแน่ใจหรอ ว่าต้องการ Reset หรือลบตัวละครและ บันทึกเกมทั้งหมด?"),
                      [self = Ref(this)] {
                        if (self) self->Run(self->askAgainToReset());
                      });
}

Routine ApplySaveData::askAgainToReset() {
  co_await Seconds(0.5f);
  if (!RemovePopup) co_return;
  RemovePopup->Asking(Tr("Are you sure? \nit will be refreshing this game", "คุณแน่ใจจริงๆหรอ? มันจะเหมือนเล่นใหม่เลยนะ!"),
                      [self = Ref(this)] {
                        if (self) self->Run(self->resetting());
                      });
}

static void hideRewards() {
  constexpr std::pair<const char*, const char*> kRewards[] = {
      {"FlagSimple", nullptr},
      {"WinnerBrutalityFinal", "Hide <color=red>Brutality</color> Winner Final <color=#00ff33>Flag</color>"},
      {"WinnerBrutality", "Hide <color=red>Brutality</color> Winner <color=#00ff33>Flag</color>"},
      {"AdvancedFlag", "Hide <color=#00ff33>Advanced</color> Flag"},
      {"WinnerAdvancedFinal", "Hide Advanced <color=#00ff33>Flag</color> Final"},
      {"AlienRing", nullptr}};
  for (const auto& [name, line] : kRewards)
    if (const Ref<Object> reward = Find::Named(name)) {
      reward->Hide();
      if (line) Log::Info(line);
    }
}

Routine ApplySaveData::resetting() {
  if (Quorvel.HUD && Quorvel.HUD->MobileTutorial) Quorvel.HUD->MobileTutorial->ResetTutorial();
  if (Quorvel.story) Quorvel.story->ResetStory();
  Notice("Please wait...", "โปรดรอ...", GameIcon(&GameData::SaveIcon), "wait", 5);
  Waiting waiting("resetGame");
  co_await Seconds(0.5f);
  if (Quorvel.Services && Quorvel.IsInternetReached()) Quorvel.Services->ActualSignOut();
  Quorvel.ZCamera = -15;
  Quorvel.HasBlood = false;

  std::string ended = SaveTool::GetString("PERMADEATH");  // who is dead for good stays so
  SaveTool::DeleteAll();
  SaveTool::SetString("PERMADEATH", ended);
  Quorvel.PlayRemoveSound();
  if (Quorvel.Achievements) Quorvel.Achievements->RemoveAllSavedAchievement();
  Log::Info("Actual <color=red>Reset</color> Game!");

  hideRewards();
  Notice("Game Resets!", "Reset เกมแล้ว!", GameIcon(&GameData::SaveIcon), "reset", 10);
  if (Ref<GUIMainmenu> menu = Find::First<GUIMainmenu>()) {
    menu->OpenPage("Welcome");
    menu->OpenPage("OptionMenu");
  }
  if (Ref<GUIOptionMenu> options = Find::First<GUIOptionMenu>()) options->RefreshedEquipType();
  waiting.Release();
  Cancel(false);
}
