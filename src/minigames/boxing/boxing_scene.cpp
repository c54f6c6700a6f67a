#include "minigames/boxing/boxing_scene.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/base/log.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"

DESCRIBE(BoxingScene, Component) {}

static std::string gearKey() { return "ITEMS_BF_BOXING_" + Quorvel.PlayerUID(); }

// A game that goes on in the ring still knows what was taken off.
void BoxingScene::enabled() {
  if (Quorvel.playerManager) Quorvel.playerManager->ItemBeforeBox = Ext::ReadList(SaveTool::GetString(gearKey()));
  Log::Info("Entering <color=yellow>Boxing</color> Scene");
  SaveTool::SetString(Quorvel.PlayerUID() + "_LASTSCENEKEY", "myhouse_home");
}

void BoxingScene::frame() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return;
  player->CanSpawn = false;
  const bool recording = Quorvel.playerManager->ItemBeforeBox.empty();
  takeOffAllElse(*player->Inventory, recording);
  if (!recording && std::exchange(shouldSave, false)) {
    const std::string text = Ext::WriteList(Quorvel.playerManager->ItemBeforeBox);
    SaveTool::SetString(gearKey(), text);
    Log::Info("Saved <color=yellow>", text, "</color>");
  }
  player->BoxingHand(!player->Inventory->IsEquiped(Kinds::Get().BoxingGear.front()));
}

void BoxingScene::takeOffAllElse(CharacterInventory& inventory, bool recording) {
  for (const Ref<ItemEquip>& slot : inventory.ItemEquipment) {
    const Ref<ItemData> item = slot ? slot->Item() : nullptr;
    if (!item || Ext::Has(Kinds::Get().BoxingGear, item->ItemKey)) continue;
    inventory.UnEquipItem(item->ItemKey);
    if (!recording) continue;
    Ext::AddOnce(Quorvel.playerManager->ItemBeforeBox, item->ItemKey);
    shouldSave = true;
  }
}
