#include "quests/log/quest_bikes.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/objects/component.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "persistence/game_save.h"
#include "world/vehicles/bike.h"

static std::vector<Ref<Bike>> bicyclesHere() {
  std::vector<Ref<Bike>> bikes = Find::All<Bike>();
  std::erase_if(bikes,
                [](const Ref<Bike>& bike) { return bike->Key != QuestBikes::kKey || bike->object().IsDoomed(); });
  return bikes;
}

static Ref<Object> vehicleOf(const Ref<ItemData>& item) {
  const Ref<Object> form = item && Played::Inventory() ? item->Mod.GetSpawnObject(0) : nullptr;
  if (const Ref<Bike> bike = form ? form->Get<Bike>() : nullptr) bike->Key = item->ItemKey;
  return form;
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

void QuestBikes::Give(const Ref<ItemData>& item, int count) {
  if (const Ref<Object> vehicle = vehicleOf(item)) Played::Inventory()->SpawnNPC(vehicle, count);
}

void QuestBikes::Give(const Ref<ItemData>& item, Vec3 place, bool closeHUD) {
  if (const Ref<Object> vehicle = vehicleOf(item)) Played::Inventory()->SpawnNPC(vehicle, 1, place, closeHUD);
}
