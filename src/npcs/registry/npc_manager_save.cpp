#include <algorithm>

#include "core/clock/timers.h"
#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/registry/npc_savers.h"

// The two texts that the save keeps: the records, and what the figures of each scene remember.

namespace {
std::string followersKey() { return "FollowerNPC_" + Quorvel.PlayerUID(); }
// Of a door's key, "home_B17", only the building counts.
std::string buildingOf(const std::string& sceneKey) {
  const std::vector<std::string> parts = Texts::Split(sceneKey, '_');
  if (parts.size() < 2) return sceneKey;
  Log::Info("Set New Key");
  return parts[1];
}
}  // namespace

void NPCManager::OnSaveNPCs() {
  std::string text;
  for (NPCFollower& record : FollowerList) {
    if (IsNPCStayInScene(record)) {
      record.FoodAround = GetFoodCountInScene(record);
      record.GameTimeTmp = GameNow();
    }
    text += record.Text() + '&';
  }
  SaveTool::SetString(followersKey(), text);
}

void NPCManager::LoadNPCs() {
  placing_.Stop();
  FollowerList.clear();
  const std::vector<std::string> records = Ext::ReadList(SaveTool::GetString(followersKey()), '&');
  for (const std::string& record : records) takeOver(NPCFollower::FromText(record));
  if (!records.empty()) Quorvel.SetScore("npc", static_cast<int>(FollowerList.size()));
}

void NPCManager::takeOver(NPCFollower record) {
  if (record.UID.empty() || FindFollowNPCByUID(record.UID)) {
    Log::Info("The follower \"", record.NPCKey, "\" has no identity of its own and is left out");
    return;
  }
  record.SceneKey = IsBuildedScene(record.SceneStay) ? buildingOf(record.SceneKey) : "";
  record.UntilGameTime = GameNow() - std::min(std::max<int64_t>(record.GameTimeTmp, 0), GameNow());
  RemoveFood(record, static_cast<float>(record.UntilGameTime));
  if (record.FoodAround > 0)
    NPCFull(record);
  else
    NPCHungry(record);
  FollowerList.push_back(std::move(record));
  Quorvel.RefreshNPCList = true;
}

void NPCManager::SaveNPCData() {
  for (const Ref<NPCSaveData>& holder : Find::All<NPCSaveData>()) holder->SaveData();
}

void NPCManager::LoadSceneNPC() {
  const std::vector<Ref<NPCCharacter>> people = Find::All<NPCCharacter>();
  const std::string kept = SaveTool::GetString(Str("NPCDATA_", Quorvel.PlayerUID(), '_', Quorvel.SceneName()));
  for (const Record& record : Record::AllIn(kept, '&', ':', 2)) {
    for (const Ref<NPCCharacter>& npc : people)
      if (npc->NPCKey == record.Text(0) && npc->CanSaveData) npc->SavedData = record.Text(1);
  }
}
