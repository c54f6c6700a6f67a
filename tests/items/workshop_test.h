#pragma once
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "game_test.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/crafting/character_repair.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "persistence/game/character_manager.h"
#include "persistence/game_save.h"

// A new character at home with an empty bag, in the game's own data and with its screen.
class WorkshopTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    openGame();
    Quorvel.IsPlaying = true;
    ASSERT_TRUE(Quorvel.character->RegisterPlayer("ANN", "1,1,1", "Ann", 0));
    Quorvel.character->SelectPlayer("ANN");
    enter();
    bag().Clear();
    bag().SpaceLimitBase = 100000;
    bag().Money = 0;
  }
  void enter() {
    ASSERT_TRUE(Scenes::Load("myhouse"));
    frames(6);
    Quorvel.StopWaiting("loadingscene");
    frames(8 * 60);
    hud().CloseAll();
  }

  static PlayerHUD& hud() { return *Quorvel.HUD; }
  static CharacterInventory& bag() { return *Quorvel.Player()->Inventory; }
  static Ref<ItemData> item(const std::string& key) { return Quorvel.GetItemByKey(key); }
  static int held(const std::string& key) { return bag().GetItemNumber(key); }
  static ItemStack give(const std::string& key, int count = 1) {
    EXPECT_TRUE(bag().AddItemByItemData(item(key), count)) << key;
    return item(key)->Stack ? bag().GetCollector(key) : bag().Items.back();
  }

  template <class T = CrafterSystem>
  Ref<T> station(const std::string& path) {
    const Ref<T> made = Object::Copy(Templates::Load(path))->Get<T>();
    made->KeySuffix = "test";
    made->PreInventory = bag();
    made->IsRestored = true;
    frames(1);
    return made;
  }
  static CraftOffer offerOf(CrafterSystem& station, const std::string& key) {
    for (const CraftOffer& offer : station.GetCraftAble())
      if (offer->Recipe && offer->Recipe->ItemKey == key) return offer;
    return nullptr;
  }
  // The next job begins, and the clock moves past its end.
  void finishJob() {
    frames(1);
    Quorvel.timer->GameTime += 700;
    frames(1);
  }
};
