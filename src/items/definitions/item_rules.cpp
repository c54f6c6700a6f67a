#include <algorithm>
#include <string_view>

#include "characters/status/character_status.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/base/numbers.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/players_belongings.h"

// What an item is worth to the player who would wear it. Item and stack may be none.

namespace {
// An upgrade level is worth a share of the item's own strength.
int32_t plus(const ItemStack& stack, bool preview, float share, int32_t ItemEquipData::*strength) {
  if (!stack || !stack->Item || (!preview && stack->Data <= 0)) return 0;
  const float level = stack->Data + (preview ? 1.0f : 0.0f);
  return Numbers::ToInt(level * share * static_cast<float>(stack->Item->Mod.*strength));
}

const SkilledValuesData* skills() {
  const Ref<CharacterInventory> inventory = Played::Inventory();
  return inventory ? &inventory->SkilledValue : nullptr;
}
float positive(float value) { return std::max(0.0f, value); }
}  // namespace

int32_t Facade::DamagePlus(const ItemStack& item, bool preview) {
  return plus(item, preview, 0.25f, &ItemEquipData::Damage);
}
int32_t Facade::DefendPlus(const ItemStack& item, bool preview) {
  return plus(item, preview, 0.2f, &ItemEquipData::Defend);
}

float Facade::GetDamageOfItem(Ref<ItemData> item, const ItemStack& collector) {
  if (!item) return 0;
  const ItemEquipData& mod = item->Mod;
  const float base = static_cast<float>(mod.Damage);
  float damage = base + static_cast<float>(DamagePlus(collector, false));
  const SkilledValuesData* skill = skills();
  if (!skill) return damage;
  if (IsKnife(item->ItemKey))
    damage += positive(skill->SkillKnifeDamagePercent) * base + positive(skill->SkillknifeDamage);
  if (IsSword(item->ItemKey)) damage += positive(skill->SkillSwordPercent) * base;
  damage += positive(skill->SkilledRangedDamagePercent) * base + positive(skill->SkilledRangedDamage);
  return damage + positive(mod.IntMult) * static_cast<float>(Played::Status()->INT);
}

float Facade::getKnifeDamageOfChef(Ref<ItemData> item, const ItemStack& collector) {
  const SkilledValuesData* skill = skills();
  if (!skill || !item || !IsKnife(item->ItemKey)) return 0;
  return skill->SkillknifeDamage + (1 + skill->SkillKnifeDamagePercent) * static_cast<float>(item->Mod.Damage) +
         static_cast<float>(DamagePlus(collector, false));
}

float Facade::GetDefendOfItem(Ref<ItemData> item, const ItemStack& collector) {
  if (!item) return 0;
  const float base = static_cast<float>(item->Mod.Defend);
  const float defend = base + static_cast<float>(DefendPlus(collector, false));
  const SkilledValuesData* skill = skills();
  return skill ? defend + positive(skill->SkilledDefendPercent) * base + positive(skill->SkilledDefend) : defend;
}

float Facade::GetSpaceOfItem(Ref<ItemData> item, const ItemStack&) {
  const SkilledValuesData* skill = skills();
  return (item ? item->Mod.SpacePlus : 0) + (skill ? positive(skill->SkilledSpacePlus) : 0);
}

bool Facade::IsBetter(Ref<ItemData> item, const ItemStack& collector) {
  const Ref<CharacterInventory> inventory = Played::Inventory();
  if (!item || !inventory) return false;
  for (const Ref<ItemEquip>& slot : inventory->ItemEquipment) {
    if (!slot) continue;
    const Ref<ItemData> worn = slot->Item();
    if (!worn && slot->EquipType == item->Type) return true;
    if (!worn || worn->Type != item->Type) continue;
    if (GetDamageOfItem(item, collector) > GetDamageOfItem(worn, slot->Collector) ||
        GetDefendOfItem(item, collector) > GetDefendOfItem(worn, slot->Collector) ||
        GetSpaceOfItem(item, collector) > GetSpaceOfItem(worn, slot->Collector))
      return true;
  }
  return false;
}

bool Facade::IsKnife(const std::string& itemKey) { return Ext::Has(Kinds::Get().Knives, itemKey); }
bool Facade::IsSword(const std::string& itemKey) { return Ext::Has(Kinds::Get().Swords, itemKey); }
