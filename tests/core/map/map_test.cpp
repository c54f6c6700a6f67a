#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/game_data.h"
#include "core/map/mini_map.h"
#include "core/map/root_nodes.h"
#include "core/map/warp_loader.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "game_test.h"
#include "hud/panels/gui_calendar.h"
#include "items/inventory/character_inventory.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/quest_records.h"

// The map and the journeys of the game's own data, seen from the yard at home.
class MapTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    openGame(false);
    Quorvel.IsPlaying = true;
    Scenes::Load("home");
    frames(60);
    screen = Object::Make("Screen");
    screen->Add<Canvas>();
  }
  Ref<GUIMiniMap> openMap() { return Object::Copy(Templates::Load("GUI/Map"), screen)->Get<GUIMiniMap>(); }
  static std::string marked(const GUIMiniMap& map) {  // the nearest in capitals, who is away in brackets
    std::string all;
    for (const Ref<MapPoint>& point : map.MapPoint) {
      if (!point->Marker || !point->Marker->object().IsShown()) continue;
      std::string name = point->WarpToScene;
      if (point->Marker->Size.x > 150) name[0] = static_cast<char>(name[0] - 32);
      all += point->Markerolor.a < 1 ? "(" + name + ") " : name + " ";
    }
    return all;
  }
  Ref<Object> screen;
};

TEST_F(MapTest, KeepsItsZoomAndStillFindsThings) {
  const Ref<GUIMiniMap> map = openMap();
  frames(2);
  map->ParrentMap->SetScale(2);
  map->Close();
  map->Open();
  map->FindKey("temple", QuestObjectiveType::Reached);
  frames(3);
  EXPECT_EQ(map->ParrentMap->Scale().x, 2);
  EXPECT_LT(Distance(map->Map->At, -2 * map->GetMapPoint("temple")->MyRect->At), 1);
  map->ParrentMap->SetScale(0.1f);
  frames(20);
  EXPECT_NEAR(map->ParrentMap->Scale().x, 0.5f, 0.01f);
}

TEST_F(MapTest, AWayOverTheMapTakesTimeForEachOfItsPlaces) {
  frames(240);
  for (const char* scene : {"home", "village", "temple"}) Quorvel.playerManager->ReachedMap(scene);
  frames(2);
  const int64_t before = Quorvel.timer->GameTime;
  EXPECT_EQ(Quorvel.sceneLoader->MapRoot->FindDoorSceneEntered("home", "temple"), "village_temple");
  frames(10);
  EXPECT_NEAR(static_cast<float>(Quorvel.timer->GameTime - before), 30, 1);
}

TEST_F(MapTest, ShowsWhereThingsAreAndTheNearestOfThem) {
  const Ref<GUIMiniMap> map = openMap();
  for (const Ref<MapPoint>& point : map->MapPoint) {
    if (point->WarpToScene == "home") point->HasKeys = {"NEAR"};
    if (point->WarpToScene == "temple") point->HasKeys = {"THING", "MONK"};
    if (point->WarpToScene == "village") point->HasKeys = {"THING", "NEAR", "JAY"};
    if (point->WarpToScene == "undersea") point->HasKeys = {"THING", "JAY"};
  }
  Quorvel.npcManger->NpcOnTime = {{"JAY", "village", 7, 8}, {"JAY", "undersea", 0, 24}, {"MONK", "temple", 2, 3}};
  Quorvel.timer->WorldDate.deltaHour = 12;
  struct Row {
    const char* key;
    QuestObjectiveType type;
    const char* marked;
  };
  const Row rows[] = {
      {"THING", QuestObjectiveType::Item, "Village (temple) (undersea) "},
      {"NEAR", QuestObjectiveType::Item, "Home (village) "},
      {"JAY", QuestObjectiveType::Contact, "(Village) undersea "},
      {"ricefield", QuestObjectiveType::Reached, "Ricefield "},
      {"THING", QuestObjectiveType::Follow, ""},
      {"", QuestObjectiveType::Item, ""},
      {"NOWHERE", QuestObjectiveType::Item, ""},
  };
  for (const Row& row : rows) {
    map->FindKey(row.key, row.type);
    std::string found = marked(*map);
    EXPECT_EQ(found, row.marked) << row.key;
  }
  map->FindKey(rows[0].key, rows[0].type);
  EXPECT_TRUE(map->MapHasKey("undersea", "JAY"));
  EXPECT_EQ(marked(*map), rows[0].marked) << "a question brightens no mark";
  EXPECT_TRUE(map->MapHasKey("temple", "MONK"));
  EXPECT_FALSE(map->MapHasKey("home", "MONK"));
}

TEST_F(MapTest, TheFlagStandsWhereOneEnteredWhatIsNotOnTheMap) {
  const std::pair<const char*, const char*> rows[] = {
      {"myhouse", "home"}, {"boxFinal", "box"}, {"chickfarm", "hill"}, {"tent", "hill"}, {"newtent", "hill"}};
  for (const auto& [scene, flag] : rows) {
    Scenes::Load(scene);
    frames(2);
    Quorvel.sceneLoader->PreviousScene = "hill";
    const Ref<GUIMiniMap> map = openMap();
    ASSERT_TRUE(map->GetMyPoint()) << scene;
    EXPECT_EQ(map->GetMyPoint()->WarpToScene, flag) << scene;
    map->object().Destroy();
  }
}

TEST_F(MapTest, CanBeDrawnAlongAsFarAsItReaches) {
  const Ref<GUIMiniMap> map = openMap();
  const Ref<ScrollView> view = map->Scroll;
  frames(1);
  const Vec2 before = map->Map->At;
  view->pointerDragged({.moved = {0, 20}});
  frames(1);
  EXPECT_GT(map->Map->At.y, before.y);
  view->pointerDragged({.moved = {5000, 5000}});
  frames(1);
  const Vec2 room = (map->Map->Size - view->Get<UiRect>()->DrawnSize()) * 0.5f;
  EXPECT_EQ(map->Map->At, room) << "no gap beside it";
}

TEST_F(MapTest, AJourneyIsPaidOnce) {
  frames(240);
  const Ref<GUIWarpLoader> list = Object::Copy(Templates::Load("GUI/Journeys"), screen)->Get<GUIWarpLoader>();
  list->LoadWarp({{"", "home", "", 50, 5}, {"", "ricefield", "", -5, 5}, {"", "ricefield", "home_ricefield", 1500, 5}});
  frames(1);
  CharacterInventory& purse = *Quorvel.Player()->Inventory;
  purse.Money = 1499;
  for (const Ref<GUIWarpInstance>& row : list->Warps) row->Warp();
  frames(30);
  EXPECT_FALSE(Quorvel.playerManager->IsTravelling()) << "here already, no price, too dear";
  EXPECT_EQ(list->Warps[2]->PriceText->Text, "1,500");

  purse.Money = 3500;
  list->Warps[2]->Warp();
  list->Warps[2]->Warp();
  frames(20);
  EXPECT_EQ(purse.Money, 2000);
  EXPECT_FALSE(list->object().IsShown());
  for (int i = 0; i < 2000 && Scenes::Current() != "ricefield"; i++) frames(1);
  EXPECT_EQ(Scenes::Current(), "ricefield");
}

TEST_F(MapTest, AJourneyOutlastsItsListAndItsCoverFallsWhenThereIsNone) {
  frames(240);
  const Ref<GUIWarpLoader> list = Object::Copy(Templates::Load("GUI/Journeys"), screen)->Get<GUIWarpLoader>();
  list->LoadWarp({{"", "ricefield", "home_ricefield", 0, 5}});
  PlayerCharacter& player = *Quorvel.Player();
  const auto isCovered = [] { return IsShown(Quorvel.gameData->FirstPreload) || Quorvel.IsLoadingScene; };
  list->Warps[0]->Warp();
  EXPECT_TRUE(isCovered());
  player.IsAlive = false;
  frames(30);
  EXPECT_FALSE(isCovered());
  EXPECT_EQ(Scenes::Current(), "home");

  player.IsAlive = true;
  list->Warps[0]->Warp();
  list->object().Hide();  // as by a key
  for (int i = 0; i < 2000 && Scenes::Current() != "ricefield"; i++) frames(1);
  EXPECT_EQ(Scenes::Current(), "ricefield");
}

TEST_F(MapTest, WaysAreReckonedFromWhereOneReallyIs) {
  for (const std::string& scene : Scenes::List())
    EXPECT_EQ(SceneLoader::FromBuilding(scene), Quorvel.npcManger->IsBuildedScene(scene)) << scene;
  for (const std::string& scene : Scenes::List()) {
    Quorvel.playerManager->ReachedMap(scene);
    EXPECT_TRUE(Quorvel.playerManager->IsReached(scene)) << scene;
  }
}

TEST_F(MapTest, TheCalendarBeginsEachMonthOnItsWeekday) {
  const Ref<GUICalendar> month = Object::Copy(Templates::Load("GUI/Calendar"), screen)->GetBelow<GUICalendar>();
  GameDate& date = Quorvel.timer->WorldDate;
  date.Month = 3;
  date.FirstDayOnMonth = 6;
  date.Day = 30;
  month->Reload();
  month->Reload();
  std::vector<Ref<Object>> days;
  for (const Ref<Object>& day : month->Canvas->Children())
    if (!day->IsDoomed()) days.push_back(day);
  ASSERT_EQ(days.size(), 30u);
  const Vec2 step = days[0]->Get<UiRect>()->Size + Vec2(month->Space, month->Space);
  auto place = [&](size_t day) {
    const Vec2 at = days[day - 1]->Get<UiRect>()->At;
    return Str(at.x / step.x, " ", std::abs(at.y / step.y));
  };
  EXPECT_EQ(place(1), "6 0");
  EXPECT_EQ(place(2), "0 1");
  EXPECT_EQ(place(8), "6 1");
  EXPECT_EQ(place(30), "0 5");
  EXPECT_EQ(days[28]->ChildCount(), 1);
  EXPECT_EQ(days[29]->ChildCount(), 2) << "today is marked";
}
