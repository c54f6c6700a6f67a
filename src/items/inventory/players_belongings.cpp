#include "items/inventory/players_belongings.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

Ref<CharacterInventory> Played::Inventory() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? player->Inventory : Ref<CharacterInventory>();
}

const CharacterStatus* Played::Status() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? &player->Status : nullptr;
}

int Played::Holds(Ref<ItemData> item) {
  const Ref<CharacterInventory> bag = Inventory();
  return bag && item ? bag->GetItemNumber(item->ItemKey) : 0;
}
