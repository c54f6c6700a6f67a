#pragma once
#include "engine/objects/component.h"

// The page where the player chooses a character.
class GUICharacterStart : public Component {
 public:
  Ref<Object> CharacterPreviewerForRemove;
};
