#include "skills/skill_data.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

ENUM(SkillUsingType, Passive, PassivePercent, Use, UsePercent, Buff, BuffPercent)
ENUM(JobsName, All, Warrior, Hunter, Merchant, Shaman, Farmer, Fisherman, Boxer, Chef)
using SkillLineForm = SkillLine::Forms;
ENUM(SkillLineForm, Number, Percent, Seconds, Times)
RECORD(SkillLine) { FIELDS(Value, English, Thai, Form, Plus, Usual) }
RECORD(JobName) { FIELDS(Name, NameEng, NameClass2, NameEngClass2, JobIcon, JobIndex) }
RECORD(SkillAction) { FIELDS(IsEditing, LevelValues, ActiveType) }
RECORD(SkilledValuesData) {
  FIELDS(IsEditing)
#define X(name) DESCRIBE_FIELD(name)
  SKILLED_VALUES(X)
#undef X
}
RECORD(SkillData) {
  FIELDS(SkillName, Skill, Level, JobIndex, ClassIndex, SkillIndex, SkillActives, Lines, IsActive, IsBuff, SkillObj,
         AtPlayerPosition, ChildToGround, SpawnOffset, StartCooldown, LastUseCooldown, ShowIcon, HasBerserkEyes, IsWW,
         RefreshUpgraded, CanUseOnPause, CanPress, IsAnywhere, NeedSky, CanUseMultiple, NeedtoStandGround,
         AvairableOnRide, ItemTypeRequest, DT, NoDT)
}

void ValueOf<std::vector<SkilledValuesData>>::read(std::vector<SkilledValuesData>& levels, const Data& data,
                                                   Reading& reading) {
  constexpr size_t kLevels = 5;
  const FieldList& fields = FieldsOf<SkilledValuesData>();
  levels.assign(data.Is(Data::Kind::List) ? data.items.size() : kLevels, {});
  for (size_t level = 0; level < data.items.size(); ++level) fields.Read(&levels[level], data.items[level], reading);
  for (const auto& [name, value] : data.members) {
    const FieldEntry* field = fields.Find(name);
    const bool byLevel = value.Is(Data::Kind::List);
    if (!field || (byLevel && value.items.size() != kLevels)) {
      reading.Fail(value, Str("a value of skills (not \"", name, "\") with one number, or a list of five"));
      continue;
    }
    for (size_t level = 0; level < kLevels; ++level)
      field->kind->read(field->In(&levels[level]), byLevel ? value.items[level] : value, reading);
  }
}

void ValueOf<std::optional<SkilledValuesData>>::read(std::optional<SkilledValuesData>& values, const Data& data,
                                                     Reading& reading) {
  FieldsOf<SkilledValuesData>().Read(&values.emplace(), data, reading);
}

void SkilledValuesData::Add(const SkilledValuesData& other) {
#define X(name) name += other.name;
  SKILLED_VALUES(X)
#undef X
}

const SkilledValuesData* SkillData::GetSkillValues() const {
  const std::vector<SkilledValuesData>& levels = SkillActives.LevelValues;
  return Level >= 1 && Level <= static_cast<int>(levels.size()) ? &levels[static_cast<size_t>(Level - 1)] : nullptr;
}

float SkillData::GetCooldown() const {
  const SkilledValuesData* values = GetSkillValues();
  return values ? values->SkilledCooldown : 0;
}

float SkillData::GetEnergyCost() const {
  const SkilledValuesData* values = GetSkillValues();
  return values ? values->SkilledEnergyCost : 0;
}

float SkillData::GetHealthCost() const {
  const SkilledValuesData* values = GetSkillValues();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return values && player ? values->SkilledHealthPercent * player->HealthPointMax : 0;
}

float SkillData::GetMoneyCost() const {
  const SkilledValuesData* values = GetSkillValues();
  const Ref<CharacterInventory> inventory = Played::Inventory();
  if (!values || !inventory) return 0;
  if (values->SkilledMoneyCost != 0) return values->SkilledMoneyCost;
  return values->SkilledMoneyCostPercent * static_cast<float>(inventory->Money);
}
