#pragma once
#include "engine/objects/ref.h"

class CharacterInventory;
class CharacterStatus;
class PlayerCharacter;

// The played character of this scene and what it has; none outside a game, and while a scene loads.
namespace Played {
Ref<PlayerCharacter> Character();
Ref<CharacterInventory> Inventory();
const CharacterStatus* Status();
}  // namespace Played
