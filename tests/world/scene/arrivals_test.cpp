#include <map>

#include "core/clock/game_timer.h"
#include "outing_test.h"
#include "world/interaction/teleport_on_press.h"

class ArrivalsTest : public OutingTest {
 protected:
  static float wayToNearestFoe() {
    float way = 99;
    for (const Ref<Object>& foe : Find::Tagged("Enemy"))
      way = std::min(way, std::abs(foe->Position().x - xOf(player())));
    return way;
  }
  static void waitUntil(float hour) {
    GameTimer& timer = *Quorvel.timer;
    timer.TimeTravel(std::fmod(hour + 24 - timer.WorldDate.deltaHour, 24.0f) / 24 * timer.SecPerDay);
    seconds(0.1f);
  }
};

// Whoever arrives sees them before they reach him, also those whom the buttons would cover.
TEST_F(ArrivalsTest, NoFoeWaitsWhereOneArrives) {
  constexpr float kThirdOfTheScreen = 5.4f;
  const struct {
    const char* scene;
    float hour;
  } places[] = {{"wood", 10}, {"hill", 22},       {"graveyard", 22}, {"deepwood", 22}, {"swamp", 10},  {"cave", 10},
                {"camp", 22}, {"woodisland", 10}, {"undersea", 10},  {"island", 22},   {"desert", 10}, {"ufo", 10}};
  for (const auto& [scene, hour] : places) {
    std::multimap<std::string, float> doors;
    Scenes::Inspect(scene, [&](const Object& top) {
      for (const Ref<TeleportOnPress>& door : top.GetAllBelow<TeleportOnPress>())
        if (!door->EnterScene.empty()) doors.emplace(door->EnterSceneKey, door->object().Position().x);
    });
    for (const auto& [key, x] : doors) {
      SCOPED_TRACE(Str(scene, " ", key));
      waitUntil(hour);
      player().Immortal = true;
      travel(scene, key);
      EXPECT_GT(wayToNearestFoe(), kThirdOfTheScreen);
    }
  }
}
