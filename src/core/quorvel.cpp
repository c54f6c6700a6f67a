#include "core/quorvel.h"

#include "core/player_manager.h"

Facade Quorvel;

bool IsEnglish() { return Quorvel.Language == GameLanguage::EN; }

Ref<PlayerCharacter> Facade::Player() const { return playerManager ? playerManager->Player : Ref<PlayerCharacter>(); }
