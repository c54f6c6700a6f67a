#include "npcs/registry/npc_manager.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "npcs/character/brides.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_minion.h"
#include "npcs/relationships/relationship_manager.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "quests/log/npc_quest_list.h"

RECORD(NPCOldStay) { FIELDS(NPCKey, Scene) }
RECORD(NPCOnTime) { FIELDS(Key, Scene, Start, End) }
DESCRIBE(NPCManager, Component) {
  FIELDS(CanFollowingCount, NPCMustStay, DaySchedule, SceneCanStayIfWedded, NPCMustMultiple, SceneBuilded)
}

namespace {
std::vector<Ref<NPCCharacter>> everybody() { return Templates::All<NPCCharacter>("NPCS"); }

Ref<NPCCharacter> firstInScene(const auto& test) {
  for (Component* live : Find::ActiveOf(ClassOf<NPCCharacter>()))
    if (auto* npc = static_cast<NPCCharacter*>(live); test(*npc)) return npc;
  return {};
}

bool givesQuest(const NPCQuestList& giver, std::string_view key) {
  return std::ranges::any_of(giver.QuestAll, [&](const auto& quest) { return quest && quest->QuestKey == key; });
}

void copyTraits(const NPCCharacter& npc, NPCFollower& record) {
  record.FoodUsed = npc.FoodUsed;
  record.Name = npc.Name;
  record.NPCKey = npc.NPCKey;
  record.UID = npc.UID;
  record.HungryCountMax = npc.HungryCountMax;
  record.EatNum = npc.EatingNum;
  record.HungryEatMax = npc.HungryEatMax;
  record.SpawnResTimeMax = npc.SpawnCountMax;
  record.CanFarm = npc.CanFarm;
  record.CanSpawnRes = npc.CanSpawn;
  record.CanAutoSpawnRes = npc.AutomaticSpawn;
  record.FoodTag = npc.FoodTag;
  record.NewAgeTimeMax = npc.NewAgeTimeMax;
  record.HasNext = npc.HasNext;
  record.IsSicked = npc.IsSicked;
}
}  // namespace

// --- the catalogue and the templates

void NPCManager::enabled() {
  SetupNPCOnTimes();
  NPCDatas.clear();
  for (const Ref<NPCCharacter>& npc : everybody())
    NPCDatas.push_back({npc->NPCKey, npc->NameENG, npc->Name, npc->Icon, npc->MaxRelationShip});
}

NPC* NPCManager::GetNPCData(std::string_view npcKey) {
  const auto found = std::ranges::find(NPCDatas, Facade::RemoveIntegers(npcKey), &NPC::NPCKey);
  return found == NPCDatas.end() ? nullptr : &*found;
}

Ref<NPCCharacter> NPCManager::FindNPCObjectResourceByKey(std::string_view npckey) {
  // Nearly all are filed under their key, which also tells the original from its variants.
  if (const std::string path = Str("NPCS/", npckey); Templates::Exists(path))
    if (Ref<NPCCharacter> npc = Templates::Load<NPCCharacter>(path); npc && npc->NPCKey == npckey) return npc;
  for (const Ref<NPCCharacter>& npc : everybody())
    if (npc->NPCKey == npckey) return npc;
  return {};
}

Ref<NPCQuestList> NPCManager::GetNPCQuestList(std::string_view npcKey) {
  const Ref<NPCCharacter> npc = FindNPCObjectResourceByKey(npcKey);
  return npc ? npc->Get<NPCQuestList>() : nullptr;
}

std::string NPCManager::IsWhoSellingThings(std::string_view itemKey) {
  for (const Ref<NPCCharacter>& npc : everybody())
    if (Ref<CharacterInventory> goods = npc->object().GetBelow<CharacterInventory>())
      for (const std::vector<ItemStack>& stacks : {goods->Items, goods->StarterItem})
        for (const ItemStack& stack : stacks)
          if (stack && stack->Item && stack->Item->ItemKey == itemKey) return npc->NPCKey;
  return "";
}

Ref<NPCCharacter> NPCManager::FindResorcesSimpleNPCbyQuestKey(std::string_view questKey) {
  return FindNPCObjectResourceByKey(Facade::RemoveIntegers(questKey));
}

Ref<NPCCharacter> NPCManager::FindResorcesNPCbyQuestKey(std::string_view questKey) {
  Log::Info("Find Resources by quest key ", questKey);
  for (const Ref<NPCQuestList>& giver : Templates::All<NPCQuestList>("NPCS"))
    if (givesQuest(*giver, questKey)) return giver->Get<NPCCharacter>();
  return {};
}

// --- the figures of this scene

Ref<NPCCharacter> NPCManager::FindSceneNPCByNPCKey(std::string_view npckey) {
  return firstInScene([&](const NPCCharacter& npc) { return npc.NPCKey == npckey; });
}

Ref<NPCCharacter> NPCManager::FindSceneNPCbyNPCKey(std::string_view npcKey) {
  Log::Info("Find Scene NPC By Key ", npcKey);
  return FindSceneNPCByNPCKey(npcKey);
}

Ref<NPCCharacter> NPCManager::FindSceneNPCbyNPCUID(std::string_view uid) {
  return firstInScene([&](const NPCCharacter& npc) { return npc.UID == uid && !npc.object().IsDoomed(); });
}

Ref<NPCQuestList> NPCManager::FindSceneNPCbyQuestKey(std::string_view key) {
  Log::Info("Find Scene NPC By Quest Key ", key);
  for (const Ref<NPCQuestList>& giver : Find::All<NPCQuestList>())
    if (givesQuest(*giver, key)) return giver;
  return {};
}

void NPCManager::RemoveNPCInSceneByUID(std::string_view uid) {
  Log::Info("Remove NPC In Scene By UID");
  const Ref<NPCCharacter> found = firstInScene([&](const NPCCharacter& npc) { return npc.UID == uid && !npc.IsProp; });
  if (!found) return;
  Log::Info("Remove NPC in scene");
  found->object().Destroy();
}

void NPCManager::RemoveNPCByKey(std::string_view key) {
  Log::Info("Remove NPC by Key ", key);
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->NPCKey == key && !npc->IsProp) npc->object().Destroy();
}

void NPCManager::removeOnSceneNPCObjByUID(std::string_view uid) {
  Log::Info("remove On Scene NPC By UID ", uid);
  const std::vector<Ref<NPCMinion>> minions = Find::All<NPCMinion>();
  const auto found = std::ranges::find(minions, uid, &NPCMinion::UID);
  if (found == minions.end() || (*found)->IsProp) return;
  Log::Info("Remove on scene NPC by UID");
  (*found)->object().Destroy();
}

// --- the records

NPCFollower* NPCManager::FindFollowNPCByUID(std::string_view uid) {
  if (uid.empty()) return nullptr;  // all the wild ones have this one
  const auto found = std::ranges::find(FollowerList, uid, &NPCFollower::UID);
  return found == FollowerList.end() ? nullptr : &*found;
}

bool NPCManager::IsFollowing(std::string_view key) const {
  return std::ranges::any_of(FollowerList, [&](const NPCFollower& f) { return f.NPCKey == key && f.IsFollowing(); });
}

bool NPCManager::IsInFollowing(std::string_view key) const {
  return std::ranges::find(FollowerList, key, &NPCFollower::NPCKey) != FollowerList.end();
}

bool NPCManager::IsNPCFollowingbyNPCUID(std::string_view uid) const {
  return std::ranges::any_of(FollowerList, [&](const NPCFollower& f) { return f.UID == uid && f.IsFollowing(); });
}

int NPCManager::GetFollowCount() const {
  return static_cast<int>(std::ranges::count_if(FollowerList, &NPCFollower::IsFollowing));
}

int NPCManager::CountStaying(std::string_view scene, std::string_view sceneKey) const {
  const auto staysThere = [&](const NPCFollower& f) { return f.SceneStay == scene && f.SceneKey == sceneKey; };
  return static_cast<int>(std::ranges::count_if(FollowerList, staysThere));
}

std::string NPCManager::GetStay(std::string_view npcKey) const {
  const auto found = std::ranges::find(FollowerList, npcKey, &NPCFollower::NPCKey);
  return found == FollowerList.end() ? "" : found->SceneStay;
}

void NPCManager::SetStay(std::string_view npcKey, std::string_view sceneStay, std::string_view sceneKey) {
  const auto found = std::ranges::find(FollowerList, npcKey, &NPCFollower::NPCKey);
  if (found == FollowerList.end()) return;
  found->SceneStay = sceneStay;
  found->SceneKey = sceneKey;
  Log::Info("Set <color=yellow>", npcKey, "</color> to <color=yellow>", sceneStay, "</color>");
}

void NPCManager::SetSceneUID(std::string_view uid, std::string_view sceneuid) {
  for (NPCFollower& record : FollowerList)
    if (record.UID == uid) record.SceneKey = sceneuid;
}

void NPCManager::AddNPC(Ref<NPCCharacter> newNpc, std::string sceneStay, std::string sceneStayUID) {
  if (!newNpc) return;
  if (newNpc->UID.empty()) newNpc->UID = Quorvel.GetUniqueID();
  NPCFollower* record = FindFollowNPCByUID(newNpc->UID);
  if (!record) {
    record = &FollowerList.emplace_back();
    Quorvel.RefreshNPCList = true;
  }
  copyTraits(*newNpc, *record);
  record->NpcCharacter = newNpc;
  record->SceneStay = std::move(sceneStay);
  record->SceneKey = std::move(sceneStayUID);
  if (GetFoodCountInScene(*record) <= 0) return;
  NPCFull(*record);
  RemoveFood(*record, record->FoodUsed * static_cast<float>(record->UntilGameTime));
}

void NPCManager::RemoveFollowNPCByUID(std::string_view uid) {
  NPCFollower* record = FindFollowNPCByUID(uid);
  if (!record || !Quorvel.sceneLoader) return;
  record->SceneKey = Quorvel.sceneLoader->SceneKey;
  record->SceneStay = Quorvel.sceneLoader->SceneLoaded;
}

void NPCManager::RemoveFollowNPCByNPCKey(std::string_view key) {
  const auto found = std::ranges::find(FollowerList, key, &NPCFollower::NPCKey);
  if (found != FollowerList.end()) FollowerList.erase(found);
}

void NPCManager::RemoveNPC(Ref<NPCCharacter> npc) {
  if (!npc) return;
  std::erase_if(FollowerList, [&](const NPCFollower& record) { return record.UID == npc->UID; });
  Refresh();
}

// A spouse and a bought dog have no home but the player's, and are found there. All others leave the records.
void NPCManager::HasFallen(std::string_view uid) {
  NPCFollower* record = FindFollowNPCByUID(uid);
  if (!record) return;
  const Bride* bride = Bride::Of(record->NPCKey);
  if (bride ? bride->IsWed() : IsBoughtDog(*record)) {
    record->SceneStay = "myhouse";
    record->SceneKey = "";
  } else {
    std::erase_if(FollowerList, [&](const NPCFollower& fallen) { return fallen.UID == uid; });
  }
  Refresh();
}

// The one of the village has the id that its template names.
bool NPCManager::IsBoughtDog(const NPCFollower& companion) {
  const Ref<NPCCharacter> form = FindNPCObjectResourceByKey(companion.NPCKey);
  return form && !form->UID.empty() && form->UID != companion.UID;
}

void NPCManager::NPCUnfollowing() {
  Log::Info("NPC <color=yellow>Unfollowing</color>");
  for (const Bride& bride : kBrides) {
    if (bride.IsWed()) continue;
    std::erase_if(FollowerList, [&](const NPCFollower& record) { return record.NPCKey == bride.Key; });
    Refresh();
    for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
      if (npc->NPCKey != bride.Key || npc->IsProp) continue;
      Log::Info("Remove ", bride.LogName);
      npc->object().Destroy();
    }
  }
}

void NPCManager::Refresh() {
  if (Ref<GUINPCFollowerList> panel = GUINPCFollowerList::OfHUD()) panel->UpdateNPCList();
}

void NPCManager::TellParting(const NPCCharacter& npc, bool staysHere) {
  Notice(staysHere ? "Waits here: your company is full" : "Goes home: your company is full",
         staysHere ? "ขอรอตรงนี้ เพื่อนร่วมทางครบแล้ว" : "ขอกลับบ้านก่อน เพื่อนร่วมทางครบแล้ว", npc.Icon, npc.UID);
}

bool NPCManager::IsOldScene(std::string_view scene, std::string_view key) const {
  return std::ranges::any_of(NPCMustStay,
                             [&](const NPCOldStay& stay) { return stay.NPCKey == key && stay.Scene == scene; });
}

bool NPCManager::IsBuildedScene(std::string_view sceneNPC) const { return Ext::Has(SceneBuilded, sceneNPC); }

bool NPCManager::canStay(std::string_view scene) const { return Ext::Has(SceneCanStayIfWedded, scene); }

bool NPCManager::IsNPCStayInScene(const NPCFollower& npc) const {
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!place || (!place->hasPet && !Ext::Has(Kinds::Get().ClosestFriends, npc.NPCKey))) return false;
  if (npc.IsFollowing()) return place->HasFollower;
  if (npc.SceneStay != Scenes::Current()) return false;
  // One who was left during this visit is filed under the door of arrival.
  const bool wasJustLeft = Quorvel.sceneLoader && npc.SceneKey == Quorvel.sceneLoader->SceneKey;
  return wasJustLeft || npc.SceneKey.empty() || npc.SceneKey == place->SceneKey || place->HasNPC(npc.NPCKey);
}

void NPCManager::SetRelationLevelByKey(std::string_view key, int level) {
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->SetRelationShip(key, level);
}

void NPCManager::SetRelationLevelByKeyNoOver(std::string_view key, int level) {
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->SetRelationShipNoOver(key, level);
}
