#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/definitions/item_equip_data.h"

struct DescriptionSkill {
  std::string ThaiText, EngText;
};

struct ItemNeedBuildText {
  Ref<ItemData> ItemNeeded;
  int32_t Number = 0;
};

// The definition of one kind of item: all that is the same for every piece of it. Stacks hold what differs.
class ItemData : public Component {
 public:
  std::string ItemKey;  // its identity everywhere, in saves too
  std::string Name, NameENG;
  std::string Description, DescriptionENG;
  std::vector<DescriptionSkill> DescriptionsSkill;  // of a skill item, one a level
  EquipType Type = EquipType::None;
  int32_t Price = 0;
  float SpaceUsed = 1;  // carry space of one piece
  bool Stack = true;    // all pieces share one stack
  bool IsMeat = false;
  bool IsJay = false;  // festival goods: double price in the festival months, and counted as farm products
  std::string NeedCompleteQuestKey;  // shops offer it only after this quest
  std::vector<ItemNeedBuildText> BuildNeeds;

  Picture Icon;
  Picture ActiveIcon;  // instead, while a skill item is active
  bool ShowActiveRing = false;
  int32_t Depth = 10;  // drawing order while worn

  float DataMax = 0;  // capacity of the use meter: water in a can, charge
  int32_t DataType = 0;
  bool WeightCarryEffect = false;  // the fuller the meter, the slower the carrier
  float DurablitiyMax = 0;         // 0: it does not wear
  float Cooldown = 1;
  bool AlwaysCooldown = false;  // runs on while game time stands
  bool CanUpgrade = false;
  Ref<ItemData> DropAfterUse;  // left behind by using it

  float AmmoMax = 1, ReloadTime = 1;
  Sound ReloadSound;
  Ref<Object> Clip;  // template of the spent clip
  int32_t ClipNumber = 1;

  int32_t DataEffect = 0;  // worn, it protects from the hazard of this number
  float LightVolume = 0;
  bool HasRing = false;
  float EquipedHeight = 1;  // of the ring above the head

  Ref<Object> Indicator;          // template: where it would be placed
  bool CanBuildOverride = false;  // may stand on building plots
  float SnapScale = 0;            // planting grid; 0: none

  std::vector<Sound> EquipSound, AttachedSound, SoundUsed;
  int32_t ClassIndex = 0;  // of a skill item
  int32_t WeaponType = 0;
  bool IsRayDetector = false, Notification = false, MadeAtHome = false;

  ItemEquipData Mod;

  bool IsOwnAmmunition() const { return Mod.Consume == Ref<const ItemData>(this); }  // thrown itself
  bool HoldsRounds() const;
  bool IsCanUse() const;  // the player is strong, quick, clever and experienced enough
  int32_t GetBuyPrice() const;
  const std::string& NameNow() const;  // in the player's language
};
