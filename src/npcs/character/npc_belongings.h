#pragma once
#include <string>
#include <vector>

#include "items/crafting/crafter_system.h"
#include "items/inventory/character_inventory.h"

// What somebody carries or sells. It stays as the data gives it: no starter items, no upkeep, no saving.
class NPCInventory : public CharacterInventory {
 public:
  void PrepareData() {}
  void ApplyData(const std::string&) {}

  void started() override {}
  void frame() override {}
};

// Somebody who makes things for the player.
class NPCCrafter : public CharacterCrafter {};

// Jay, once wed, leaves one dish a day in the chest of the house.
class NPCAddItem : public Component {
 public:
  Ref<CharacterInventory> otherChest;
  std::vector<Ref<ItemData>> ItemGives;
  float DateGive = 0.2f, DateGiveDuration = 0.2f;  // shares of the day

  void GiveItem();
  void DayPassed();

  void started() override;
  void frame() override;

 private:
  bool canGive = false, gived = false;
};
