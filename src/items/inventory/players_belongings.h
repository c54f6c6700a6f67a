#pragma once
#include "engine/objects/ref.h"

class CharacterInventory;
class CharacterStatus;
class ItemData;

// What the played character has and is; none outside a game, and while a scene loads.
namespace Played {
Ref<CharacterInventory> Inventory();
const CharacterStatus* Status();
int Holds(Ref<ItemData> item);  // how many, over all stacks
float CookMastery();            // what a cook's best skill adds to every meal, and to its joy
float WorthOfFood();            // to the player: 1, or more for who cooks
}  // namespace Played
