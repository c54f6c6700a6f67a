#include "npcs/registry/npc_manager.h"

#include <algorithm>

#include "core/clock/game_timer.h"
#include "core/ext/lists.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/objects/templates.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "npcs/character/npc_character.h"

RECORD(NPCOldStay) { FIELDS(NPCKey, Scene) }
RECORD(NPCOnTime) { FIELDS(Key, Scene, Start, End) }
DESCRIBE(NPCManager, Component) {
  FIELDS(CanFollowingCount, NPCMustStay, NpcOnTime, SceneCanStayIfWedded, NPCMustMultiple, SceneBuilded)
}

namespace {
bool isFollowing(const NPCFollower& follower) { return follower.SceneStay == "Following"; }
}  // namespace

bool NPCManager::IsFollowing(std::string_view key) const {
  return std::ranges::any_of(FollowerList, [&](const NPCFollower& f) { return f.NPCKey == key && isFollowing(f); });
}

bool NPCManager::IsInFollowing(std::string_view key) const {
  return std::ranges::find(FollowerList, key, &NPCFollower::NPCKey) != FollowerList.end();
}

int NPCManager::GetFollowCount() const { return static_cast<int>(std::ranges::count_if(FollowerList, isFollowing)); }

std::string NPCManager::GetStay(std::string_view npcKey) const {
  auto found = std::ranges::find(FollowerList, npcKey, &NPCFollower::NPCKey);
  return found == FollowerList.end() ? "" : found->SceneStay;
}

bool NPCManager::IsBuildedScene(std::string_view sceneNPC) const { return Lists::Has(SceneBuilded, sceneNPC); }

bool NPCManager::IsOldScene(std::string_view scene, std::string_view key) const {
  return std::ranges::any_of(NPCMustStay,
                             [&](const NPCOldStay& stay) { return stay.NPCKey == key && stay.Scene == scene; });
}

// Who has no hours is always there, and so are the closest friends while they follow the player.
bool NPCManager::IsNPCInTime(std::string_view key) const {
  if (Lists::Has(Kinds::Get().ClosestFriends, key) && IsFollowing(key)) return true;
  const float hour = Quorvel.timer ? Quorvel.timer->WorldDate.deltaHour : 0;
  bool hasHours = false;
  for (const NPCOnTime& row : NpcOnTime) {
    if (row.Key != key) continue;
    if (row.Start <= hour && hour <= row.End) return true;
    hasHours = true;
  }
  return !hasHours;
}

std::string NPCManager::IsWhoSellingThings(std::string_view itemKey) {
  for (const Ref<NPCCharacter>& npc : Templates::All<NPCCharacter>("NPCS"))
    if (Ref<CharacterInventory> goods = npc->object().GetBelow<CharacterInventory>())
      for (const std::vector<ItemStack>& stacks : {goods->Items, goods->StarterItem})
        for (const ItemStack& stack : stacks)
          if (stack && stack->Item && stack->Item->ItemKey == itemKey) return npc->NPCKey;
  return "";
}

Ref<NPCCharacter> NPCManager::FindSceneNPCByNPCKey(std::string_view npckey) {
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->NPCKey == npckey) return npc;
  return {};
}

Ref<NPCCharacter> NPCManager::FindSceneNPCbyNPCUID(std::string_view uid) {
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->UID == uid) return npc;
  return {};
}

void NPCManager::AddNPC(Ref<NPCCharacter> newNpc, const std::string& sceneStay, const std::string& sceneStayUID) {
  if (!newNpc) return;
  auto found = std::ranges::find(FollowerList, newNpc->UID, &NPCFollower::UID);
  if (found == FollowerList.end()) {
    found = FollowerList.emplace(FollowerList.end());
    Quorvel.RefreshNPCList = true;
  }
  const NPCCharacter& npc = *newNpc;
  found->NpcCharacter = newNpc;
  found->FoodUsed = npc.FoodUsed;
  found->Name = npc.Name;
  found->NPCKey = npc.NPCKey;
  found->UID = npc.UID;
  found->HungryCountMax = npc.HungryCountMax;
  found->EatNum = npc.EatingNum;
  found->HungryEatMax = npc.HungryEatMax;
  found->SpawnResTimeMax = npc.SpawnCountMax;
  found->CanFarm = npc.CanFarm;
  found->CanSpawnRes = npc.CanSpawn;
  found->CanAutoSpawnRes = npc.AutomaticSpawn;
  found->FoodTag = npc.FoodTag;
  found->NewAgeTimeMax = npc.NewAgeTimeMax;
  found->HasNext = npc.HasNext;
  found->IsSicked = npc.IsSicked;
  found->SceneStay = sceneStay;
  found->SceneKey = sceneStayUID;
  if (GetFoodCountInScene(*found) <= 0) return;
  found->HungryCount = 0;
  found->HungryEat = found->HungryEatMax;
  found->IsHungry = false;
  Run(removeFood(found->UID, found->FoodUsed * static_cast<float>(found->UntilGameTime)));
}
