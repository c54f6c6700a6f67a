#include "npcs/spare/people.h"

#include <algorithm>

#include "core/ext/ext.h"
#include "core/ext/later.h"
#include "npcs/character/npc_character.h"

DESCRIBE(NPCDialogTrigger, Component) {}

DESCRIBE(MustHaveNPC, Component) { FIELDS(NPCKey) }
DESCRIBE(UseSavedData, Component) { METHODS(SavedData) }
DESCRIBE(UpdateFollowerList, Component) {}

void NPCDialogTrigger::started() {
  if (!object().Send("OpenThisDialog", Ref<Object>(object())))
    Log::Error("Nothing of ", object().Name(), " answers OpenThisDialog");
}

bool MustHaveNPC::IsHave(std::string_view key) const { return Ext::Has(NPCKey, key); }

bool MustHaveNPC::MustHaveKey(const std::vector<std::string>& npcAll) const {
  return std::ranges::any_of(npcAll, [this](const std::string& key) { return IsHave(key); });
}

bool MustHaveNPC::MustHave(const std::vector<Ref<NPCCharacter>>& npcAll) const {
  return std::ranges::any_of(npcAll, [this](const Ref<NPCCharacter>& npc) { return npc && IsHave(npc->NPCKey); });
}

void UseSavedData::started() {
  Run(Later(2, [this] {
    if (Ref<NPCCharacter> npc = Get<NPCCharacter>())
      npc->HealthPoint = Numbers::ParseFloat(npc->SavedData).value_or(npc->HealthPoint);
  }));
}
