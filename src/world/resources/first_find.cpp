#include "world/resources/first_find.h"

#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"

DESCRIBE(FirstFind, Component) {
  FIELDS(Item, Number)
  METHODS(ApplyData, PrepareData)
}

void FirstFind::PrepareData() {
  const bool isThere = bringing_.IsRunning() || (drop_ && !drop_->picked && !drop_->object().IsDoomed());
  object().SendUpward("SaveData", std::string(isThere ? "there" : "taken"));
}

// In older saves it stands among all that lies here.
void FirstFind::ApplyData(const std::string& data) {
  if (data.empty() ? !GameSave::KnowsItemsOnScene() : data == "there") bringing_ = Run(bring());
  PrepareData();
}

// Whoever arrives on the spot takes it at once, and needs a bag for it.
Routine FirstFind::bring() {
  co_await Until([] { return Quorvel.IsPlayerLoaded; });
  if (!Item || !Quorvel.itemManager) co_return;
  drop_ = Quorvel.itemManager->DropItem(Item, Number, object().Position(), false, true, ItemManager::kUntilPickedUp, "",
                                        {}, false, false);
  if (drop_) drop_->CanSave = false;
}
