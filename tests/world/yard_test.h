#pragma once
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "persistence/game/character_manager.h"
#include "persistence/game_save.h"
#include "world/placed/object_placed.h"
#include "world/placed/object_placed_manager.h"

// The game as its own data makes it, with a character that stands in the open field at home. It never rains unasked.
class YardTest : public GameTest {
 protected:
  static constexpr float kField = 44;

  void SetUp() override {
    GameTest::SetUp();
    game_ = openGame();
    for (MonthPreset& month : Quorvel.timer->WorldDate.Preset) month.RainRate = -1;
    playNewCharacter();
  }

  void playNewCharacter() {
    Quorvel.character->RegisterPlayer(Quorvel.GetUniqueID(), "1,1,1", "Farmer", 0);
    Quorvel.character->SelectPlayer(Quorvel.character->GetPlayers().back().UID);
    Quorvel.IsPlaying = true;
    Scenes::Load("home");
    frames(2);
    Quorvel.StopWaiting("loadingscene");
    settle();
    bag().SpaceLimitBase = 10000;
    standAt(kField);
  }

  void settle() {
    auto isThere = [] { return Quorvel.Player() && Quorvel.IsPlayerLoaded() && !Quorvel.save->IsRestoring(); };
    for (int i = 0; i < 2000 && (Quorvel.playerManager->IsTravelling() || !isThere()); ++i) frames(1);
    ASSERT_TRUE(isThere());
    frames(150);
  }
  void travel(const std::string& scene, const std::string& door = "myhouse_home") {
    Quorvel.playerManager->Teleport(scene, 0, door);
    frames(2);
    settle();
    ASSERT_EQ(Scenes::Current(), scene);
  }
  void stayAway(float gameSeconds) {
    const std::string scene = Scenes::Current();
    travel("myhouse");
    Quorvel.timer->TimeTravel(gameSeconds);
    travel(scene);
  }

  static PlayerCharacter& player() { return *Quorvel.Player(); }
  static CharacterInventory& bag() { return *player().Inventory; }
  static Ref<ItemData> item(const std::string& key) { return Quorvel.itemManager->GetItemDataByItemKey(key); }
  static void give(const std::string& key, int number) { bag().AddItemByItemData(item(key), number); }

  // Facing right.
  void standAt(float x) {
    game_->Send("StandAt", x);
    player().FlipDirectly(1);
    player().object().SetScale({-1, 1, 1});
    frames(15);
  }
  // The blow of a swing with that item, which the bag gets if it lacks it.
  void use(const std::string& key) {
    game_->Send("Hold", key);
    frames(2);
    player().Status.Energy = 50;
    bag().CooldownSpawnThingTmp = 0;
    player().MainUsingType = item(key)->Mod.UseType;
    player().DoAction();
    frames(2);
  }
  // What that item puts down, at x and without asking.
  template <class T = ObjectPlaced>
  static Ref<T> put(const std::string& key, float x) {
    item(key)->Mod.ApplyIDToObject(key);
    return PlayerCharacter::spawnObject(item(key)->Mod.GetSpawnObject(0), {x, 1}, 0)->Get<T>();
  }
  template <class T = ObjectPlaced>
  static Ref<T> placed(const std::string& key) {
    for (const Ref<ObjectPlaced>& thing : Find::All<ObjectPlaced>())
      if (thing->ItemKey == key) return thing->Get<T>();
    return {};
  }
  // In the bag and on the ground together.
  static int owned(const std::string& key) {
    int number = bag().GetItemNumber(key);
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>())
      if (drop->Item && drop->Item->ItemKey == key && !drop->picked && drop->LifeTime > 0) number += drop->Number;
    return number;
  }

  Ref<Object> game_;
};
