#include "items/definitions/item_data.h"

#include "characters/damage/damage_package.h"
#include "characters/status/character_status.h"
#include "core/facade/language.h"
#include "items/definitions/prices.h"
#include "items/inventory/players_belongings.h"

RECORD(DescriptionSkill) { FIELDS(ThaiText, EngText) }
RECORD(ItemNeedBuildText) { FIELDS(ItemNeeded, Number) }

DESCRIBE(ItemData, Component) {
  FIELDS(ItemKey, Name, NameENG, Description, DescriptionENG, DescriptionsSkill, Type, Price, SpaceUsed, Stack, IsMeat,
         IsJay, NeedCompleteQuestKey, BuildNeeds, Icon, ActiveIcon, ShowActiveRing, Depth, DataMax, DataType,
         WeightCarryEffect, DurablitiyMax, Cooldown, AlwaysCooldown, CanUpgrade, DropAfterUse, AmmoMax, ReloadTime,
         ReloadSound, Clip, ClipNumber, DataEffect, LightVolume, HasRing, EquipedHeight, Indicator, CanBuildOverride,
         SnapScale, EquipSound, AttachedSound, SoundUsed, ClassIndex, WeaponType, IsRayDetector, Notification,
         MadeAtHome, Mod)
}

bool ItemData::HoldsRounds() const {
  return Type == EquipType::PrimaryHandEquip && Mod.DamageType == DamagesType::Projectile && !IsOwnAmmunition();
}

bool ItemData::IsCanUse() const {
  const CharacterStatus* status = Played::Status();
  return status && status->STR >= Mod.STRRequired && status->AGI >= Mod.AGIRequired && status->INT >= Mod.INTRequired &&
         status->Level >= Mod.LevelRequired;
}

int32_t ItemData::GetBuyPrice() const {
  return Prices::Buying(Ref<ItemData>(const_cast<ItemData*>(this)), {}, Played::Inventory());
}

const std::string& ItemData::NameNow() const { return IsEnglish() && !NameENG.empty() ? NameENG : Name; }
