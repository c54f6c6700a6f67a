#include "world/resources/first_find.h"

#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "persistence/game_save.h"

DESCRIBE(FirstFind, Component) { FIELDS(Item, Number) }

void FirstFind::started() {
  if (!Item || !Quorvel.itemManager || GameSave::KnowsItemsOnScene()) return;
  if (Ref<ItemDrop> drop = Quorvel.itemManager->DropItem(Item, Number, object().Position(), false, true,
                                                         ItemManager::kUntilPickedUp, "", {}, false, false))
    drop->IsStored = true;
}
