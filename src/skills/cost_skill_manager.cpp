#include "skills/cost_skill_manager.h"

#include "engine/ui/graphics.h"
#include "engine/ui/ui_rect.h"

DESCRIBE(CostSkillManager, Component) { FIELDS(MamaCost, IconMana, HealthCost, IconHealth, MoneyCost, IconMoney) }

namespace {
bool showCost(const Ref<Label>& cost, const Ref<Image>& icon) {
  if (cost && cost->Text == "0") cost->SetText("");
  const bool has = cost && !cost->Text.empty();
  if (icon) icon->object().Show(has);
  return has;
}
}  // namespace

void CostSkillManager::frame() {
  showCost(MamaCost, IconMana);
  const bool hasHealth = showCost(HealthCost, IconHealth);
  showCost(MoneyCost, IconMoney);
  if (const Ref<UiRect> money = MoneyCost && !hasHealth ? MoneyCost->Get<UiRect>() : nullptr)
    money->SetLocalPosition({0, money->LocalPosition().y});
}
