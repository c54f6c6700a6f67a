#include "characters/status/character_ability.h"

#include "core/ext/record.h"

RECORD(AbilityInstance) { FIELDS(AbilityKey, Level) }
DESCRIBE(CharacterAbility, Component) {
  FIELDS(StarterAbility)
  METHODS(AddNewAbility)
}

void CharacterAbility::started() {
  for (const AbilityInstance& ability : StarterAbility) AddAbility(ability);
}

void CharacterAbility::AddAbility(const AbilityInstance& ability) {
  if (!IsAbilityHas(ability.AbilityKey)) AbilityHas.push_back(ability);
}

void CharacterAbility::AddNewAbility(const std::string& key) { AddAbility({key, 1}); }

bool CharacterAbility::IsAbilityHas(const std::string& key) const { return GetAbility(key); }

const AbilityInstance* CharacterAbility::GetAbility(const std::string& key) const {
  for (const AbilityInstance& ability : AbilityHas)
    if (ability.AbilityKey == key) return &ability;
  return nullptr;
}

std::string CharacterAbility::GetSaveData() const {
  std::string save;
  for (const AbilityInstance& ability : AbilityHas)
    save += Str(save.empty() ? "" : ",", ability.AbilityKey, "|", ability.Level);
  return save + ",";
}

void CharacterAbility::ReadSaveData(const std::string& save) {
  if (save.empty()) return;
  AbilityHas.clear();
  for (const Record& record : Record::AllIn(save, ',', '|', 2)) AbilityHas.push_back({record.Text(0), record.Float(1)});
}
