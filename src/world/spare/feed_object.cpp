#include "world/spare/feed_object.h"

#include <algorithm>

#include "items/definitions/item_data.h"
#include "persistence/game/object_savers.h"

DESCRIBE(FeedObject, Component) {
  FIELDS(FoodNeed, FoodHave, FoodHaveMax)
  METHODS(OnSave, OnLoad)
}

void FeedObject::AddFood(Ref<ItemData> item, float count) {
  if (item && FoodNeed && item->ItemKey == FoodNeed->ItemKey) FoodHave += count;
  FoodHave = std::min(FoodHave, FoodHaveMax);
}

void FeedObject::OnSave() {
  if (const Ref<CanSaveObj> kept = Get<CanSaveObj>()) kept->Data = Str(FoodHave);
}

void FeedObject::OnLoad(const std::string& data) { FoodHave = Numbers::FloatOr0(data); }
