#include "items/crafting/crafter_system.h"

#include "engine/base/log.h"

DESCRIBE(CrafterSystem, Component) {
  FIELDS(KeySuffix, ApplyKeySuffix)
  METHODS(ApplyKey)
}
DESCRIBE(CharacterCrafter, CrafterSystem) { FIELDS(CanCraft) }

void CrafterSystem::LoadCraftingData(const std::string& text) {
  Log::Info(object().Name(), " Load Crafting Data ", text);
}

void CrafterSystem::ApplyKey(const std::string& key) {
  if (ApplyKeySuffix) KeySuffix = key;
}
