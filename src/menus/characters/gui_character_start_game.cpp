#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/ext/effects.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/store/transfer_cipher.h"
#include "core/travel/player_manager.h"
#include "engine/device/device.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "menus/characters/frame_drawing.h"
#include "menus/characters/gui_character_start.h"
#include "menus/gui_mainmenu.h"
#include "menus/start/preloader.h"
#include "persistence/online/game_services.h"
#include "quests/achievements/achievement_system.h"
#include "quests/story/story_line.h"
#include "quests/tutorials/tutorial_pages.h"

// Beginning the game of the chosen character, and removing it.

// --- at home or where it was

void GUICharacterStart::BackHome(bool sfx) {
  SetBackHome(!backHome);
  if (sfx) Quorvel.PlayButtonSound();
}
void GUICharacterStart::SetBackHome(bool back) {
  backHome = back;
  SetBackHome();
}
void GUICharacterStart::SetBackHome() {
  if (ToggleBackHome) ToggleBackHome->object().Show(backHome);
}

// --- beginning

void GUICharacterStart::StartGame() {
  if (!Shown()) return;
  Quorvel.IsPermadeadting = false;
  if (std::exchange(starting_, true)) return;
  Run(starting());
  Quorvel.PlayButtonSound();
}

Routine GUICharacterStart::starting() {
  constexpr double kLongestLook = 3;  // seconds for the account to tell of another save
  const CharacterSet chosen = *Shown();
  Show(WarningStarting);
  const Running looking = Quorvel.Services ? Quorvel.Services->Run(Quorvel.Services->LookForOther()) : Running();
  const double longest = Clock::RealNow() + kLongestLook;
  co_await Seconds(0.5f);
  co_await EndOfFrame();
  co_await Until([&] { return !looking.IsRunning() || Clock::RealNow() > longest; });
  if (Quorvel.Services && Quorvel.Services->IsAsking()) {  // the answer may bring other characters
    Show(WarningStarting, false);
    starting_ = false;
    co_return;
  }
  if (Quorvel.world) Quorvel.world->StopRain();
  if (Quorvel.story) Quorvel.story->StoryEnded.clear();
  Quorvel.RestoreRam();
  Quorvel.RestartBuff();
  if (TransferCipher::Decrypt(Device::Clipboard())) Device::SetClipboard("");  // a whole save
  if (Quorvel.HUD) {
    Quorvel.HUD->FirstStart();
    Quorvel.HUD->Fade(2);
  }
  if (backHome) {
    SaveTool::SetString("StayingScene_" + chosen.UID, "myhouse");
    if (Quorvel.playerManager) {
      Quorvel.playerManager->LikedItemsIsLoaded = false;
      Quorvel.playerManager->ResetToHome();
    }
    Quorvel.GenerateNewSaveID();
  }
  if (tuto) tuto->StartTutorial();
  if (QuorvelPreloader::preloader) QuorvelPreloader::preloader->SuddenLoad(true);
  if (Quorvel.timer) Quorvel.timer->NextDay();
  if (Quorvel.character) Quorvel.character->SelectPlayer(chosen.UID);
  SaveTool::SetInt("CHARINDEX", indexPreview);
  if (Quorvel.playerManager) Quorvel.playerManager->EnterGame();
  Quorvel.IsPlaying = true;
  Quorvel.SetVolumeListener(0, true);
}

// --- removing

void GUICharacterStart::Remove() {
  Quorvel.PlayButtonSound();
  if (RemovePopup && Shown())
    RemovePopup->Asking(Tr("Do you want to remove this?", "คุณต้องการลบตัวละครนี้ จริงหรือ ?"), [self = Ref(this)] {
      if (self) self->Run(self->removing());
    });
}

Routine GUICharacterStart::removing() {
  if (!Shown() || starting_) co_return;
  const CharacterSet removed = *Shown();
  Notice("Removing, Please Wait...", "กำลังลบ, โปรดรอ...", GameIcon(&GameData::PlayerIcon), Tr("wait", "clearJunk"), 5);
  Waiting waiting("removing");
  co_await Seconds(0.5f);
  if (CharacterPreviewerForRemove) {
    SpawnEffect(SmokeSpawn, CharacterPreviewerForRemove->Position(), 3);
    CharacterPreviewerForRemove->Hide();
  }
  SetText(TimeText, "");
  if (FrameDraw) FrameDraw->NullImage();
  if (Quorvel.character) Quorvel.character->Remove(removed);
  SetText(PlayTimeText, "");
  ResetTimeColor();
  removing_ = true;
  HideWinFlags();
  Show(Find::Named("AlienRing"), false);
  Reload();
}

// --- removing everything

void GUICharacterStart::ResetGame() {
  Quorvel.PlayButtonSound();
  if (RemovePopup)
    RemovePopup->Asking(Tr("Are you sure, do you want to Remove all characters and all Save!",
                           "คุณแน่ใจหรอ ว่าต้องการลบตัวละครและ save ทั้งหมด?"),
                        [self = Ref(this)] {
                          if (self) self->Run(self->askAgainToReset());
                        });
}

Routine GUICharacterStart::askAgainToReset() {
  co_await Seconds(0.5f);
  if (RemovePopup)
    RemovePopup->Asking(Tr("Are you sure? it will be restart all game save", "คุณแน่ใจจริงๆหรอ? มันจะเหมือนเล่นใหม่เลยนะ"),
                        [self = Ref(this)] {
                          if (self) self->resetAll();
                        });
}

void GUICharacterStart::resetAll() {
  Quorvel.ZCamera = -15;
  Quorvel.HasBlood = false;
  if (Quorvel.Services && Quorvel.Services->IsSignedIn) Quorvel.Services->ActualSignOut();  // its copy stays
  SaveTool::DeleteAll();
  if (Quorvel.Achievements) Quorvel.Achievements->RemoveAllSavedAchievement();
  Reload();
  HideWinFlags();
  if (Ref<GUIMainmenu> menu = Find::First<GUIMainmenu>()) {
    menu->OpenPage("Welcome");
    menu->OpenPage("OptionMenu");
  }
}
