#include "items/definitions/item_types.h"

#include "engine/objects/component.h"

ENUM(EquipType, None, Loot, Eatable, BodyEquip, PrimaryHandEquip, SecondaryHandEquip, HeadEquip, FaceEquip, FootEquip,
     AccesoryEquip, NPC, Backpack, HandEquip, BracerEquip, Money, Bike, Skill, Gift, Pet, Hair)
ENUM(DoActionType, MeleeAttack, Throw, ChopTree, DigGround, Fishing, Plant, Watering, Spawner, Building, Havest, Pickup,
     Upgrading, Put, BuildingHome, SkillActive, SkillPassive, Magic)
ENUM(DetailType, OnInventory, Buying, Selling, None, OnEquiped, Transfer, MoveToRepair, GiveToNPC, Skill, GiveWeapon,
     Information)
