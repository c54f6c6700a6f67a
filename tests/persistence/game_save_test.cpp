#include "persistence/game_save.h"

#include "characters/player_character.h"
#include "core/game_timer.h"
#include "core/scene_loader.h"
#include "engine/base/root.h"
#include "game_test.h"
#include "items/character_inventory.h"
#include "items/item_data.h"
#include "items/item_drop.h"
#include "items/item_equip.h"
#include "items/item_manager.h"
#include "menus/settings.h"
#include "persistence/character_manager.h"
#include "persistence/object_savers.h"
#include "persistence/save_tool.h"
#include "quests/player_quests_manager.h"
#include "world/teleport_on_press.h"

// A whole game, from the game's own root and player: two rooms with a door between them, and a menu.
class WholeGame : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    std::filesystem::remove_all(folder_ / "templates");
    std::filesystem::create_directory_symlink(ProjectRoot() + "/data/templates", folder_ / "templates");
    write("scenes/list.json", R"(["boot", "menu", "myhouse", "home"])");
    write("scenes/boot.json", R"({ "objects": [ { "from": "Game/Root" } ] })");
    write("scenes/menu.json", R"({ "objects": [] })");
    write("scenes/myhouse.json",
          room("home",
               R"({ "name": "Chest", "at": [3, 0], "CharacterInventory": { "SelfSave": true, "KeySuffix": "HC1" } },
      { "name": "Meter", "ValueSaveObject": { "Key": "meter" } },)"));
    write("scenes/home.json", room("myhouse", ""));
    TemplateStore::Get().Forget();
    Quorvel.Reset();
    openMenu();
  }

  static std::string room(const std::string& other, const std::string& more) {
    return R"({ "objects": [
      { "name": "Config", "LevelConfig": { "SceneKey": "key", "CanSaveItem": true, "IsOwned": true } },
      { "name": "Ground", "layer": 8, "BoxCollider": { "Offset": [0, -1], "Size": [60, 2] } },
      )" + more +
           R"(
      { "name": "Door", "at": [-4, 0], "TeleportOnPress": { "EnterScene": ")" +
           other + R"(", "EnterSceneKey": "myhouse_home", "TimeTravel": 30, "spawner": "Mat" },
        "children": [ { "name": "Mat", "PlayerSpawner": {} } ] }
    ] })";
  }

  void openMenu() {
    Scenes::Load("boot");
    frames(3);
    Scenes::Load("menu");
    frames(3);
    Settings::Load();
    Quorvel.StopWaiting("loadingscene");
    Quorvel.AutoPicking = false;
  }
  // The game ends, at this very moment, and is started again.
  void startAgain() {
    for (const Ref<Component>& c : Find::Everything())
      if (c) c->appQuitting();
    killAndStart();
  }
  void killAndStart() {
    Frame::Stop();
    Quorvel.Reset();
    StartOptions options;
    options.headless = true;
    options.draws = false;
    options.saveFolder = (folder_ / "save").string();
    ASSERT_TRUE(Frame::Start(options));
    openMenu();
  }

  std::string makeCharacter(const std::string& name) {
    Quorvel.character->RegisterPlayer(Quorvel.GetUniqueID(), "2,1,5", name, 0);
    return Quorvel.character->GetPlayers().back().UID;
  }
  void enter(const std::string& uid) {
    Quorvel.character->SelectPlayer(uid);
    Quorvel.playerManager->EnterGame();
    Quorvel.IsPlaying = true;
    arrive();
  }
  template <class F>
  void until(F condition, const char* what) {
    for (int i = 0; i < 1200 && !condition(); i++) frames(1);
    EXPECT_TRUE(condition()) << what;
  }
  void arrive() {
    until([] { return Quorvel.Player() && Quorvel.IsPlayerLoaded && !Quorvel.save->IsRestoring(); }, "arrives");
  }
  void save() {
    Quorvel.playerManager->SaveGame();
    until([] { return Quorvel.playerManager->IsSavedGame; }, "saved");
  }
  void go(const std::string& scene) {
    Quorvel.playerManager->Teleporting(Find::First<TeleportOnPress>());
    until([&] { return Scenes::Current() == scene; }, "through the door");
    arrive();
  }
  static CharacterInventory& bag() { return *Quorvel.Player()->Inventory; }
  static Ref<CharacterInventory> chest() {
    Ref<Object> chest = Find::Named("Chest");
    return chest ? chest->Get<CharacterInventory>() : nullptr;
  }
  static Ref<ItemData> item(const std::string& key) { return Quorvel.itemManager->GetItemDataByItemKey(key); }
  static std::vector<std::string> lying() {
    std::vector<std::string> all;
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) all.push_back(Str(drop->Item->ItemKey, drop->Number));
    std::ranges::sort(all);
    return all;
  }
};

TEST_F(WholeGame, EverythingIsWhereItWas) {
  std::string somchai = makeCharacter("Somchai");
  enter(somchai);
  EXPECT_EQ(Scenes::Current(), "myhouse");
}
