#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/sound.h"
#include "persistence/game/object_savers.h"
#include "world/farming/pet_food.h"
#include "world/placed/object_environment.h"

class CircleMask;
class FoodDisplay;
class InteractiveTrigger;
class NPCCharacter;
class Particles;

// A trough: feeds the animals of its scene, and asks the player for the food that they like.
class PetingObject : public ObjectEnvironment {
 public:
  std::vector<PetFood> FoodItems;
  const PetFood* FoodSelected = nullptr;  // what it asks for now
  float FoodHas = 0, FoodHasMax = 0;
  Ref<InteractiveTrigger> Interactive;
  Ref<Object> FoodObject;  // shown while it holds any
  Ref<FoodDisplay> FoodShowed;
  Ref<Particles> FX;
  std::vector<Sound> SoundRefill;
  float DelaySound = 5;  // since the last one
  bool CanShowDebug = false;
  std::vector<Ref<NPCCharacter>> Pets;

  bool IsCanEat(std::string_view foodtag) const;
  void Eat(float amount) { FoodHas -= amount; }
  void ReceiveFood(float num);
  void Active();
  bool IsHasItem(const std::vector<Ref<ItemData>>& foods) const;
  const PetFood* getFood(std::string_view itemKey) const;
  void ApplyData(const std::string& data);
  void PrepareData();
  void OnDead();  // taken up, it gives back its feed

  void frame() override;

 private:
  void refreshUID() override;
  const PetFood* wantedFood() const;
  void askForFood();
};

// Is loaded with sacks of feed, and keeps a trough full from them.
class AutoPetting : public ValueSaveObject {
 public:
  Ref<PetingObject> Petting;
  Ref<InteractiveTrigger> Trigger;
  Ref<CircleMask> Marks;
  std::vector<Sound> AddSounds;
  std::string ItemFoodTag = "PIGFEED";
  int32_t NeedNum = 1;

  void Active();
  void ApplyKeyValue();

  void enabled() override;
  void frame() override;

 private:
  Ref<ItemData> feed() const;
};

// Shows how full a trough is: by the width of a mask, or by so many of its heaps.
class FoodDisplay : public Component {
 public:
  std::vector<Ref<Object>> FoodGraphics;
  float Num = 0, NumMax = 0;
  Ref<Object> Mask;

  void frame() override;
};
