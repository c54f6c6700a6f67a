#include <algorithm>
#include <limits>

#include "characters/player/player_character.h"
#include "core/clock/game_world.h"
#include "core/ext/tell.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "engine/objects/scenes.h"
#include "items/inventory/character_inventory.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "world/farming/peting_object.h"

// How the animals live that live with the player.

namespace {
bool isWell(const NPCFollower& follower) { return !follower.IsHungry && follower.IsSicked <= 0; }

// Some players raise animals faster.
float growingTime() {
  const Ref<PlayerManager> manager = Quorvel.playerManager;
  if (!manager || !manager->Player || !manager->Player->Inventory) return 1;
  const float discount = manager->Player->Inventory->SkilledValue.SkilledPettingDayDiscount;
  return discount > 0 ? discount : 1;
}
}  // namespace

void NPCManager::UpdateAllNPC(float time) {
  for (size_t i = 0; i < FollowerList.size(); ++i) {
    NPCFollower& follower = FollowerList[i];
    follower.AgeCount += time;
    if (!follower.CanFarm) continue;
    if (follower.HasNext && isWell(follower)) follower.NewAgeTime += time;
    if (!follower.NpcCharacter) {
      follower.NpcCharacter = FindSceneNPCbyNPCUID(follower.UID);
    } else {
      if (growUp(follower)) return;  // one at a time; it changes this very list
      fallSick(follower, time);
    }
    produce(follower, time);
    eat(follower, time);
  }
}

bool NPCManager::growUp(NPCFollower& follower) {
  if (!follower.HasNext || !isWell(follower) || follower.NewAgeTime < growingTime() * follower.NewAgeTimeMax)
    return false;
  Tell(follower.NpcCharacter, "NewAgeSpawn", std::string(follower.UID));
  return true;
}

void NPCManager::fallSick(NPCFollower& follower, float time) {
  if (!follower.NpcCharacter->IsCanSick) return;
  const bool isWet = Quorvel.SceneConfig && Quorvel.SceneConfig->HasSky && Quorvel.world && Quorvel.world->IsRaining;
  if (isWet) follower.IsSicked += time;
  follower.NpcCharacter->IsSicked = follower.IsSicked;
  follower.NpcCharacter->Spawned = follower.IsSpawned;
}

void NPCManager::produce(NPCFollower& follower, float time) {
  if (follower.SpawnResTime >= follower.SpawnResTimeMax) {
    if (!follower.CanAutoSpawnRes)
      follower.IsSpawned = true;
    else if (follower.NpcCharacter)
      Tell(follower.NpcCharacter, "SpawnResult");
  } else if (isWell(follower)) {
    follower.SpawnResTime += time;
  }
  if (!isWell(follower)) follower.IsSpawned = false;
}

void NPCManager::eat(NPCFollower& follower, float time) {
  if (follower.HungryCount >= follower.HungryCountMax)
    follower.IsHungry = true;
  else
    follower.HungryCount += time;
  if (follower.IsHungry && GetFoodCountInScene(follower) > 0) {
    ++follower.HungryEat;
    Run(removeFood(follower.UID, follower.FoodUsed));
  }
  if (follower.IsHungry && follower.HungryEat >= follower.HungryEatMax) {
    follower.HungryCount = follower.HungryEat = 0;
    follower.IsHungry = false;
  }
  follower.HungryEat = std::clamp(follower.HungryEat, 0.0f, std::max(0.0f, follower.HungryEatMax));
  follower.HungryCount = std::clamp(follower.HungryCount, 0.0f, std::max(0.0f, follower.HungryCountMax));
}

float NPCManager::GetFoodCountInScene(const NPCFollower& follwer) const {
  const Ref<LevelConfig> scene = Quorvel.SceneConfig;
  const auto feeds = [&](const std::string& tag) { return scene->IsCanEatinScene(tag); };
  if (scene && scene->SceneName == follwer.SceneStay && std::ranges::any_of(follwer.FoodTag, feeds))
    return std::numeric_limits<float>::max();
  const Ref<PetingObject> trough = Find::First<PetingObject>();
  if (!trough || trough->FoodHas <= 0) return 0;
  const auto takes = [&](const std::string& tag) { return trough->IsCanEat(tag); };
  return std::ranges::any_of(follwer.FoodTag, takes) ? trough->FoodHas : 0;
}

// Eating takes a moment. By then the record may have changed, or be gone.
Routine NPCManager::removeFood(std::string uid, float time) {
  co_await Seconds(3.3f);
  auto follower = std::ranges::find(FollowerList, uid, &NPCFollower::UID);
  const Ref<PetingObject> trough = Find::First<PetingObject>();
  if (follower == FollowerList.end() || !trough || follower->SceneStay != Scenes::Current()) co_return;
  for (const std::string& tag : follower->FoodTag)
    if (trough->IsCanEat(tag) && trough->FoodHas > 0) trough->Eat(time * follower->FoodUsed);
}
