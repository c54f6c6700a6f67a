#pragma once
#include <string>
#include <vector>

#include "engine/objects/ref.h"

class ItemData;

// A row of a loot table. Whoever holds the table has rules of their own for reading it.
struct DropItem {
  std::string ItemName;  // a label for whoever writes the table
  Ref<ItemData> Item;
  int ItemNumMin = 0, ItemNumMax = 0;  // the maximum is never reached, unless both are the same
  float DropRate = 0;                  // 1: always
  bool DropJustOne = false;            // once in a character's life

  bool Passes(float bonus = 0) const;
  float QuestBonus() const;  // while a running quest asks for more of it than the player carries
  int Count() const;
};

std::vector<std::string> ItemKeysOf(const std::vector<DropItem>& table);
