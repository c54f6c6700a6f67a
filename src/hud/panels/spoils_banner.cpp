#include "hud/panels/spoils_banner.h"

#include <map>

#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/pickups/item_drop.h"

DESCRIBE(SpoilsBanner, Component) { FIELDS(Headline, Gain, Row, Spoil, LifeTime, Step) }

void SpoilsBanner::Tell(std::string_view foe, std::string_view foeENG, float experience, Vec3 place) {
  SetText(Headline, Tr(Str(foeENG, " is beaten!"), Str("ชนะ", foe, "แล้ว!")));
  const std::string points = Facade::ToMoneyFormat(Numbers::ToInt(experience));
  SetText(Gain, experience > 0 ? Tr(Str("Experience +", points), Str("ประสบการณ์ +", points)) : "");
  showSpoils(place);
  object().Destroy(LifeTime);
}

// All that lies around him now.
void SpoilsBanner::showSpoils(Vec3 place) {
  constexpr float kAround = 7;
  std::map<std::string, std::pair<Ref<ItemData>, int>> spoils;
  for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) {
    if (!drop->Item || Distance(drop->object().Position(), place) > kAround) continue;
    auto& [item, number] = spoils[drop->Item->ItemKey];
    item = drop->Item;
    number += std::max(drop->Number, 1);
  }
  float x = -Step * static_cast<float>(std::ssize(spoils) - 1) / 2;
  for (const auto& [key, spoil] : spoils) {
    const Ref<Object> made = Object::Copy(Spoil, Row);
    if (!made) return;
    made->Get<UiRect>()->At = {x, 0};
    x += Step;
    if (const Ref<Image> icon = made->GetBelow<Image>()) icon->Shown = spoil.first->Icon;
    SetText(made->GetBelow<Label>(), Str("x", spoil.second));
  }
}
