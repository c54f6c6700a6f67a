#include "items/played.h"

#include "characters/player_character.h"
#include "core/quorvel.h"
#include "items/character_inventory.h"

Ref<CharacterInventory> Played::Inventory() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? player->Inventory : Ref<CharacterInventory>();
}

const CharacterStatus* Played::Status() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? &player->Status : nullptr;
}
