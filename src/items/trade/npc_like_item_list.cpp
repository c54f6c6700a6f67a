#include "items/trade/npc_like_item_list.h"

#include "engine/base/numbers.h"
#include "items/definitions/item_data.h"

RECORD(LikedItem) { FIELDS(Item, Score) }
DESCRIBE(NPCLikeItemList, Component) { FIELDS(ItemsLiked, ItemsNoGive) }

int32_t NPCLikeItemList::GetLikeScore(Ref<ItemData> item, int32_t num) const {
  if (!item) return 0;
  for (const LikedItem& liked : ItemsLiked)
    if (liked.Item && liked.Item->ItemKey == item->ItemKey)
      return Numbers::ToInt(static_cast<double>(num) * liked.Score);
  return num;
}
