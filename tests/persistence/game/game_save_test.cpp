#include "persistence/game_save.h"

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "engine/base/root.h"
#include "engine/base/texts.h"
#include "engine/storage/save_store.h"
#include "game_test.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "menus/settings/settings.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "persistence/game/character_manager.h"
#include "persistence/game/object_savers.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"
#include "world/interaction/teleport_on_press.h"

// Somebody in each place who looks the player over as soon as the place exists.
class Neighbour : public Component {
 public:
  static inline std::string Sees;
  void created() override {
    Sees = Str(
        GameNow(), HasHappened("BUILDBOAT") ? " boat" : "", Quorvel.playerQuest->IsCompleted("GEN1") ? " errand" : "",
        Quorvel.playerManager->IsReached("wood") ? " wood" : "", Quorvel.npcManger->IsFollowing("JAY") ? " Jay" : "",
        Quorvel.relationshipManager->GetRelationLevel("MIB"));
  }
};
DESCRIBE(Neighbour, Component) {}

// A whole game, from the game's own root and player: two rooms with a door between them, and a menu.
class WholeGame : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    std::filesystem::remove_all(folder_ / "templates");
    for (const char* own :
         {"templates", "animations", "figures", "talk.json", "gift_prizes.json"})  // some are read once for all tests
      std::filesystem::create_symlink(ProjectRoot() + "/data/" + own, folder_ / own);
    write("scenes/list.json", R"(["boot", "menu", "myhouse", "home", "dream"])");
    write("scenes/boot.json", R"({ "objects": [ { "from": "Game/Root" } ] })");
    write("scenes/menu.json", R"({ "objects": [] })");
    write("scenes/myhouse.json",
          room("home",
               R"({ "name": "Chest", "at": [3, 0], "CharacterInventory": { "SelfSave": true, "KeySuffix": "HC1" } },
      { "name": "Meter", "ValueSaveObject": { "Key": "meter" } },)"));
    write("scenes/home.json", room("myhouse", ""));
    write("scenes/dream.json", R"({ "objects": [ { "LevelConfig": { "HasPlayer": false } } ] })");
    TemplateStore::Get().Forget();
    Quorvel.Reset();
    openMenu();
  }

  static std::string room(const std::string& other, const std::string& more) {
    return R"({ "objects": [
      { "Neighbour": {} },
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
    options.headless = options.waits = true;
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
    until([] { return Quorvel.Player() && Quorvel.IsPlayerLoaded() && !Quorvel.save->IsRestoring(); }, "arrives");
  }
  void save() {
    Quorvel.playerManager->SaveGame();
    for (int i = 0; i < 2000 && !Quorvel.playerManager->IsSavedGame(); i++) frames(1);
    ASSERT_TRUE(Quorvel.playerManager->IsSavedGame());
  }
  void toMenu() {
    Quorvel.BackToMainmenuScene();
    until([] { return Scenes::Current() == "menu" && !Scenes::IsLoading(); }, "in the menu");
  }
  void go(const std::string& scene) {
    Quorvel.playerManager->Teleporting(Find::First<TeleportOnPress>());
    until([&] { return Scenes::Current() == scene; }, "through the door");
    arrive();
  }
  // What the player would look for: everything that it has, where, and how it stands.
  static std::string things(const CharacterInventory& inventory) {
    std::string text;
    for (const ItemStack& stack : inventory.Items)
      text += Str(stack->Item->ItemKey, '*', stack->Num, inventory.IsEquiped(stack->Item->ItemKey) ? " worn, " : ", ");
    return Str(text, inventory.Money, " coins");
  }
  static std::string state() {
    const PlayerCharacter& player = *Quorvel.Player();
    std::vector<std::string> ground;
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>())
      if (!drop->object().IsDoomed()) ground.push_back(Str(drop->Item->ItemKey, '*', drop->Number, drop->UpgradedData));
    std::ranges::sort(ground);
    const Ref<Object> chest = Find::Named("Chest");
    const Ref<ValueSaveObject> meter = Find::First<ValueSaveObject>();
    return Str(player.Name, " in ", Scenes::Current(), "\nbag: ", things(*player.Inventory),
               "\nchest: ", chest ? things(*chest->Get<CharacterInventory>()) : "",
               "\nground: ", Texts::Join(ground, ", "), "\nhealth ", Numbers::ToInt(player.HealthPoint), ", level ",
               player.Status.Level, ", strength ", player.Status.STR, ", meter ", meter ? meter->Value : 0,
               "\nhas seen: ", Texts::Join(Quorvel.playerManager->Evented, ","),
               "\nhas done: ", Texts::Join(Quorvel.playerQuest->Completed, ","));
  }
  static void give(CharacterInventory& to, const std::string& key, int count) {
    to.AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), count);
  }
  static CharacterInventory& bag() { return *Quorvel.Player()->Inventory; }
  static CharacterInventory& chest() { return *Find::Named("Chest")->Get<CharacterInventory>(); }
};

TEST_F(WholeGame, EverythingIsWhereItWas) {
  const std::string somchai = makeCharacter("Somchai");
  enter(somchai);
  PlayerCharacter& player = *Quorvel.Player();
  EXPECT_NEAR(player.HealthPoint, player.HealthPointMax, 5);
  frames(120);  // the first seconds of a life
  bag().Clear();
  give(bag(), "MILK", 7);
  give(bag(), "STRAWHAT", 1);
  bag().EquipItem(bag().GetCollector("STRAWHAT"), false);
  bag().DropItem(bag().GetCollector("MILK"), 2);
  Quorvel.itemManager->DropItemWithUpgradedData("WOODSHIELD", 1, {2, 1}, false, false, 1000, "", "FF0000$", 3);
  bag().Money = 123;
  give(chest(), "EGG", 2);
  chest().Money = 5;
  player.HealthPoint = 42;
  player.Status.STR = 9;
  player.Status.Level = 4;
  Find::First<ValueSaveObject>()->Value = 3.5f;
  Quorvel.playerManager->SetEvented("BUILDBOAT");
  Quorvel.playerQuest->AddCompleteKey("GEN1");
  Quorvel.timer->TimeTravel(1500);
  const int64_t then = Quorvel.timer->GameTime;
  save();
  const std::string room =
      "bag: MILK*5, STRAWHAT*1 worn, 123 coins\nchest: EGG*2, 5 coins\n"
      "ground: MILK*1, MILK*1, WOODSHIELD*1FF0000$\nhealth 42, level 4, strength 9, meter 3.5\n"
      "has seen: BUILDBOAT\nhas done: GEN1";
  EXPECT_EQ(state(), "Somchai in myhouse\n" + room);

  go("home");
  EXPECT_EQ(things(bag()), "MILK*5, STRAWHAT*1 worn, 123 coins");
  EXPECT_GE(Quorvel.timer->GameTime, then + 30) << "the way takes time";
  Quorvel.itemManager->DropItem("EGG", 1, {2, 1}, false, false, 1000, "");
  go("myhouse");
  EXPECT_EQ(state(), "Somchai in myhouse\n" + room);

  startAgain();
  const std::string malee = makeCharacter("Malee");
  enter(malee);
  const std::string fresh = state();
  EXPECT_TRUE(fresh.starts_with("Malee in myhouse")) << fresh;
  for (const char* others : {"MILK", "STRAWHAT", "EGG", "WOODSHIELD", "level 4", "strength 9", "BUILDBOAT", "GEN1"})
    EXPECT_FALSE(Texts::Contains(fresh, others)) << others << " belongs to somebody else";
  give(bag(), "MILK", 1);
  Quorvel.playerManager->MeatEated = {"PORK"};
  save();
  toMenu();

  Quorvel.character->SelectPlayer(somchai);
  frames(1);
  EXPECT_FALSE(Quorvel.IsPlayerLoaded()) << "or he is told what the other has done";
  enter(somchai);  // in the same run
  EXPECT_EQ(Quorvel.playerManager->MeatEatedCount(), 0) << "who fasts answers for nobody else";
  EXPECT_EQ(state(), "Somchai in myhouse\n" + room);
  EXPECT_GE(Quorvel.timer->GameTime, then + 60);
  startAgain();
  enter(somchai);
  go("home");
  EXPECT_EQ(state(),
            "Somchai in home\nbag: MILK*5, STRAWHAT*1 worn, 123 coins\nchest: \nground: EGG*1\n"
            "health 42, level 4, strength 9, meter 0\nhas seen: BUILDBOAT\nhas done: GEN1");

  startAgain();
  SaveTool::SetString("StayingScene_" + somchai, "dream");
  Quorvel.character->SelectPlayer(somchai);
  Quorvel.playerManager->EnterGame();
  Quorvel.IsPlaying = true;
  until([] { return Scenes::Current() == "dream"; }, "goes on in a dream");
  Quorvel.playerManager->SetEvented("FROMSPACE");
  Quorvel.playerManager->Teleport("home", "myhouse_home");
  until([] { return Scenes::Current() == "home"; }, "wakes");
  arrive();
  EXPECT_TRUE(Texts::Contains(state(), "has seen: BUILDBOAT,FROMSPACE")) << state();
}

TEST_F(WholeGame, APlaceKnowsTheCharacterFromItsFirstMoment) {
  const std::string somchai = makeCharacter("Somchai");
  enter(somchai);
  frames(120);
  Quorvel.playerManager->SetEvented("BUILDBOAT");
  Quorvel.playerManager->ReachedMap("wood");
  Quorvel.playerQuest->AddCompleteKey("GEN1");
  Quorvel.relationshipManager->SetRelationShip("MIB", 3);
  Quorvel.npcManger->FollowerList.push_back({.NPCKey = "JAY", .UID = "J", .SceneStay = NPCFollower::kFollowing});
  go("home");
  EXPECT_TRUE(Neighbour::Sees.ends_with(" boat errand wood Jay3")) << Neighbour::Sees;
  save();
  const std::string then = Str(GameNow(), " boat errand wood Jay3");
  startAgain();
  enter(makeCharacter("Malee"));
  EXPECT_FALSE(Texts::Contains(Neighbour::Sees, " ")) << Neighbour::Sees;
  toMenu();
  enter(somchai);
  EXPECT_EQ(Neighbour::Sees, then);
}

// What leaves the bag lies on the ground: no moment may find it in neither, or in both.
TEST_F(WholeGame, ASaveIsThereWholeOrNotAtAll) {
  const std::string uid = makeCharacter("Somchai");
  enter(uid);
  frames(120);
  bag().Clear();
  give(bag(), "MILK", 2);
  save();
  const std::string before = state(), file = Facade::SaveGamePath();
  auto change = [&] {
    while (bag().GetItemNumber("MILK") > 0) bag().DropItem(bag().GetCollector("MILK"), 1);
    chest().Money += 10;
  };
  change();
  const std::string after = state();
  EXPECT_NE(before, after);

  // Killed: what stands in the file at each moment of the save.
  std::vector<std::string> seen;
  Quorvel.playerManager->SaveGame();
  for (int i = 0; i < 2000 && !Quorvel.playerManager->IsSavedGame(); i++) {
    frames(1);
    std::string now = Storage::ReadFile(file).value_or("");
    if (seen.empty() || seen.back() != now) seen.push_back(now);
  }
  EXPECT_GE(seen.size(), 2u);
  for (const std::string& content : seen) {
    Frame::Stop();
    Storage::WriteFileSafely(file, content);
    killAndStart();
    enter(uid);
    if (content == seen.back())
      EXPECT_EQ(state(), after);
    else
      EXPECT_TRUE(state() == before || state() == after) << state();
  }

  // Quit, or gone to the menu, in the middle: what had begun is finished.
  for (const bool quits : {true, false}) {
    change();
    const std::string then = state();
    Quorvel.playerManager->SaveGame();
    frames(12);
    if (quits) {
      startAgain();
    } else {
      toMenu();
    }
    enter(uid);
    EXPECT_EQ(state(), then);
  }
}

TEST_F(WholeGame, WhatIsPickedUpDuringASaveIsThereOnce) {
  enter(makeCharacter("Somchai"));
  frames(120);
  for (const int frame : {5, 20, 25, 34}) {
    bag().Clear();
    const Ref<ItemDrop> egg = Quorvel.itemManager->DropItem("EGG", 1, {2, 1}, false, false, 1000, "");
    Quorvel.playerManager->Teleport("myhouse", "myhouse_home");
    frames(frame);
    egg->Select(Quorvel.Player()->object());
    until([&] { return !Quorvel.playerManager->IsTravelling(); }, "through the door");
    arrive();
    int eggs = bag().GetItemNumber("EGG");
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) eggs += drop->Number, drop->object().Destroy();
    EXPECT_EQ(eggs, 1) << "picked up in frame " << frame;
  }
}

TEST_F(WholeGame, WhoeverPutsOnWhatIsBetterBeginsWithEachThingOnce) {
  Quorvel.SureBetterEquip = 2;
  enter(makeCharacter("Na"));
  Quorvel.BackToMainmenuScene();
  until([] { return Scenes::Current() == "menu"; }, "back in the menu");
  enter(makeCharacter("Ton"));
  const CharacterInventory& bag = *Quorvel.Player()->Inventory;
  EXPECT_EQ(bag.Items.size(), bag.StarterItem.size());
  for (const Ref<ItemEquip>& slot : bag.ItemEquipment)
    EXPECT_TRUE(!slot->Collector || std::ranges::count(bag.Items, slot->Collector) == 1) << slot->object().Name();
}

// By which the newer one of two devices' saves is known.
TEST_F(WholeGame, OnlyWhoHasDoneSomethingHasPlayed) {
  enter(makeCharacter("Malee"));
  frames(1200);
  go("home");
  frames(300);
  EXPECT_EQ(SaveTool::GetString("LAST_PLAYED"), "");
  SaveTool::SetString("LAST_PLAYED", "4000000000");  // by a device whose clock is wrong
  bag().Money += 5;
  frames(10);
  startAgain();
  EXPECT_GT(SaveTool::GetString("LAST_PLAYED"), "4000000000");
}

TEST_F(WholeGame, OnForeignGroundWhatWasTakenNeverComesBack) {
  enter(makeCharacter("Somchai"));
  frames(120);
  bag().Clear();
  for (const char* key : {"EGG", "MILK"}) Quorvel.itemManager->DropItem(key, 1, {2, 1}, false, false, 1000, "");
  go("home");
  go("myhouse");
  Quorvel.SceneConfig->IsOwned = false;
  Find::First<ItemDrop>()->Select(Quorvel.Player()->object());
  Quorvel.itemManager->DropItem("WOOD", 1, {2, 1}, false, false, 1000, "");
  Quorvel.SceneConfig->NotOwnSaveItemRate = 1;  // always...
  Quorvel.save->SaveProperty();
  Quorvel.SceneConfig->NotOwnSaveItemRate = -1;  // ... and never, which is what counts on leaving
  go("home");
  go("myhouse");
  EXPECT_TRUE(Texts::Contains(state(), "bag: EGG*1, ") && Texts::Contains(state(), "ground: MILK*1\n")) << state();
}

TEST_F(WholeGame, AllThatLiesThereWhenTheGameClosesComesBackAndFliesNowhere) {
  constexpr int kMany = 600;
  const std::string uid = makeCharacter("Somchai");
  enter(uid);
  frames(120);
  for (int i = 0; i < kMany; ++i)
    Quorvel.itemManager->DropItem("EGG", 1, {2 + static_cast<float>(i % 100) / 10, 1}, false, false, 1000, "")
        ->LieOn({2, 0});
  startAgain();
  enter(uid);
  EXPECT_EQ(Find::All<ItemDrop>().size(), kMany);
  frames(30);
  for (const Ref<ItemDrop>& egg : Find::All<ItemDrop>()) EXPECT_NEAR(egg->object().Position().x, 2, 0.1f);
}

TEST_F(WholeGame, APointIsSpentForGood) {
  const std::string uid = makeCharacter("Somchai");
  enter(uid);
  frames(1200);
  CharacterStatus& status = Quorvel.Player()->Status;
  const int strength = ++status.STR;
  ++status.Point;
  frames(30);
  killAndStart();
  enter(uid);
  EXPECT_EQ(Quorvel.Player()->Status.STR, strength);
}

TEST_F(WholeGame, LootThatLayThereStillComesToWhoeverPasses) {
  const std::string uid = makeCharacter("Somchai");
  enter(uid);
  frames(120);
  bag().Clear();
  give(bag(), "MILK", 1);
  bag().DropItem(bag().GetCollector("MILK"), 1);
  Quorvel.itemManager->DropItem("EGG", 1, {8, 1}, false, false, 1000, "");
  frames(60);
  startAgain();
  enter(uid);
  Quorvel.AutoPicking = true;
  for (float x = 0; x < 9; x += 0.1f) {
    Quorvel.Player()->object().SetPosition({x, 0, 0});
    frames(1);
  }
  EXPECT_TRUE(things(bag()).starts_with("EGG*1, 0 coins")) << "what was laid down stays there: " << things(bag());
}

TEST_F(WholeGame, WhoLeavesInTheMiddleOfAnArrivalLosesNothing) {
  const std::string uid = makeCharacter("Somchai");
  enter(uid);
  frames(120);
  bag().Clear();
  give(bag(), "MILK", 2);
  bag().DropItem(bag().GetCollector("MILK"), 1);
  give(chest(), "EGG", 2);
  Find::First<ValueSaveObject>()->Value = 7;
  Quorvel.Player()->HealthPoint = 42;
  save();
  const std::string then = state();
  const auto arriveFor = [&](int frame) {
    Quorvel.character->SelectPlayer(uid);
    Quorvel.playerManager->EnterGame();
    Quorvel.IsPlaying = true;
    until([] { return Scenes::Current() == "myhouse"; }, "enters");
    frames(frame);
  };
  for (const int frame : {1, 2, 3, 33, 66, 80, 110, 123, 130, 181}) {
    SCOPED_TRACE(frame);
    killAndStart();
    arriveFor(frame);
    killAndStart();
    arriveFor(frame);
    toMenu();
    arriveFor(frame);
    go("home");
    go("myhouse");
    EXPECT_EQ(state(), then);
  }
}

TEST_F(WholeGame, NobodyEarnsTrophiesInTheMenu) {
  enter(makeCharacter("Somchai"));
  frames(120);
  Quorvel.playerQuest->Killed = {{"TANI", "", 4}};
  frames(1);
  EXPECT_TRUE(Quorvel.Achievements->IsAchievementPassed("ACHIEVEMENT_1_14"));
  toMenu();
  Quorvel.Achievements->RemoveAllSavedAchievement();
  frames(1);
  EXPECT_FALSE(Quorvel.Achievements->IsAchievementPassed("ACHIEVEMENT_1_14"));
}

// What is placed returns after a second, and these must find it there.
TEST_F(WholeGame, APlaceIsRestoredInItsTime) {
  enter(makeCharacter("Somchai"));
  frames(120);
  Quorvel.itemManager->DropItem("EGG", 1, {2, 1}, false, false, 1000, "");
  Find::First<ValueSaveObject>()->Value = 7;
  go("home");
  Quorvel.playerManager->Teleporting(Find::First<TeleportOnPress>());
  until([] { return Scenes::Current() == "myhouse" && Quorvel.playerManager->IsPlayable(); }, "back at home");
  Quorvel.Player()->object().SetPosition({9, 0, 0});
  const auto restored = [] {
    return Str(Quorvel.Player()->object().Position().x < 0 ? "player " : "", Find::First<ItemDrop>() ? "egg " : "",
               Find::First<ValueSaveObject>()->Value == 7 ? "meter" : "");
  };
  frames(90);
  EXPECT_EQ(restored(), "");
  frames(24);
  EXPECT_EQ(restored(), "player ");
  frames(12);
  EXPECT_EQ(restored(), "player egg meter");
}

TEST_F(WholeGame, AForgedSaveStillGivesAGame) {
  for (const std::string& place : {std::string(300, 'x'), std::string("boot"), std::string("../scenes/home")}) {
    const std::string uid = makeCharacter("Somchai");
    for (const char* key : {"StayingScene_", "PreviousScene_"}) SaveTool::SetString(key + uid, place);
    SaveTool::SetString("HomeScene_", place);
    SaveTool::SetFloat("SIZE_Z", -1e7f);
    SaveTool::SetFloat(uid + "_EXP", std::nanf(""));
    for (const char* key : {"_LEVEL", "_STR", "_AGI", "_Point"}) SaveTool::SetInt(uid + key, INT32_MAX);
    SaveTool::SetString("GAMETIME_SEC_" + uid, Str(INT64_MAX));
    SaveTool::SetString("ITEMDROP_myhouse_key_" + uid, "EGG|1|-3e38,0,0|900|5|&");
    startAgain();
    enter(uid);
    frames(120);
    EXPECT_EQ(Scenes::Current(), "myhouse");
    EXPECT_GE(Quorvel.ZCamera, -30);
    EXPECT_GT(Quorvel.timer->GameTime, 0);
    EXPECT_LE(Quorvel.Player()->Status.STR, 100000);
    EXPECT_FALSE(std::isnan(Quorvel.Player()->Status.EXP));
    ASSERT_EQ(Find::All<ItemDrop>().size(), 1u);
    EXPECT_NEAR(Find::First<ItemDrop>()->object().Position().x, 0, 30);

    Quorvel.Player()->object().SetPosition({500, -90, 0});
    frames(180);
    EXPECT_NEAR(Quorvel.Player()->object().Position().y, 0, 0.5) << "who falls out of the world is caught";
  }
}

TEST_F(WholeGame, ReadsWhatOldAndDamagedSavesHold) {
  const std::string uid = makeCharacter("Somchai");
  Quorvel.gameData->Skills->SkillDatas.clear();
  auto skill = [](int job, int index) {
    auto data = std::make_shared<SkillData>();
    data->JobIndex = job;
    data->SkillIndex = index;
    data->OpensAt = 4 * (index - 1);
    Quorvel.gameData->Skills->SkillDatas.push_back(data);
    return data;
  };
  const std::vector<std::shared_ptr<SkillData>> skills{skill(3, 1), skill(3, 2), skill(3, 3), skill(4, 1)};
  SaveTool::SetString("StayingScene_" + uid, "a place that is gone");  // so the way leads home
  SaveTool::SetInt(uid + "_JobIndex", 3);
  SaveTool::SetInt(uid + "_JobClassIndex", 0);
  SaveTool::SetInt(uid + "_LEVEL", -5);
  SaveTool::SetString(uid + "_JobLevelLine", "3,,2,x,9,");
  SaveTool::SetString(uid + "_SUCCESS", "money_120&kill_4&broken&");
  const std::string bikes =
      "A-1-1|False|1,2.5,0|market|BIKE1|-1,1,1|key&B-1-1|False|0,0,0|myhouse|NOSUCHBIKE|1,1,1|key&";
  SaveTool::SetString("Bike_" + uid, bikes);
  std::string items = "GRASS|1|0,0,0|900|5|&cut|short&milk|2|1,9,0|900|5|&";
  for (int i = 0; i < 24; i++) items += Str("EGG|1|", 0.8f * static_cast<float>(i) - 4, ",1,0|900|5|&");
  SaveTool::SetString("ITEMDROP_myhouse_key_" + uid, items + "DEVYJONE|1|2,1,0|900|5|&");

  enter(uid);
  const CharacterStatus& status = Quorvel.Player()->Status;
  EXPECT_EQ(status.JobIndex, 3);
  EXPECT_EQ(status.JobClassIndex, 1);
  EXPECT_EQ(status.Level, 1);
  EXPECT_EQ(skills[0]->Level, 3);
  EXPECT_EQ(skills[1]->Level, 2);
  EXPECT_EQ(skills[2]->Level, 0);
  EXPECT_EQ(skills[3]->Level, 0);
  EXPECT_EQ(std::ranges::find(Quorvel.Scores, "kill", &GameScore::Key)->Score, 4);
  int eggs = 0, other = 0;
  for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) {
    (drop->Item->ItemKey == "EGG" ? eggs : other)++;
    EXPECT_LT(drop->object().Position().y, 0.5f) << "on the ground";
    EXPECT_EQ(drop->DropTime, 5);
  }
  EXPECT_EQ(eggs + other, 21) << "twenty things, and the treasure";

  skills[2]->Level = 5;
  save();
  EXPECT_EQ(SaveTool::GetString(uid + "_JobLevelLine"), "3,2,5,");
  EXPECT_EQ(SaveTool::GetString("Bike_" + uid), bikes) << "bikes elsewhere, and unknown ones, stay on the list";
  EXPECT_EQ(SaveTool::GetString(uid), "Somchai");

  toMenu();
  enter(makeCharacter("Malee"));
  EXPECT_EQ(skills[0]->Level, 0) << "nobody is born with another's skills";
}
