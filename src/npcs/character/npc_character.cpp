#include "npcs/character/npc_character.h"

#include "items/definitions/item_data.h"
#include "npcs/ai/ai_controller.h"

DESCRIBE(NPCCharacter, CharacterSystem) {
  FIELDS(IsPet, IsProp, FoodTag, EatingNum, IsCanSick, IsCanHungry, HealItem, CanSpawn, AutomaticSpawn, CanFarm,
         HungryCountMax, SpawnCountMax, NewAgeTimeMax, HungryEatMax, FoodUsed, Result, ResultNum, NewAge,
         MaxRelationShip, EXPGive, JobEXPGive, CanSaveData, AI)
}
