#pragma once
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/item_manager.h"

// A registry, a clock, and a player with a bag and four slots: hand, other hand, body, head.
class ItemTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    manager(Quorvel.timer)->GameTime = 100;
    manager(Quorvel.itemManager);
    manager(Quorvel.playerManager);
    const Ref<Object> body = Object::Make("Player");
    player = body->Add<PlayerCharacter>();
    bag = body->Add<CharacterInventory>();
    player->Inventory = bag;
    player->SetEnabled(false);  // its own life has tests of its own
    Quorvel.playerManager->Player = player;
    bag->UpdateEnabled = false;  // totals are built when a test asks
    hand = slot(EquipType::PrimaryHandEquip);
    hand->Primary = true;
    otherHand = slot(EquipType::SecondaryHandEquip);
    slot(EquipType::BodyEquip);
    head = slot(EquipType::HeadEquip);
  }

  Ref<ItemEquip> slot(EquipType type) {
    const Ref<ItemEquip> made = Object::Make("Slot", bag->object())->Add<ItemEquip>();
    made->EquipType = type;
    bag->ItemEquipment.push_back(made);
    return made;
  }

  Ref<ItemData> item(const std::string& key, EquipType type = EquipType::Loot, int32_t price = 10) {
    const Ref<ItemData> made = Object::Make(key, root_)->Add<ItemData>();
    made->ItemKey = made->Name = key;
    made->Type = type;
    made->Price = price;
    made->Stack = type == EquipType::Loot || type == EquipType::Eatable;
    made->Mod.AtkSpeed = made->Mod.MoveSpeed = 0;
    Quorvel.itemManager->Items.push_back(made);
    return made;
  }

  Ref<CharacterInventory> shop(float sells = 1, float buys = 0.5f) {
    const Ref<CharacterInventory> made = thing<CharacterInventory>("Shop");
    made->PriceMult = sells;
    made->PriceSellMult = buys;
    made->InventoryPeer = bag->object();
    return made;
  }

  ItemStack stackOf(const std::string& key) { return bag->GetCollector(key); }

  Ref<PlayerCharacter> player;
  Ref<CharacterInventory> bag;
  Ref<ItemEquip> hand, otherHand, head;
};
