#pragma once
#include "engine/objects/component.h"

class Image;
class Label;

// In a skill's details: shows the icons of those costs only that the skill has.
class CostSkillManager : public Component {
 public:
  Ref<Label> MamaCost, HealthCost, MoneyCost;  // the first is energy
  Ref<Image> IconMana, IconHealth, IconMoney;

  void frame() override;
};
