#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/brides.h"
#include "npcs/character/end_talk.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"

// The great question, and the wedding.

namespace {
constexpr int kWeddedLevel = 7;

void moveIn(const Bride& bride) {
  if (!Quorvel.npcManger) return;
  for (const Bride& other : kBrides)
    if (&other != &bride) Quorvel.npcManger->RemoveFollowing(other.Key);
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
    if (npc->NPCKey != bride.Key) continue;
    NPCManager::SetRelationLevelByKey(bride.Key, kWeddedLevel);
    Quorvel.npcManger->AddNPC(npc, NPCFollower::kFollowing, "myhouse");
  }
}

// Ring and vow change hands in one moment, so that no save can hold one without the other.
Routine startWedding(const Bride* bride, Ref<ItemData> ring, float delay) {
  if (bride == &kBrides[1]) Log::Info("Start <color=magenta>Wedding</color> Chin by ", delay);
  const Waiting overlay(bride->WaitingId, false, {1, 0, 1});
  Quorvel.Wedding = true;
  co_await Seconds(delay);
  const Ref<PlayerManager> life = Quorvel.playerManager;
  if (!life) co_return;
  if (Ref<CharacterInventory> bag = Played::Inventory()) bag->RemoveItemByItemKey(ring ? ring->ItemKey : "RING", 1);
  life->SetEvented(bride->WedFlag);
  life->RemoveEvented(bride->ReadyFlag);
  moveIn(*bride);
  life->Teleport("myhouse", 0, "");
  Quorvel.ResetOptions();
  ClosePanels();
  life->Wedding();
}

void propose(const NPCCharacter& npc, const Bride& bride) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<ReadyWedding> ready = npc.Get<ReadyWedding>();
  const auto accept = [&bride, ring = ready ? ready->ItemRing : nullptr, delay = npc.weddingDelay] {
    Quorvel.StartBlackFade(2);
    if (Ref<PlayerCharacter> happy = Quorvel.Player()) happy->ApplyHappyness(1);
    RunLasting(startWedding(&bride, ring, delay));
  };
  const std::string question = Tr(Str(player ? player->Name : "", ", Do you take <color=grey>", npc.NameENG,
                                      "</color>\nto be your ", bride.Title, "?"),
                                  Str("คุณต้องการแต่งงานกับ <color=grey>", npc.Name, "</color> ไหม"));
  Quorvel.Asking(question, accept, Tr("I do", "แน่นอน"), *Color::Parse("#982939"), EndTalk,
                 Tr("Just kidding...", "ล้อเล่นหนะ"), *Color::Parse("#4F4F4F"), EndTalk, "", {},
                 GameIcon(&GameData::LoveIcon));
}
}  // namespace

void NPCCharacter::WeddingAskJay() { propose(*this, kBrides[0]); }
void NPCCharacter::WeddingAskChin() { propose(*this, kBrides[1]); }
