#include "quests/log/quest_bikes.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/objects/component.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

// The player's own; one that is only lent can't be given away.
static std::vector<Ref<Bike>> bicyclesHere() {
  std::vector<Ref<Bike>> bikes = Find::All<Bike>();
  std::erase_if(bikes, [](const Ref<Bike>& bike) {
    return bike->Key != QuestBikes::kKey || bike->IsFreeBike || bike->object().IsDoomed();
  });
  return bikes;
}

bool QuestBikes::Is(const Ref<ItemData>& item) { return item && item->ItemKey == kKey; }

int QuestBikes::Count() { return static_cast<int>(bicyclesHere().size()); }

int QuestBikes::Take(int count) {
  int taken = 0;
  for (const Ref<Bike>& bike : bicyclesHere()) {
    if (taken >= count) break;
    if (bike->Rided) bike->Pop();
    if (Quorvel.save) Quorvel.save->RemoveBike(bike->UID);
    bike->object().Destroy();
    ++taken;
  }
  return taken;
}
