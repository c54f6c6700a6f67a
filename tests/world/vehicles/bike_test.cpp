#include "world/vehicles/bike.h"

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/screens/gui_item.h"
#include "outing_test.h"
#include "world/interaction/option_menu.h"

class BikeTest : public OutingTest {
 protected:
  static Ref<Bike> park(const std::string& key, float x) {
    const Ref<Bike> bike = Object::Copy(Templates::Load("NPCS/" + key), groundAt(x) + Vec3(0, 1))->Get<Bike>();
    bike->CreatUID();
    seconds(1.5f);
    return bike;
  }
  // An old one to try stands in the village.
  static std::vector<Ref<Bike>> own() {
    std::vector<Ref<Bike>> bikes = Find::All<Bike>();
    std::erase_if(bikes, [](const Ref<Bike>& bike) { return bike->IsFreeBike; });
    return bikes;
  }
  // With the stick held that way until it gets past x; false if the rider came off, or never got there.
  static bool rideTo(const Ref<Bike>& bike, float x, float time) {
    const float way = x > xOf(*bike) ? 1.0f : -1.0f;
    Input::SetAxis("Horizontal", way);
    const bool there = within(time, [&] { return !bike->Driver || (xOf(*bike) - x) * way >= 0; });
    Input::SetAxis("Horizontal", 0);
    return there && bike->Driver;
  }
};

TEST_F(BikeTest, EveryVehicleClimbsTheHillAndComesBackFromTheWall) {
  travel("hill", "wood_hill");
  for (const char* key : {"BIKE1", "BIKE2", "BIKE3", "HORSE"}) {
    SCOPED_TRACE(key);
    const Ref<Bike> bike = park(key, 6);
    bike->Driving();
    EXPECT_TRUE(rideTo(bike, 88, 25)) << xOf(*bike);
    EXPECT_FALSE(rideTo(bike, 95, 3));
    EXPECT_TRUE(rideTo(bike, 14, 25)) << xOf(*bike);
    seconds(3);
    EXPECT_LT(bike->NowSpeed, 0.3f);
    bike->Pop();
    seconds(3);
    for (const Ref<WheelJoint>& axle : bike->Wheels) {
      const Vec3 hub = axle->Wheel->object().Position();
      EXPECT_GT(hub.y, groundAt(hub.x).y + 0.15f);
    }
    bike->RemoveBike();
    seconds(1);
    EXPECT_TRUE(player().IsGround);
  }
}

TEST_F(BikeTest, EveryVehicleStartsWhereverItStandsOnAHill) {
  travel("hill", "wood_hill");
  for (const char* key : {"BIKE1", "BIKE2", "BIKE3", "HORSE"})
    for (const float from : {31.4f, 35.4f, 40.2f})
      for (const float way : {8.0f, -8.0f}) {
        const Ref<Bike> bike = park(key, from);
        bike->Driving();
        seconds(0.3f);
        EXPECT_TRUE(rideTo(bike, from + way, 3)) << key << " from " << from << " ends at " << xOf(*bike);
        bike->RemoveBike();
        seconds(0.1f);
      }
}

TEST_F(BikeTest, WhoRidesIsStruckAndShotLikeAnybody) {
  goToEmptyField();
  player().Immortal = true;
  for (const char* vehicle : {"BIKE1", "HORSE"}) {
    const Ref<Bike> bike = park(vehicle, 24);
    bike->Driving();
    for (const char* path : {"NPCS/WILD", "NPCS/ALIENR"}) {
      const Ref<NPCCharacter> foe = put(path, 28);
      strike(*foe, 1);
      int hits = 0;
      within(20, [&] {
        hits += std::exchange(player().LastHit, nullptr) == foe;
        return false;
      });
      EXPECT_GE(hits, 5) << path << " at " << vehicle;
      foe->object().Destroy();
    }
    bike->RemoveBike();
  }
}

TEST_F(BikeTest, TheRaceCanBeFinishedOnALentBicycle) {
  travel("race", "JOE");
  const Ref<Bike> bike = Find::First<Bike>();
  ASSERT_TRUE(bike && bike->IsFreeBike);
  bike->Driving();
  EXPECT_TRUE(rideTo(bike, 230, 50)) << xOf(*bike);
}

TEST_F(BikeTest, ALentBicycleStaysBehindAndIsWorthNothing) {
  for (const char* place : {"race", "village"}) {
    travel(place, "JOE");
    const Ref<Bike> bike = Find::First<Bike>();
    bike->Driving();
    seconds(1);
    travel("home", "home_village");
    EXPECT_FALSE(Find::First<Bike>() || player().object().Parent()) << place;
  }
  travel("village", "JOE");
  const int32_t money = player().Inventory->Money;
  Find::First<Bike>()->SellThis();
  EXPECT_EQ(player().Inventory->Money, money);
}

TEST_F(BikeTest, ADitchOfTheRacePutsARiderBackAndLetsAWalkerOut) {
  travel("race", "JOE");
  const Ref<Bike> bike = Find::First<Bike>();
  bike->Driving();
  bike->object().SetPosition({105, 0.5f, 0});
  EXPECT_TRUE(within(3, [&] { return xOf(*bike) < 100; }));
  seconds(2);
  bike->Pop();
  seconds(2);

  for (const float x : {105.0f, 105.85f}) {  // into the water, and onto the very edge
    player().object().SetPosition({x, 1, 0});
    auto walksOn = [] { return player().Move({1, 0}), xOf(player()) > 108; };
    seconds(1);
    within(2, walksOn);
    player().Jump();
    EXPECT_TRUE(within(3, walksOn)) << x << " ends at " << xOf(player());
  }
}

TEST_F(BikeTest, ItComesAlongWaitsWhereItWasLeftAndIsSoldOnce) {
  goToEmptyField();
  park("BIKE1", 25)->Driving();
  seconds(0.2f);
  travel("village", "home_village");
  ASSERT_EQ(own().size(), 1u);
  EXPECT_EQ(own()[0]->Driver, Ref<Object>(player().object()));
  ASSERT_TRUE(rideTo(own()[0], 20, 10));
  seconds(3);
  own()[0]->Pop();
  const float left = xOf(*own()[0]);

  travel("home", "home_village");
  EXPECT_TRUE(own().empty());
  travel("village", "home_village");
  ASSERT_EQ(own().size(), 1u);
  const Ref<Bike> bike = own()[0];
  EXPECT_NEAR(xOf(*bike), left, 1);
  EXPECT_GT(bike->object().Up().y, 0.9f);

  const int32_t money = player().Inventory->Money;
  bike->SellThis();
  bike->SellThis();
  EXPECT_EQ(player().Inventory->Money, money + 900);
  travel("home", "home_village");
  travel("village", "home_village");
  EXPECT_TRUE(own().empty());
}

TEST_F(BikeTest, ARiderWhoTipsOverIsHurtAndOutlivesTheVehicle) {
  goToEmptyField();
  const Ref<Bike> bike = park("BIKE1", 25);
  bike->Driving();
  seconds(0.5f);
  const float health = player().HealthPoint;
  bike->object().SetPosition(groundAt(25) + Vec3(0, 3));
  bike->object().SetRotation(180);
  seconds(0.1f);
  EXPECT_FALSE(bike->Driver);
  EXPECT_LT(player().HealthPoint, health);

  seconds(3);
  bike->Driving();
  seconds(0.5f);
  bike->object().Destroy();
  seconds(1.5f);
  ASSERT_TRUE(Quorvel.Player());
  EXPECT_TRUE(player().IsGround);
}

TEST_F(BikeTest, AMotorbikeFlatOutOverTheDykesThrowsItsRider) {
  travel("ricefield", "home_ricefield");
  const Ref<Bike> bike = park("BIKE2", 2);
  bike->Driving();
  for (int lap = 0; lap < 4 && bike->Driver; ++lap) rideTo(bike, lap % 2 ? 2 : 39, 10);
  EXPECT_FALSE(bike->Driver);
}

TEST_F(BikeTest, TheHorseComesFromAnotherPlaceWhenWhistledFor) {
  goToEmptyField();
  park("HORSE", 25);
  travel("village", "home_village");
  standAt(50);
  for (int call = 0; call < 2; ++call) {
    seconds(5.5f);
    EXPECT_TRUE(Quorvel.HUD->CallingButton->object().IsShown());
    Quorvel.HUD->CallHorse();
    ASSERT_EQ(own().size(), 1u);
    const Ref<Bike> horse = own()[0];
    EXPECT_TRUE(within(10, [&] { return !horse->Called; }));
    seconds(3);
    EXPECT_NEAR(xOf(*horse), xOf(player()), 6);
    EXPECT_NEAR(horse->object().Position().y, 0.55f, 0.2f);
    standAt(20);
  }
  travel("skillfield", "skillfield");
  EXPECT_FALSE(Find::First<Bike>());
}

TEST_F(BikeTest, TheWhistleGoesAsSoonAsOneRides) {
  goToEmptyField();
  park("HORSE", 25);
  travel("village", "home_village");
  ASSERT_TRUE(Quorvel.HUD->CallingButton->object().IsShown());
  Quorvel.HUD->CallHorse();
  own()[0]->Driving();
  seconds(1);
  EXPECT_FALSE(Quorvel.HUD->CallingButton->object().IsShown());
}

TEST_F(BikeTest, WhoTalksFromTheSaddleGoesOnLookingAhead) {
  travel("village", "home_village");
  const Ref<Bike> bike = Find::First<Bike>();
  const float x = xOf(*bike);
  standAt(x);
  bike->Driving();
  seconds(0.5f);
  const float ahead = player().object().Scale().x;
  put("NPCS/BENZ", x + 2)->Get<InteractiveOptionsList>()->GetObjectOption();
  seconds(1);
  Quorvel.HUD->NPCCloseAll();
  ASSERT_TRUE(rideTo(bike, x + 5, 10));
  EXPECT_EQ(player().object().Scale().x, ahead);
}

TEST_F(BikeTest, AWishedForBicycleIsBoughtWithOneTapBesideItsSeller) {
  goToEmptyField();
  PlayerHUD& hud = *Quorvel.HUD;
  hud.SetFavoriteThing(Templates::Load<ItemData>("Items/BIKE1"));
  put("NPCS/BENZ", 27);
  seconds(0.2f);
  EXPECT_FALSE(hud.BuyFavorite->IsActive());
  player().Inventory->Money = 2000;
  seconds(0.2f);
  EXPECT_TRUE(hud.BuyFavorite->IsActive());

  hud.BuyFavoriteThing();
  hud.BuyFavoriteThing();
  seconds(3);
  EXPECT_EQ(player().Inventory->Money, 200);
  EXPECT_FALSE(hud.FavoriteIcon->object().IsShown());
  ASSERT_EQ(Find::All<Bike>().size(), 1u);
  EXPECT_FALSE(Find::First<Bike>()->UID.empty());
  EXPECT_TRUE(Find::First<Bike>()->IsGrounded());
}
