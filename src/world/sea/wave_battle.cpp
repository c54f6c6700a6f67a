#include "world/sea/wave_battle.h"

#include "characters/player/player_character.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "hud/player_hud.h"
#include "items/item_manager.h"
#include "world/events/spawner.h"

DESCRIBE(SpawnerWave, Component) {
  FIELDS(SpawnerObject, GamePlay, Controllerable, Level, LevelMax, TimeNextWave)
  METHODS(ApplyOnSaveGame)
}
DESCRIBE(OnBoatGamePlay, Component) {
  FIELDS(SpawnerPoint, FreeChestObject, Spawners, SpawnNum)
  METHODS(SpawnChest, ClearChest)
}

namespace {
std::string waveKey() { return Quorvel.PlayerUID() + "_PIRATEWAVE"; }

void announce(std::string_view text, float size) {
  const Ref<Label> middle = Quorvel.HUD ? Quorvel.HUD->TextCenter : nullptr;
  if (!middle) return;
  middle->SetText(text);
  middle->FontSize = size;
}
}  // namespace

void SpawnerWave::enabled() {
  if (Quorvel.playerManager) {
    Level = std::clamp(SaveTool::GetInt(waveKey()), 0, LevelMax + 1);
    Log::Info("Load Wave <color=yellow>", Level, "</color>");
  }
  aliveEnemy = false;
  timeTmp = 0;
  Enabled = Level < LevelMax && SpawnerObject;
  if (SpawnerObject) nextWaveSpawned();
  Show(Controllerable, false);
}

void SpawnerWave::ApplyOnSaveGame() const {
  if (!Quorvel.playerManager) return;
  const int next = Level + (Enabled && !aliveEnemy);  // no wave has to be beaten twice
  Log::Info("Save Wave <color=yellow>", next, "</color>");
  SaveTool::SetInt(waveKey(), next);
}

void SpawnerWave::frame() {
  if (!Enabled || !SpawnerObject) return Show(Controllerable);
  if (Quorvel.TimeScale <= 0) return;
  if (aliveEnemy)
    watchWave();
  else
    countDown();
}

void SpawnerWave::nextWaveSpawned() {
  Log::Info("<color=#3dfc03>Next Wave</color> (", Level, ")");
  aliveEnemy = true;
  if (Level >= LevelMax) return;
  Spawner& spawner = *SpawnerObject;
  spawner.CooldownMin = 0.2f;
  spawner.CooldownMax = 0.1f;
  spawner.SpawnNum = Chance::Whole(1, Level + 1);
  spawner.Spawnedalive.clear();
  spawner.SpawnedCount = 0;
  spawner.MaxSpawn = std::min(5 * Level + 5, 20);
  spawner.SpawnCountMax = spawner.MaxSpawn - 1;
  if (!GamePlay) return;
  GamePlay->ClearChest();
  GamePlay->SpawnChest();
}

void SpawnerWave::watchWave() {
  if (SpawnerObject->SpawnedCount <= 0) return;
  const size_t enemies = Find::Tagged("Enemy").size();
  announce(Str(Tr("Level", "ระดับ"), " <color=yellow>", Level + 1, "</color> , ", Tr("Enemies", "ศัตรู"), " <color=red>",
               enemies, "</color>"),
           30);
  if (enemies > 0) return;
  aliveEnemy = false;
  if (Level >= LevelMax - 1) successWave();
}

void SpawnerWave::countDown() {
  if (timeTmp >= TimeNextWave) {
    timeTmp = 0;
    ++Level;
    return nextWaveSpawned();
  }
  timeTmp += Clock::FrameTime();
  const float left = TimeNextWave - std::floor(timeTmp);
  announce(left <= 0 ? ""
                     : Str("<color=#c52020>", left, "</color>\n<color=#ffffff><size=30>", Tr("Level", "ระดับ"), " ",
                           Level + 2, "</size></color>"),
           200);
}

void SpawnerWave::successWave() {
  announce("", 30);
  Quorvel.ShowText(Tr("All Waves Completed", "รอบทั้งหมดสำเร็จ"));
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented("COMPLETEDSHIP");
  Level = LevelMax + 1;
  Log::Info("<color=red>!!! Completed all Wave !!!</color>");
  for (const std::string& treasure : Kinds::Get().PirateTreasure) drop(treasure);
  Enabled = false;
  Show(Controllerable);
}

void SpawnerWave::drop(const std::string& key) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.itemManager) return;
  const std::string mark = player->UID + "_DROPPED_" + key;
  if (SaveTool::GetInt(mark) > 0) return Log::Info("<color=yellow>", key, "</color> is already dropped");
  const Vec3 above = player->object().Position() + Vec3(0, 5);  // beside the player the deck may have ended
  const Ref<ItemData> prize = Quorvel.itemManager->GetItemDataByItemKey(key);
  if (prize &&
      Quorvel.itemManager->DropItem(prize, 1, above, true, true, ItemManager::kUntilPickedUp, "", {1, 1}, false, false))
    SaveTool::SetInt(mark, 1);
}

// --- the chests

void OnBoatGamePlay::SpawnChest() {
  if (!FreeChestObject || !SpawnerPoint) return;
  for (int i = 0; i < SpawnNum; ++i) {
    const Vec3 aside(static_cast<float>(Chance::Whole(-30, 30)), 0);
    Chests.push_back(Object::Copy(FreeChestObject, SpawnerPoint->Position() + aside, SpawnerPoint));
  }
}

void OnBoatGamePlay::ClearChest() {
  for (const Ref<Object>& chest : std::exchange(Chests, {}))
    if (chest) chest->SendUpward("OnDestroying");
}
