#include "core/travel/level_config.h"

#include <set>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/sound/audio_manager.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "world/placed/object_placed_manager.h"
#include "world/sky/scene_light.h"

RECORD(LevelElement) { FIELDS(LevelObject, MinionDropLimited, LightStyle) }
DESCRIBE(LevelConfig, Component) {
  FIELDS(RuinPointR, RuinPointL, SpawnRuinRate, SpawnRuinParrent, CanUseSkill, CanWarp, HasPlayer, FootStepFX, NoLight,
         IsParrentItemToGround, MaximumItemsSaved, IsCannotUseItem, terrain, SceneKey, Level, CanRain,
         CanRandomSavePlaced, CanSpawn, IsOwned, NotOwnSaveItemRate, CanPlant, CanDig, CanSaveItem, ColorStyle, HasSky,
         WarZone, NeedDataEffect, DamageEffect, GravitiyScale, DelayDataEffect, DamageEffectDelay, hasPet, HasFollower,
         MinionDropLimited, AvailableFood, LevelElements, BGMIndex, BGMNightIndex, HasBike, HasChickenCall, NPCS,
         FoodsTag, SceneUIDPossible, IsFarm, IsUnderWater, Isvillage, BallonSkill)
  FIELDS(CanBuild, CanBuildHome, Bulided, IsOnIsland, ParrentScene, meshCollider, DefaultPhysic, WetPhysic)
  METHODS(ShowBallonSkill, SetupLevel)
}

void LevelConfig::enabled() { Quorvel.SceneConfig = *this; }

void LevelConfig::started() {
  findMissingParts();
  Quorvel.EndPreload();
  if (!Quorvel.sceneLoader || !Quorvel.playerManager) return;

  const std::string& scene = Scenes::Current();
  if (Quorvel.npcManger && Quorvel.npcManger->IsBuildedScene(scene)) SceneKey = Quorvel.sceneLoader->SceneKey;
  Quorvel.IsPlayable = false;
  LevelName = Quorvel.GetLevelName(Quorvel.sceneLoader->SceneLoaded);
  SceneName = scene;
  Run(announceName());
  Run(recordReached());
  Run(removeSurplusNPCs());
  if (IsOwned && Quorvel.objectManager) Ext::AddOnce(Quorvel.objectManager->IsOwnedScene, scene);
}

void LevelConfig::findMissingParts() {
  if (!RuinPointL) RuinPointL = Find::Named("RuinPointL");
  if (!RuinPointR) RuinPointR = Find::Named("RuinPointR");
  if (!terrain) terrain = Find::FirstTagged("Terrain");
  if (BGMNightIndex == -1) BGMNightIndex = BGMIndex;
  if (SceneFogs.empty()) SceneFogs = Find::All<LevelFog>();
}

Routine LevelConfig::announceName() {
  co_await Until([] { return Quorvel.IsPlayable; });
  if (!LevelName.empty()) Quorvel.AddActionText(LevelName, GameIcon(&GameData::MapIcon), LevelName, 8, false);
  if (CanSaveItem && !IsOwned && CanRandomSavePlaced)
    Notice("You are not own of this place, placed objects maybe lost", "คุณยังไม่ได้เป็นเจ้าของที่แห่งนี้ สิ่งที่คุณวางอาจสูญหาย",
           GameIcon(&GameData::MapIcon), "sellmap", 15, true);
}

Routine LevelConfig::recordReached() {
  co_await Seconds(0.5f);
  if (Quorvel.sceneLoader) Quorvel.sceneLoader->StayingScene = SceneName;
  if (Quorvel.playerManager) Quorvel.playerManager->ReachedMap(SceneName);
}

// Somebody who lives here can also have come as a follower's record: only one of them may stay. Followers of the player
// and those who come in numbers are left alone.
Routine LevelConfig::removeSurplusNPCs() {
  co_await Seconds(1);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  std::set<std::string> present;
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
    if (!HasNPC(npc->NPCKey)) continue;
    if (Quorvel.npcManger && Ext::Has(Quorvel.npcManger->NPCMustMultiple, npc->NPCKey)) continue;
    if (player && npc->AI && npc->AI->Leader == Ref<Object>(player->object())) continue;
    if (!present.insert(npc->NPCKey).second) npc->object().Destroy();
  }
}

void LevelConfig::frame() {
  playMusic();
  if (delayCounterTmp_ < DelayDataEffect) {
    delayCounterTmp_ += Clock::FrameTime();
    return;
  }
  applyHazard();
  if (Quorvel.Player()) Quorvel.Player()->IsUnderWater = IsUnderWater;
}

void LevelConfig::playMusic() {
  if (!Quorvel.IsPlayerLoaded() || !Quorvel.BGMusic || !Quorvel.timer) return;
  const int song = IsNight() ? 2 : 1;
  if (song == songIndex_) return;
  songIndex_ = song;
  Quorvel.BGMusic->PlaySong(song == 2 ? BGMNightIndex : BGMIndex);
}

void LevelConfig::applyHazard() {
  if (NeedDataEffect == 0) return;
  if (!CountTo(delayDamageTmp_, DamageEffectDelay)) return;
  if (!Quorvel.Player()) return;
  PlayerCharacter& player = *Quorvel.Player();
  if (!player.Inventory || player.Inventory->IsDataEffectPassed(NeedDataEffect)) return;
  DamagePackage hit;
  hit.PureDamage = true;
  hit.Damage = DamageEffect * player.HealthPointMax;
  player.ApplyDamage(hit);
}

bool LevelConfig::HasNPC(std::string_view key) const { return Ext::Has(NPCS, key); }

std::string LevelConfig::GetCanSpawnSceneKey() const { return Chance::Pick(SceneUIDPossible); }

bool LevelConfig::IsCanEatinScene(std::string_view foodTag) const { return Ext::Has(FoodsTag, foodTag); }

void LevelConfig::AddSceneUID(std::string_view uid) {
  if (!uid.empty()) Ext::AddOnce(SceneUIDPossible, uid);
}

bool LevelConfig::IsCanSpawnPet(std::string_view sceneName, std::string_view) const {
  return !SceneUIDPossible.empty() && Scenes::Current() == sceneName;
}

bool LevelConfig::CanFoundFood(const std::vector<std::string>& foods) const {
  return std::ranges::find_first_of(AvailableFood, foods) != AvailableFood.end();
}

void LevelConfig::applyFootStepFX() {
  if (!FootStepFX) return;
  Log::Info("Apply Foot Step FX");
  for (const Ref<CharacterSystem>& character : Find::All<CharacterSystem>()) character->FootStepEffect = FootStepFX;
}

void LevelConfig::ShowBallonSkill() { Show(BallonSkill); }

void LevelConfig::SetupLevel(int level) {
  Level = level;
  if (level < 0 || level >= static_cast<int>(LevelElements.size())) return;
  for (const LevelElement& element : LevelElements) Show(element.LevelObject, false);
  const LevelElement& chosen = LevelElements[static_cast<size_t>(level)];
  Show(chosen.LevelObject);
  ColorStyle = chosen.LightStyle;
  MinionDropLimited = chosen.MinionDropLimited;
}
