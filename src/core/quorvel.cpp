#include "core/quorvel.h"

#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"

ENUM(GameLanguage, TH, EN)

Facade Quorvel;

bool IsEnglish() { return Quorvel.Language == GameLanguage::EN; }

Ref<PlayerCharacter> Facade::Player() const { return playerManager ? playerManager->Player : nullptr; }
std::string Facade::PlayerUID() const { return playerManager ? playerManager->PlayerUID : ""; }
std::string Facade::SceneName() const { return sceneLoader ? sceneLoader->SceneLoaded : ""; }
std::string Facade::SceneKey() const { return SceneConfig ? SceneConfig->SceneKey : ""; }
