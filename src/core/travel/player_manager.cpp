#include "core/travel/player_manager.h"

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/ext/ext.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "world/scene/side_scroll_camera.h"

DESCRIBE(PlayerManager, Component) {
  FIELDS(CharacterObject, SSCamera, LevelUpSound, JobLevelUpSound, WeddingText, LevelUpFx, TimeWaiting)
  METHODS(StartLoadScene, LevelWasLoaded)
}
DESCRIBE(PlayerSpawner, Component) { FIELDS(DoorKey, SceneKey, Entering) }
RECORD(DoorKey) { FIELDS(SceneEnter, SceneKey) }

void PlayerManager::started() {
  Ref<SceneLoader> loader = Quorvel.sceneLoader;
  if (!loader) return;
  loader->HomeScene = SaveTool::GetString("HomeScene_" + PlayerUID, "myhouse");
  if (!SceneLoader::IsPlace(loader->HomeScene)) loader->HomeScene = "myhouse";
  loader->HomeSceneKey = SaveTool::GetString("HomeSceneUID_" + PlayerUID, "myhouse_home");
}

void PlayerManager::frame() {
  followPlayer();
  holdAfterWaking();
  holdAfterPlacement();
  catchFalling();
  if (!Quorvel.HUD) return;
  Quorvel.HUD->object().Show(IsPlayable());
  if (!IsPlayable()) return;
  if (!Player->IsAlive) Quorvel.HUD->CloseAll();
  skipFirstDay();
  watchDeath();
}

void PlayerManager::followPlayer() {
  if (!Player) return;
  if (Player->Status.JobIndex == static_cast<int>(JobsName::Fisherman) && Player->Status.JobLevel > 27)
    SetEvented("BUILDBOAT");
  if (Ref<SideScrollCamera> camera = Facade::FindSSCamera())
    camera->FocusSpeed = Player->object().Parent() ? 5.0f : 30.0f;
}

// The first new character of a run begins on a morning.
void PlayerManager::skipFirstDay() {
  if (std::exchange(newStart, true) || !IsFirstPlay(Player->UID)) return;
  Run(Later(1, [] {
    if (Quorvel.world) Quorvel.world->SkipDay();
  }));
}

void PlayerManager::watchDeath() {
  if (Player->IsAlive) {
    Quorvel.HUD->CloseDieDialog();
    deathIsTold_ = false;
    return;
  }
  if (std::exchange(deathIsTold_, true)) return;
  Run(keepDeath());
  Run(Later(2, [this] {
    if (Player && !Player->IsAlive && Quorvel.HUD) Quorvel.HUD->Died();
  }));
}

// --- what has happened

bool PlayerManager::IsEvented(std::string_view key) const { return Ext::Has(Evented, key); }
bool HasHappened(std::string_view flag) { return Quorvel.playerManager && Quorvel.playerManager->IsEvented(flag); }
void PlayerManager::SetEvented(std::string_view evented) {
  if (!evented.empty()) Ext::AddOnce(Evented, evented);
}
void PlayerManager::RemoveEvented(std::string_view evented) { Ext::RemoveFirst(Evented, evented); }

void PlayerManager::SaveEvent() {
  if (loaded) SaveTool::SetString("EVENT_" + PlayerUID, Ext::WriteList(Evented));
}
void PlayerManager::LoadEvent() {
  if (!Quorvel.IsPlaying) return;
  Evented = Ext::ReadList(SaveTool::GetString("EVENT_" + PlayerUID));
  loaded = true;
}

void PlayerManager::ReachedMap(std::string_view key) { Ext::AddOnce(Reached, key); }
bool PlayerManager::IsReached(std::string_view map) const {
  return Ext::Has(Reached, map) || Ext::Has(Reached, Texts::Lower(map));
}
void PlayerManager::RemoveReached(std::string_view map) { Ext::RemoveFirst(Reached, map); }

void PlayerManager::ResetToHome() {
  if (Quorvel.sceneLoader) Quorvel.sceneLoader->StayingScene = Quorvel.sceneLoader->HomeScene;
}

void PlayerManager::AddEatMeat(std::string_view key) {
  if (Quorvel.timer && Quorvel.timer->MonthInYear == kMeatlessMonth) Ext::AddOnce(MeatEated, key);
}

// --- joy

void PlayerManager::PlayLevelUPSound() {
  if (LevelUpSound) Quorvel.Play2DSound(LevelUpSound);
  if (!LevelUpFx || !Player) return;
  Object& player = Player->object();
  if (Ref<Object> effect = Object::Copy(LevelUpFx, player.Position() + Vec3{0, 1, 0}, player)) effect->Destroy(3);
}
void PlayerManager::PlayJobLevelUPSound() {
  if (JobLevelUpSound) Quorvel.Play2DSound(JobLevelUpSound);
}

static Routine tellWedding(Ref<PlayerManager> manager) {
  co_await Until([&] { return !manager->IsTravelling() && Quorvel.IsPlayerLoaded() && !Quorvel.IsLoadingScene; });
  co_await Seconds(2);
  if (manager->WeddingText.size() >= 2) Quorvel.ShowText(manager->WeddingText[IsEnglish() ? 0 : 1]);
}
void PlayerManager::Wedding() { Run(tellWedding(*this)); }

// --- first times and the boxing ring

bool PlayerManager::IsFirstPlay(std::string_view uid) {
  UIDPlayed = Str(uid, "_PLAYED");
  return !SaveTool::HasKey(UIDPlayed);
}

// Puts on again what the player took off for the ring.
void PlayerManager::RestoreSaveEquip() {
  if (ItemBeforeBox.empty() || !Player || !Player->Inventory) return;
  for (const std::string& key : std::exchange(ItemBeforeBox, {}))
    if (ItemStack stack = Player->Inventory->GetBest(key)) {
      Log::Info("Equip <color=yellow>", key, "</color>");
      Player->Inventory->EquipItem(stack, true);
    }
  Quorvel.WarpingVFX(Player->object().Position());
}
