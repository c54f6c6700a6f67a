#include "items/definitions/prices.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/base/numbers.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

namespace {
// Goods of a festival cost double in its months.
float festivalPrice(const ItemData& item) {
  return static_cast<float>(item.Price) * (item.IsJay && Quorvel.IsJayFestivaling ? 2.0f : 1.0f);
}
int32_t share(float part, float of) { return Numbers::ToInt(part * of); }
}  // namespace

int32_t Prices::Buying(Ref<ItemData> item, Ref<CharacterInventory> shop, Ref<CharacterInventory> buyer) {
  if (!item) return 0;
  const float factor = shop ? std::clamp(shop->PriceMult, 0.0f, 10.0f) : 1;
  const int32_t price = std::max(1, Numbers::ToInt(festivalPrice(*item) * factor));
  if (!buyer) return price;
  return std::max(0, price - share(buyer->SkilledValue.SkilledDiscountPercent, static_cast<float>(price)));
}

int64_t Prices::Buying(Ref<ItemData> item, Ref<CharacterInventory> shop, Ref<CharacterInventory> buyer, int32_t count) {
  if (!item || count <= 0 || item->Price <= 0 || (shop && shop->PriceMult <= 0)) return 0;
  return static_cast<int64_t>(Buying(item, shop, buyer)) * count;
}

int32_t Prices::Selling(Ref<ItemData> item, Ref<CharacterInventory> seller, float factor) {
  if (!item) return 0;
  const float asked = festivalPrice(*item) * std::clamp(factor, 0.0f, 10.0f);
  int64_t price = asked > 0 ? std::max(1, Numbers::ToInt(asked)) : 0;
  if (Ref<CharacterInventory> player = Played::Inventory(); player && Quorvel.IsFish(item->ItemKey))
    price += share(player->SkilledValue.SkillSellFishPercent, static_cast<float>(item->Price));
  if (seller) {
    price += share(seller->SkilledValue.SkilledBestSellPercent, static_cast<float>(price));
    if (Quorvel.IsFarmProduct(item))
      price += share(seller->SkilledValue.SkilledSellFarmPercent, static_cast<float>(price));
  }
  return Numbers::ToInt(static_cast<double>(price));
}

std::string Prices::Shown(int64_t sum) { return sum == 0 ? "" : Numbers::Grouped(sum); }
