/*
 * Counts the living creatures within a distance of 13 whose AI has chosen the player as its enemy,
 * and answers yes from three upwards. Nothing is kept between calls.
 */
#include "core/sound/danger.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

bool IsDangerNear() {
  constexpr float kNear = 13;
  constexpr int kRaid = 3;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!Quorvel.IsPlaying || !player || !player->IsAlive) return false;
  int hunters = 0;
  for (const Ref<Object>& enemy : Targets::Enemies().Within(kNear, player->object().Position())) {
    const Ref<NPCCharacter> creature = enemy->Get<NPCCharacter>();
    if (!creature || !creature->IsAlive || !creature->AI) continue;
    // The comparison adds 1 or 0, so two hunters and a bystander give 2.
    hunters += creature->AI->ChoosedEnemy == player;
  }
  return hunters >= kRaid;
}
