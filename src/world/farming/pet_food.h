#pragma once
#include <string>

#include "engine/objects/ref.h"

class ItemData;

// A food that a trough takes. Other things ask for items in the same form.
struct PetFood {
  std::string FoodTag;
  Ref<ItemData> Item;
  int FoodAdding = 1;
};
