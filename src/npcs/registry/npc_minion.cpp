#include "npcs/registry/npc_minion.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/end_talk.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "world/resources/consume_pack.h"

DESCRIBE(NPCMinion, Component) {
  FIELDS(IsProp)
  METHOD(SetFollow, Ref<Object>)
  METHOD(SetFollow)
  METHODS(FollowMe, Release, OnSetLeader, ReceiveItemPack, NPCRelationUp, RelationUp, NPCLove, NPCBuba)
}

namespace {
bool hasRoomHere() {
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!place || !Quorvel.sceneLoader) return false;
  const int dropped = Quorvel.npcManger->CountStaying(Quorvel.sceneLoader->SceneLoaded, place->SceneKey);
  Log::Info("<color=yellow>", Quorvel.sceneLoader->SceneKey, "</color> This scene have <color=yellow>x", dropped,
            "</color> dropped!");
  return dropped < place->MinionDropLimited;
}

// The first of the panel gives up its place: it stays here, or goes home where there is no room.
void letFirstFollowerGo() {
  const Ref<GUINPCFollowerList> panel = GUINPCFollowerList::OfHUD();
  const Ref<GUINPCFollower> first = panel && !panel->GUIFollwer.empty() ? panel->GUIFollwer.front() : nullptr;
  if (!first) return;
  const bool hasRoom = hasRoomHere();
  const std::string uid = first->UID;
  const Ref<NPCCharacter> npc = first->MyNPC;
  first->Release();
  NPCFollower* record = Quorvel.npcManger->FindFollowNPCByUID(uid);
  const bool staysHere = !record || (hasRoom && !record->IsFollowing());
  if (npc) NPCManager::TellParting(*npc, staysHere);
  if (staysHere) return;
  record->SceneKey = "";
  record->SceneStay = "home";
  Log::Info("Reacged Limit! <color=#00ff33>Release!</color> at home");
}
}  // namespace

void NPCMinion::created() { character = Get<CharacterSystem>(); }

std::string NPCMinion::Path() const { return character ? character->Path : ""; }
std::string NPCMinion::UID() const { return character ? character->UID : ""; }

void NPCMinion::SetFollow() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  SetFollow(player ? Ref<Object>(player->object()) : nullptr);
}

void NPCMinion::SetFollow(Ref<Object> player) {
  EndTalk();
  const Ref<NPCManager> all = Quorvel.npcManger;
  if (!player || !all) return;
  if (all->GetFollowCount() >= all->CanFollowingCount && !all->IsNPCFollowingbyNPCUID(UID())) letFirstFollowerGo();
  follow(player);
  NPCManager::Refresh();
}

void NPCMinion::follow(const Ref<Object>& player) {
  if (Ref<AIController> brain = Get<AIController>()) brain->Leader = player;
  const Ref<NPCCharacter> npc = Get<NPCCharacter>();
  if (!npc) return;
  Log::Info("จูง <color=yellow>", npc->NPCKey, "</color>");
  npc->SceneStay = NPCFollower::kFollowing;
  Quorvel.npcManger->AddNPC(npc, npc->SceneStay, npc->SceneUID);
}

void NPCMinion::Release() {
  Quorvel.RefreshNPCList = true;
  const Ref<NPCManager> all = Quorvel.npcManger;
  if (Ref<NPCCharacter> npc = Get<NPCCharacter>(); npc && all) {
    all->RemoveFollowNPCByUID(npc->UID);
    if (npc->AI) npc->AI->RemoveLeader();
    const NPCFollower* record = npc->Record();
    if (record && all->IsOldScene(Quorvel.SceneName(), npc->NPCKey) && !NPCManager::IsBoughtDog(*record))
      all->RemoveNPC(npc);
  }
  NPCManager::Refresh();
}

void NPCMinion::OnSetLeader(bool) { NPCManager::Refresh(); }

void NPCMinion::ReceiveItemPack(ConsumePack& pack) {
  if (Ref<PlayerCharacter> player = Quorvel.Player()) player->ReceiveItemPack(pack);
}

void NPCMinion::befriend(const char* logLine) {
  const Ref<NPCCharacter> npc = Get<NPCCharacter>();
  if (!npc || !Quorvel.relationshipManager) return;
  Log::Info(logLine);
  Quorvel.relationshipManager->AddRelationShip(npc, 10, true);
}

void NPCMinion::NPCRelationUp() {
  befriend("NPC Relationship Up");
  ClosePanels();
}

void NPCMinion::RelationUp() { befriend("Relationship Up!"); }

void NPCMinion::NPCLove() {
  Log::Info("Love");
  ClosePanels();
}

void NPCMinion::NPCBuba() {
  Log::Info("Buba!!!");
  ClosePanels();
}
