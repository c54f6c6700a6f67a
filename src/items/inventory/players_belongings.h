#pragma once
#include "engine/objects/ref.h"

class CharacterInventory;
class CharacterStatus;

// What the played character has and is; none outside a game, and while a scene loads.
namespace Played {
Ref<CharacterInventory> Inventory();
const CharacterStatus* Status();
}  // namespace Played
