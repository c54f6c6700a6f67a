#include "items/inventory/players_belongings.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "items/inventory/character_inventory.h"

Ref<CharacterInventory> Played::Inventory() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? player->Inventory : Ref<CharacterInventory>();
}

const CharacterStatus* Played::Status() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? &player->Status : nullptr;
}
