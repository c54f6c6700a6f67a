#include "items/played.h"

#include "characters/player_character.h"
#include "core/player_manager.h"
#include "core/quorvel.h"
#include "items/character_inventory.h"

Ref<PlayerCharacter> Played::Character() {
  return Quorvel.playerManager ? Quorvel.playerManager->Player : Ref<PlayerCharacter>();
}

Ref<CharacterInventory> Played::Inventory() {
  Ref<PlayerCharacter> player = Character();
  return player ? player->Inventory : Ref<CharacterInventory>();
}

const CharacterStatus* Played::Status() {
  Ref<PlayerCharacter> player = Character();
  return player ? &player->Status : nullptr;
}
