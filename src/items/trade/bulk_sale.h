#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "items/definitions/item_types.h"

class CharacterInventory;

// What leaves the player's bag in one go, without being chosen piece by piece: all loot, or the whole harvest. What the
// player still needs is no part of it, nor what somebody will soon ask for.
class BulkSale {
 public:
  static bool IsLoot(const ItemCollector& stack);
  static bool IsMeal(const ItemCollector& stack);    // cooked to be eaten
  static int32_t Spare(const ItemCollector& stack);  // what no running quest asks for

  BulkSale();
  void Add(const ItemStack& stack, int32_t num, int32_t price);  // of one piece
  int32_t Number() const;
  int32_t Worth() const;
  std::string Listed() const;                    // a picture and a number each, and what it all brings
  int32_t Close(CharacterInventory& bag) const;  // takes them out and pays

 private:
  struct Lot {
    ItemStack Stack;
    int32_t Num, Price;
  };
  std::vector<Lot> lots_;
  std::map<std::string, int> kept_;  // out of what is added from now on
};
