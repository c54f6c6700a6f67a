#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/ext/panels.h"
#include "core/ext/waiting.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/panels/sleep_and_death.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "world/interaction/teleport_on_press.h"

// How a day ends: asleep, dead, or in the menu.

static void remember(const char* key, std::string_view value) {
  if (Quorvel.playerManager) SaveTool::SetString(Quorvel.playerManager->PlayerUID + key, value);
}

// --- sleep

static void passTheNight() {
  if (Quorvel.world) Quorvel.world->SleepHours();
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) player->NightPassed();
}

void PlayerHUD::SleepBed(Ref<Object> bed) {
  if (bed) Log::Info("Sleep at <color=yellow>", bed->Name(), "</color>");
  remember("_LASTSLEEP", Scenes::Current());
  // One's own house or tent is known by its key alone, which its bed has noted.
  if (!SceneLoader::FromBuilding(Scenes::Current())) remember("_PREV_KEY", "fromspace");
  Log::Info("Save Sleep at <color=yellow>", Scenes::Current(), "</color>");
  if (CharacterInventory::EatPill()) Log::Info("SleepBed() Eat pill go Space!");
  if (flyToSpace()) return;
  if (std::exchange(Quorvel.Sleeping, true)) return;
  if (guiSleep) guiSleep->SleepBed();
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) {
    player->GetSleep();
    player->PopBike();
  }
  passTheNight();
  wake(bed);
}

void PlayerHUD::Sleep(Ref<Object> bed) {
  remember("_LASTSLEEP", Scenes::Current());
  const Ref<TeleportOnPress> door = Find::First<TeleportOnPress>();
  if (CharacterInventory::EatPill() && door && door->EnterWay == EnterTypeWay::Exit) {
    Log::Info("Last Exist! ", door->EnterScene);
    remember("_LASTSCENEKEY", door->EnterSceneKey);
    remember("_LASTPREV", door->EnterScene);
  }
  if (flyToSpace()) return;
  if (std::exchange(Quorvel.Sleeping, true)) return;
  if (guiSleep) guiSleep->Sleep();
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) player->GetSleep();
  passTheNight();
  wake(bed);
}

void PlayerHUD::SleepOldHome(Ref<Object> bed) {
  if (Quorvel.playerManager) Quorvel.playerManager->SaveOldHome();
  Sleep(bed);
}

// Who has eaten the pill dreams of space instead.
bool PlayerHUD::flyToSpace() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !CharacterInventory::EatPill()) return false;
  bag->ToSpace();
  return true;
}

void PlayerHUD::wake(const Ref<Object>& bed) {
  if (Quorvel.timer) Quorvel.timer->ChickenCall();
  record("Sleep", bed);
}

// --- death

Routine PlayerHUD::dying() {
  co_await Seconds(0.5f);
  if (playerIsDeaded_) Open(DeadGrayScale);
}

void PlayerHUD::Died() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Quorvel.GameMode == 0 || (player && player->IsNotPermaDeath)) Show(DiedDialog);
}

void PlayerHUD::CloseDieDialog() { Show(DiedDialog, false); }

void PlayerHUD::Respawn() {
  Quorvel.PlayButtonSound(false, "Respawn");
  CloseDieDialog();
  Run(respawning());
}

Routine PlayerHUD::respawning() {
  const Waiting waiting("respawn");
  StartBlack();
  co_await Seconds(1);
  if (Quorvel.playerManager) Quorvel.playerManager->Respawn();
}

// --- to the menu

void PlayerHUD::BackToMainMenu() {
  if (!PopUp) return;
  PopUp->Asking(
      Tr("Do you want to back to menu?", "คุณต้องการกลับหน้าแรกใช่หรือไม่"),
      [this] {
        Run(leaving());
        Quorvel.PlayButtonSound(false, "BackToMainMenu");
      },
      [this] { ShowInterface(true, true); });
}

Routine PlayerHUD::leaving() {
  Quorvel.IsLoadingScene = true;
  Quorvel.StopScanOption(1);  // under the cover no key opens a door or lies down
  if (BlackEnd) Object::Copy(BlackEnd);
  co_await Seconds(0.5f);
  Quorvel.BackToMainmenuScene();  // which hides this screen once it has saved
}
