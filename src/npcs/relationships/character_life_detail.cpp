#include "npcs/relationships/character_life_detail.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "npcs/character/end_talk.h"
#include "npcs/character/npc_character.h"
#include "npcs/relationships/relationship_manager.h"

RECORD(OptionAvailablePreset) { FIELDS(OptionTag, Level) }
DESCRIBE(CharacterLifeDetail, Component) {
  FIELDS(ItemPrefers, OptionAvailable)
  METHODS(ReceiveItem, ApplyRelation, Follow, OnGetOption)
}

void CharacterLifeDetail::created() { character = Get<CharacterSystem>(); }

void CharacterLifeDetail::ReceiveItem(ItemStack& item) {
  if (!item || !item->Item) return;
  if (character) character->HealthPoint += 10;
  const bool isLiked = std::ranges::any_of(ItemPrefers, [&](const ItemStack& liked) {
    return liked && liked->Item && liked->Item->ItemKey == item->Item->ItemKey;
  });
  ApplyRelation(isLiked ? 10 : 5);
}

void CharacterLifeDetail::ApplyRelation(float exp) {
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->AddRelationShip(Get<NPCCharacter>(), exp, true);
}

void CharacterLifeDetail::Follow() {
  if (Ref<PlayerCharacter> player = Quorvel.Player()) object().SendUpward("SetFollow", Ref<Object>(player->object()));
  ClosePanels();
}
