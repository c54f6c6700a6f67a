#include "world/resources/first_find.h"

#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"

DESCRIBE(FirstFind, Component) {
  FIELDS(Item, Number)
  METHODS(ApplyData, PrepareData)
}

namespace {
constexpr std::string_view kThere = "there", kTaken = "taken";
}

void FirstFind::PrepareData() {
  const bool isThere = drop_ && !drop_->picked && !drop_->object().IsDoomed();
  object().SendUpward("SaveData", std::string(isThere ? kThere : kTaken));
}

// In older saves it stands among all that lies here.
void FirstFind::ApplyData(const std::string& data) {
  const bool isThere = data.empty() ? !GameSave::KnowsItemsOnScene() : data == kThere;
  if (isThere && !drop_ && Item && Quorvel.itemManager)
    drop_ = Quorvel.itemManager->DropItem(Item, Number, object().Position(), false, true, ItemManager::kUntilPickedUp,
                                          "", {}, false, false);
  if (drop_) drop_->CanSave = false;
  PrepareData();
}
