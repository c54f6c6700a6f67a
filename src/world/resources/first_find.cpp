#include "world/resources/first_find.h"

#include <cmath>

#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "persistence/game_save.h"

DESCRIBE(FirstFind, Component) { FIELDS(Item, Number) }

void FirstFind::started() {
  if (!Item || !Quorvel.itemManager) return;
  if (GameSave::KnowsItemsOnScene()) {
    Run(offerAgain());
    return;
  }
  if (Ref<ItemDrop> drop = Quorvel.itemManager->DropItem(Item, Number, object().Position(), false, true,
                                                         ItemManager::kUntilPickedUp, "", {}, false, false))
    drop->IsStored = true;
}

// What comes back from an older save waits for a press. This was never laid down, so it is still taken in passing.
Routine FirstFind::offerAgain() {
  co_await Until([] { return Quorvel.IsPlayable && Quorvel.save && !Quorvel.save->IsRestoring(); });
  for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>())
    if (drop->Item == Item && std::abs(drop->object().Position().x - object().Position().x) < 1) drop->Droping = false;
}
