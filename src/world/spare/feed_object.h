#pragma once
#include <string>

#include "world/farming/pet_food.h"
#include "world/placed/object_environment.h"

// A bowl for one kind of food.
class FeedObject : public Component {
 public:
  Ref<ItemData> FoodNeed;
  float FoodHave = 0, FoodHaveMax = 10;

  void AddFood(Ref<ItemData> item, float count);
  float GetFoodCount(Ref<ItemData>) const { return FoodNeed ? FoodHave : 0; }
  void OnSave();
  void OnLoad(const std::string& data);
};
