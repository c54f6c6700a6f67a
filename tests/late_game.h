#pragma once
#include <string>

#include "characters/player/player_character.h"
#include "characters/status/buff_manager.h"
#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "devtools/cheats/adder_item.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/time/frame.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "persistence/game/character_manager.h"
#include "persistence/game_save.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "skills/skill_manager.h"
#include "world/building/construction_object.h"
#include "world/vehicles/bike.h"

// A character late in its life, for tests and benchmarks: master of a trade, with a farm, buildings, stations at work,
// animals, followers, vehicles, quests and bets. It is made by the game itself, so its save is always of today's form.
//
//   Frame::Start(options);
//   LateGame::Begin(3);  // a merchant stands in the yard, and SaveTool::GetSaveData() is the late save
namespace LateGame {
// Runs frames until it holds, or the seconds are over.
inline bool Within(float seconds, auto holds) {
  for (int left = static_cast<int>(seconds * 60); left > 0 && !holds(); --left) Frame::Run(false);
  return holds();
}
inline void Pass(float seconds) {
  Within(seconds, [] { return false; });
}
inline bool HasArrived() {
  return Quorvel.Player() && Quorvel.IsPlayerLoaded() && Quorvel.IsPlayable && !Quorvel.IsLoadingScene &&
         !Quorvel.playerManager->IsTravelling() && !Quorvel.save->IsRestoring();
}
inline bool Travel(const std::string& scene, const std::string& door) {
  Quorvel.playerManager->Teleport(scene, 0, door);
  return Within(60, HasArrived) && Scenes::Current() == scene;
}

namespace Steps {
inline CharacterInventory& Bag() { return *Quorvel.Player()->Inventory; }
inline Ref<ItemData> Item(const std::string& key) { return Quorvel.itemManager->GetItemDataByItemKey(key); }
inline void Shortcut(const char* method, const std::string& value) { Quorvel.save->object().Send(method, value); }

inline Ref<Object> Put(const std::string& key, float x) {
  Item(key)->Mod.ApplyIDToObject(key);
  return PlayerCharacter::spawnObject(Item(key)->Mod.GetSpawnObject(0), {x, 2}, 0);
}

inline void Refresh() { Find::First<AdderItem>()->Full(); }

inline void Master(int job) {
  PlayerCharacter& player = *Quorvel.Player();
  SkillManager& skills = *SkillManager::OfGame();
  skills.AddSkillByJobIndex(job, false, 1);
  skills.AddSkillByJobIndex(job, false, 2);
  player.ApplyNextLevel(54);
  player.ApplyJobNextLevel(60);
  player.Status.STR = player.Status.AGI = player.Status.INT = 40;
  Pass(1);
  int slot = 0;
  for (const std::shared_ptr<SkillData>& skill : skills.SkillDatas) {
    if (skill->JobIndex != job) continue;
    skills.UpSkill(skill->Skill->ItemKey, skill->SkillIndex % 5);
    if (skill->IsActive && slot < 4) Quorvel.HUD->shortcuts->AddShortCutByItemData(skill->Skill, slot++);
  }
  Find::First<BuffManager>()->PickedBuff(0);
  Refresh();
}

inline void Equip() {
  Bag().AddMoney(2'000'000);
  for (const char* key : {"BACKPACK3", "IRONHELM", "IRONARMOR", "BOOT3", "TAKRUD", "SHIELD3", "AK47", "KATANA"})
    Shortcut("Hold", key);
  Bag().GetCollector("KATANA")->Data = 3;
  Shortcut("Grant", "AMMO:500,BULLET:500,HOE,HAMMER,POT,WATERCUP,WOOD:8,METAL:4,RICE:4,FISH:3,MILK:2,CORNSEED:5");
  Quorvel.HUD->SetFavoriteThing(Item("AWP3"));
}

// Half of the quests of many people are done, and the next one runs.
inline void Quests() {
  PlayerQuestsManager& log = *Quorvel.playerQuest;
  for (const char* giver : {"MIB", "FRM", "JAY", "BEAR", "CHIN", "MONK", "FISHERMAN", "OLD", "MAY", "NEC", "GEN"}) {
    const auto& quests = NPCManager::GetNPCQuestList(giver)->QuestAll;
    for (size_t i = 0; i < quests.size() / 2; ++i) log.AddCompleteKey(quests[i]->QuestKey);
    log.AddQuestToIncompleteList(quests[quests.size() / 2].record);
    log.ApplyContact(giver);
    Quorvel.relationshipManager->SetRelationShip(giver, 4);
  }
  log.AddedDoingQuest(log.InCompleteQuest[0].QuestInstance->QuestKey, 1000);
  Shortcut("Defeat", "RAT:3");
  Quorvel.playerManager->SetEvented("UPGRADED");
}

inline void Cook(CrafterSystem& station, std::string_view key) {
  station.PreInventory = Bag();
  for (const CraftOffer& offer : station.GetCraftAble())
    if (offer->Recipe->ItemKey == key) station.Craft(offer, 2);
}

inline void Farm() {
  constexpr const char* crops[] = {"CORNSEED", "TOMATOSEED", "BANANASEED"};
  for (int i = 0; i < 12; ++i)
    for (const char* key : {"HOE", crops[i % 3]}) Put(key, 42 + static_cast<float>(i))->Send("GetWet");
  float x = 24;
  for (const char* key : {"IRONSPRINKER", "PUMP", "TROUGH", "TRAP", "LAMP", "CAMPFIRE", "TENT"}) Put(key, x += 2);
  const Ref<Object> chest = Put("CHEST", 54), bench = Put("WORKBENCH", 55);
  x = 51;
  for (const char* key : {"CHICKFARM", "FARM", "HOMEPLAN", "TANK"}) {
    const Ref<ConstructionObject> site = Put(key, x += 6)->Get<ConstructionObject>();
    Pass(0.1f);
    site->ApplyData(Str(site->Processing.size(), ",0,0"));
  }
  Pass(3);
  chest->Get<CharacterInventory>()->AddItemByItemData(Item("STONE"), 20);
  chest->Get<CharacterInventory>()->AddItemByItemData(Item("KNIFT"), 1);
  Cook(*bench->Get<CrafterSystem>(), "NAIL");
  Quorvel.itemManager->DropItem("COCONUT", 2, {20, 1}, false, false, 100000, "");
}

inline void Herd() {
  float x = 60;
  for (const char* key : {"COW", "BUFFALO", "CHICK", "FPIGKID", "POKE", "BIKE2", "HORSE"})
    Bag().SpawnNPC(Item(key)->Mod.GetSpawnObject(0), 1, {x += 2, 2}, false);
  Pass(1);
  for (const char* key : {"COW", "BUFFALO", "CHICK", "FPIGKID"})
    Quorvel.npcManger->RemoveFollowNPCByUID(Facade::GetSceneNPCByKey(key)->UID);
}

inline void Bets() {
  Quorvel.HUD->OpenInvester({});
  Pass(0.1f);
  GUIInvester& market = *Quorvel.HUD->InvesterSkillDialog;
  market.LookGraph(1);
  market.SellPrice = 5000;
  market.PressUp();
  Quorvel.HUD->CloseAll();
}
}  // namespace Steps

// The engine must run, with an empty world. False: the character didn't get everywhere.
inline bool Begin(int job) {
  Object::Copy(Templates::Load("Game/Root"));
  Object::Copy(Templates::Load("HUD/HUD"));
  Quorvel.character->RegisterPlayer(Quorvel.GetUniqueID(), "1,1,1", "Veteran", 0);
  Quorvel.character->SelectPlayer(Quorvel.character->GetPlayers().back().UID);
  Quorvel.IsPlaying = true;
  Scenes::Load("myhouse");
  Pass(0.1f);
  Quorvel.StopWaiting("loadingscene");
  if (!Within(60, HasArrived)) return false;
  Quorvel.timer->TimeTravel(60.2f * Quorvel.timer->SecPerDay);  // by day, when people are where they work
  Steps::Master(job);
  Steps::Equip();
  Steps::Cook(*Find::Named("HomeStove")->Get<CrafterSystem>(), "RICECOOKED");
  Steps::Quests();

  for (const auto& [companion, scene] : {std::pair("JAY", "village"), {"BEAR", "waterfall"}}) {
    if (!Travel(scene, "") || !Facade::GetSceneNPCByKey(companion)) return false;
    Facade::GetSceneNPCByKey(companion)->object().Send("FollowMe");
  }

  if (!Travel("home", "home_village")) return false;
  Steps::Farm();
  Steps::Herd();
  Steps::Bets();
  Pass(4);
  Steps::Refresh();
  Quorvel.playerManager->SaveAtOnce();
  return true;
}
}  // namespace LateGame
