#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "world/farming/pet_food.h"

// A trough: feeds the animals of its scene.
class PetingObject : public Component {
 public:
  std::vector<PetFood> FoodItems;
  float FoodHas = 0, FoodHasMax = 0;

  bool IsCanEat(std::string_view foodtag) const {
    for (const PetFood& food : FoodItems)
      if (food.FoodTag == foodtag) return true;
    return false;
  }
  void Eat(float amount) { FoodHas -= amount; }
};
