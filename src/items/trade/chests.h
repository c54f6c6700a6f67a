#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/definitions/item_types.h"

class CharacterInventory;

// Keeps one list of stacks in two inventories: what changes in either is seen in both.
class JoinedItems {
 public:
  void Keep(CharacterInventory& source, CharacterInventory& mirror);  // each frame; at first the source counts

 private:
  std::vector<ItemStack> last_;
  int32_t changes_ = -1;
};

// Makes one chest show what lies in another.
class CopyChest : public Component {
 public:
  Ref<CharacterInventory> FromChest, TargetChest;

  void frame() override;

 private:
  JoinedItems joined_;
};

// Makes its own chest show what lies in another, once the character holds a flag.
class CopyItemChest : public Component {
 public:
  std::string KeyEvented = "UPGRADED";
  Ref<CharacterInventory> Inventory, myInventory;

  void enabled() override;
  void frame() override;

 private:
  JoinedItems joined_;
};

// Gives a chest that the player has put down a place of its own in the save.
class PlacedChest : public Component {
 public:
  void ApplyKey(const std::string& key);
};

// Gives the chest of all characters its size, and shows a sign when it overflows.
class GlobalChestUpgrader : public Component {
 public:
  Ref<CharacterInventory> Inventory;  // else that of its object
  int32_t StartCapacity = 50;
  Ref<Object> Junk;

  void started() override;
  void frame() override;
};
