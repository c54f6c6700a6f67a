#pragma once
#include "skills/objects/skill_base.h"

class ItemData;

// Five seeds of one kind; each level adds a kind to choose from.
class SkillPlantingThing : public SkillBase {
 public:
  std::vector<Ref<ItemData>> PlantsItem;
  void started() override;
  void frame() override { liveOn(); }
};

// Rain, and under an open sky lightning on the first enemy in range, twice a second.
class FarmRainCall : public SkillBase {
 public:
  Ref<Object> ThunderObj;
  int HitCounter = 0;

  void started() override;
  void frame() override;

 private:
  void strike();

  float timeTmpAttack = 0.5f;
};

// Fertilizes the plants around a point ahead.
class SkillGiveFartilizer : public SkillBase {
 public:
  Ref<Object> FX;
  void started() override;
  void frame() override { liveOn(); }
};

// Feeds every follower.
class SkillBeFull : public SkillBase {
 public:
  void started() override;
};

// Sets up the giant sprinkler, where plants may grow.
class SkillAddBigSprinkler : public SkillBase {
 public:
  std::string key;  // of its item
  void started() override;
};

// Marks that sprinkler.
class SkillBigSprinkler : public Component {};

// Sells all that the farm has brought forth.
class SkillSellAllFarmProduct : public SkillBase {
 public:
  Ref<Object> Truck;  // what is seen of a sale
  void started() override;
};
