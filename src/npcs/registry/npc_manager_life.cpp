#include <algorithm>
#include <limits>

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "world/farming/peting_object.h"

// The hours of the villagers, and how the animals live that live with the player.

namespace {
// Some players raise animals faster.
float growingTime() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const float discount = bag ? bag->SkilledValue.SkilledPettingDayDiscount : 0;
  return discount > 0 ? discount : 1;
}

// The first that has something for it: where several stand, some may be empty.
Ref<PetingObject> troughFor(const NPCFollower& animal) {
  for (const Ref<PetingObject>& trough : Find::All<PetingObject>()) {
    const auto feeds = [&](const std::string& tag) { return trough->IsCanEat(tag); };
    if (trough->FoodHas > 0 && std::ranges::any_of(animal.FoodTag, feeds)) return trough;
  }
  return {};
}
}  // namespace

// Who has no hours is always there, and so are the closest friends while they follow the player.
bool NPCManager::IsNPCInTime(std::string_view key) const {
  if (Ext::Has(Kinds::Get().ClosestFriends, key) && IsFollowing(key)) return true;
  const float hour = Quorvel.timer ? Quorvel.timer->WorldDate.deltaHour : 0;
  bool hasHours = false;
  for (const NPCOnTime& row : NpcOnTime) {
    if (row.Key != key) continue;
    if (row.Start <= hour && hour <= row.End) return true;
    hasHours = true;
  }
  return !hasHours;
}

std::string NPCOnTime::Hours() const {
  const auto clock = [](float hour) { return Numbers::Padded(Numbers::ToInt(hour), 2) + ":00"; };
  return Str(clock(Start), '-', clock(End));
}

void NPCManager::UpdateAllNPC(float time) {
  Ref<NPCCharacter> growing;  // one at a time, and last: it changes this very list
  for (NPCFollower& follower : FollowerList) {
    follower.AgeCount += time;
    if (!follower.CanFarm) continue;
    if (follower.HasNext && follower.IsWell()) follower.NewAgeTime += time;
    if (!follower.NpcCharacter) {
      follower.NpcCharacter = FindSceneNPCbyNPCUID(follower.UID);
    } else {
      if (!growing && isGrown(follower)) growing = follower.NpcCharacter;
      fallSick(follower, time);
    }
    produce(follower, time);
    eat(follower, time);
  }
  if (growing) growing->NewAgeSpawn(growing->UID);
}

bool NPCManager::isGrown(const NPCFollower& follower) {
  return follower.HasNext && follower.IsWell() && follower.NewAgeTime >= growingTime() * follower.NewAgeTimeMax &&
         follower.NpcCharacter->HasNext;
}

// A cure holds until the rain is over.
void NPCManager::fallSick(NPCFollower& follower, float time) {
  if (!Quorvel.world || !Quorvel.world->IsRaining) follower.IsSicked = std::max(follower.IsSicked, 0.0f);
  const bool isWet = Quorvel.world && Quorvel.world->RainsHere();
  if (isWet && follower.NpcCharacter->IsCanSick) follower.IsSicked += time;
  follower.NpcCharacter->IsSicked = follower.IsSicked;
  follower.NpcCharacter->Spawned = follower.IsSpawned;
}

void NPCManager::produce(NPCFollower& follower, float time) {
  if (follower.SpawnResTime >= follower.SpawnResTimeMax) {
    if (!follower.CanAutoSpawnRes)
      follower.IsSpawned = follower.CanSpawnRes;  // the young give nothing yet
    else if (follower.NpcCharacter)
      follower.NpcCharacter->SpawnResult();
  } else if (follower.IsWell()) {
    follower.SpawnResTime += time;
  }
  if (!follower.IsWell()) follower.IsSpawned = false;
}

void NPCManager::eat(NPCFollower& follower, float time) {
  if (follower.HungryCount >= follower.HungryCountMax)
    follower.IsHungry = true;
  else
    follower.HungryCount += time;
  if (follower.IsHungry && GetFoodCountInScene(follower) > 0) {
    ++follower.HungryEat;
    RemoveFood(follower, follower.FoodUsed);  // times FoodUsed again: a bite is its square
  }
  if (follower.IsHungry && follower.HungryEat >= follower.HungryEatMax) {
    follower.HungryCount = follower.HungryEat = 0;
    follower.IsHungry = false;
  }
  follower.HungryEat = std::clamp(follower.HungryEat, 0.0f, std::max(0.0f, follower.HungryEatMax));
  follower.HungryCount = std::clamp(follower.HungryCount, 0.0f, std::max(0.0f, follower.HungryCountMax));
}

void NPCManager::NPCHungry(NPCFollower& npc) {
  npc.IsHungry = true;
  npc.HungryEat = 0;
  npc.HungryCount = npc.HungryCountMax;
}

void NPCManager::NPCFull(NPCFollower& npc) {
  npc.IsHungry = false;
  npc.HungryCount = 0;
  npc.HungryEat = npc.HungryEatMax;
}

float NPCManager::GetFoodCountInScene(const NPCFollower& follwer) const {
  const Ref<LevelConfig> scene = Quorvel.SceneConfig;
  const auto feeds = [&](const std::string& tag) { return scene->IsCanEatinScene(tag); };
  if (scene && scene->SceneName == follwer.SceneStay && std::ranges::any_of(follwer.FoodTag, feeds))
    return std::numeric_limits<float>::max();
  const Ref<PetingObject> trough = troughFor(follwer);
  return trough ? trough->FoodHas : 0;
}

void NPCManager::RemoveFood(const NPCFollower& follwer, float time) { Run(removeFood(follwer.UID, time)); }

// Eating takes a moment. By then the record may have changed, or be gone.
Routine NPCManager::removeFood(std::string uid, float time) {
  co_await Seconds(3.3f);
  const NPCFollower* follower = FindFollowNPCByUID(uid);
  const Ref<PetingObject> trough = follower ? troughFor(*follower) : nullptr;
  if (!trough || follower->SceneStay != Scenes::Current()) co_return;
  for (const std::string& tag : follower->FoodTag)
    if (trough->IsCanEat(tag) && trough->FoodHas > 0) trough->Eat(time * follower->FoodUsed);
}
