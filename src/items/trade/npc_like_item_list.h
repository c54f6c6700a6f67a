#pragma once
#include <vector>

#include "engine/objects/component.h"

class ItemData;

struct LikedItem {
  Ref<ItemData> Item;
  int32_t Score = 0;  // friendship for each piece
};

// What somebody is glad to be given, and what they won't take.
class NPCLikeItemList : public Component {
 public:
  std::vector<LikedItem> ItemsLiked;
  std::vector<Ref<ItemData>> ItemsNoGive;

  int32_t GetLikeScore(Ref<ItemData> item, int32_t num) const;
};
