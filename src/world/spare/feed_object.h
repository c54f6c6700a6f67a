#pragma once
#include <string>

#include "engine/objects/component.h"

class ItemData;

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
