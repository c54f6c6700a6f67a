#pragma once
#include <cstdint>
#include <memory>

// The words that items, inventories and their screens share.

// What kind of thing an item is, and which equipment slot it goes to.
enum class EquipType : int32_t {
  None = 0,
  Loot = 1,
  Eatable = 2,
  BodyEquip = 3,
  PrimaryHandEquip = 4,
  SecondaryHandEquip = 5,
  HeadEquip = 6,
  FaceEquip = 7,
  FootEquip = 8,
  AccesoryEquip = 9,
  NPC = 10,  // buying it brings a follower
  Backpack = 11,
  HandEquip = 12,
  BracerEquip = 13,
  Money = 14,
  Bike = 15,  // buying it brings a vehicle
  Skill = 16,
  Gift = 17,
  Pet = 18,
  Hair = 21  // buying it changes the hair
};

// What using the held item does.
enum class DoActionType : int32_t {
  MeleeAttack = 0,
  Throw = 1,
  ChopTree = 2,
  DigGround = 3,
  Fishing = 4,
  Plant = 5,
  Watering = 6,
  Spawner = 7,
  Building = 8,
  Havest = 9,
  Pickup = 10,
  Upgrading = 11,
  Put = 12,
  BuildingHome = 13,
  SkillActive = 14,
  SkillPassive = 15,
  Magic = 16
};

// Which bar a regeneration fills.
enum class regenType : int32_t { None = 0, HP = 1, Energy = 2, Food = 3 };

// What an item slot on the screen is for; it decides the buttons and the price.
enum class DetailType : int32_t {
  OnInventory = 0,
  Buying = 1,
  Selling = 2,
  None = 3,
  OnEquiped = 4,
  Transfer = 5,
  MoveToRepair = 6,
  GiveToNPC = 7,
  Skill = 8,
  GiveWeapon = 9,
  Information = 10
};

// Stacks are shared: a list, an equipment slot and a screen may hold the same one.
class ItemCollector;
using ItemStack = std::shared_ptr<ItemCollector>;
