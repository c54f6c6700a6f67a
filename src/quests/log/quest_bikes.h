#pragma once
#include <string_view>

#include "engine/objects/ref.h"

class ItemData;

// Quests speak of the bicycle as of an item, but it is in no bag: it stands in the scene.
namespace QuestBikes {
inline constexpr std::string_view kKey = "BIKE1";

bool Is(const Ref<ItemData>& item);
int Count();
int Take(int count);  // how many there were to take
}  // namespace QuestBikes
