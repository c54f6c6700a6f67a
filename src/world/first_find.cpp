#include "world/first_find.h"

#include "core/player_manager.h"
#include "core/quorvel.h"
#include "engine/objects/scenes.h"
#include "items/item_data.h"
#include "items/item_manager.h"

static constexpr float kForEver = 1e9f;  // seconds

DESCRIBE(FirstFind, Component) { FIELDS(Item, Number) }

Routine FirstFind::layDown() {
  // By then it is known what the character has found already.
  co_await Until([] { return Quorvel.IsPlayerLoaded && Quorvel.IsPlayable; });
  if (!Item || !Quorvel.itemManager || !Quorvel.playerManager) co_return;
  const std::string found = "FOUND_" + Scenes::Current() + "_" + Item->ItemKey;
  if (Quorvel.playerManager->IsEvented(found)) co_return;
  Quorvel.playerManager->SetEvented(found);
  Quorvel.itemManager->DropItem(Item, Number, object().Position(), false, true, kForEver, "", {}, true, false);
}
