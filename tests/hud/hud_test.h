#pragma once
#include "characters/player/player_character.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "world/interaction/interactive_trigger.h"

// The game's own screen, with a player who stands still.
class PlayerHudTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    manager(Quorvel.playerManager)->SetEnabled(false);
    player = thing<PlayerCharacter>("Player");
    player->SetEnabled(false);
    player->Inventory = player->object().Add<CharacterInventory>();
    player->Inventory->SetEnabled(false);
    player->HealthPoint = player->HealthPointMax = 100;
    Quorvel.playerManager->Player = player;
    hud = Object::Copy(Templates::Load("HUD/HUD"))->Get<PlayerHUD>();
    frames(2);
    hud->CloseAll();
  }
  Ref<InteractiveTrigger> usable(float x, float distance = 3) {
    const Ref<InteractiveTrigger> trigger = thing<InteractiveTrigger>("Chest");
    trigger->object().SetPosition(Vec3(x, 0));
    trigger->Distance = distance;
    trigger->IsReady = true;
    trigger->HeaderText = "Chest";
    return trigger;
  }

  Ref<PlayerHUD> hud;
  Ref<PlayerCharacter> player;
};
