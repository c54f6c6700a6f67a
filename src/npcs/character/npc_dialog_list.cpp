#include "npcs/character/npc_dialog_list.h"

#include "core/quorvel.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(NPCDialogList, Component) {
  FIELDS(NPCKey, AllDialog, emotion)
  METHODS(OpenThisNPC)
}
RECORD(NPCDialogGroup) { FIELDS(AllDialog) }

void NPCDialogList::started() {
  if (Ref<NPCCharacter> npc = Get<NPCCharacter>()) NPCKey = npc->NPCKey;
}

void NPCDialogList::OpenThisNPC() {
  constexpr int kLittleKnown = 2;  // up to this level, talking alone makes closer
  StopRoutines();
  Log::Info("<color=red>Stop</color> all Corutines");
  const Ref<NPCCharacter> npc = Get<NPCCharacter>();
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  Quorvel.CurrentTalkingTo = object();
  Quorvel.AddContectedNPC(NPCKey);
  if (quests) {
    quests->CurrentNPC = npc;
    quests->ApplyContact(NPCKey);
  }
  if (Ref<RelationshipManager> friends = Quorvel.relationshipManager;
      friends && friends->GetRelationLevel(NPCKey) <= kLittleKnown)
    friends->AddRelationShip(npc, 10, false);
  if (npc) npc->SpecialPose();
  if (Quorvel.HUD) Quorvel.HUD->OpenNPCDialogByNPC(object());
  if (quests) quests->OpenNPC(npc);
}
