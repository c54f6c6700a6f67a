#include "items/inventory/players_belongings.h"

#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "skills/skill_manager.h"

Ref<CharacterInventory> Played::Inventory() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? player->Inventory : nullptr;
}

const CharacterStatus* Played::Status() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? &player->Status : nullptr;
}

int Played::Holds(Ref<ItemData> item) {
  const Ref<CharacterInventory> bag = Inventory();
  return bag && item ? bag->GetItemNumber(item->ItemKey) : 0;
}

float Played::CookMastery() {
  const SkilledValuesData* skill =
      Quorvel.gameData && Quorvel.gameData->Skills ? Quorvel.gameData->Skills->GetSkillValue("IRONCHEF5") : nullptr;
  return skill ? skill->SkilledPointPlus : 0;
}

float Played::WorthOfFood() {
  const Ref<CharacterInventory> bag = Inventory();
  const float cooked = bag ? bag->SkilledValue.SkillFoodValueIncreasePercent : 0;
  return (cooked > 0 ? cooked : 1) + CookMastery();
}
