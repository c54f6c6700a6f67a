#pragma once
#include "characters/player/player_character.h"
#include "core/travel/player_manager.h"
#include "engine/physics/body.h"
#include "game_test.h"
#include "items/inventory/character_inventory.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "persistence/game/character_manager.h"

// A new character out in the world, with the game's own data and screen.
class OutingTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    openGame();
    Quorvel.IsPlaying = true;
    ASSERT_TRUE(Quorvel.character->RegisterPlayer("ANN", "1,1,1", "Ann", 0));
    Quorvel.character->SelectPlayer("ANN");
    ASSERT_TRUE(Scenes::Load("myhouse"));
    seconds(0.1f);
    Quorvel.StopWaiting("loadingscene");
    seconds(8);
  }

  static PlayerCharacter& player() { return *Quorvel.Player(); }
  static float xOf(const Component& thing) { return thing.object().Position().x; }
  static Vec3 groundAt(float x) { return Facade::GetGroundTouch({x, 8}) + Vec2(0, 0.05f); }

  // Nothing that the story has to say holds the game up.
  static void seconds(float time) {
    within(time, [] { return false; });
  }
  template <class Condition>
  static bool within(float time, Condition holds) {
    for (; time > 0 && !holds(); time -= Clock::kFrame) {
      if (Quorvel.TimeScale <= 0 && Quorvel.Player()) Quorvel.Player()->CloseAll();
      Frame::Run(false);
    }
    return holds();
  }

  static void travel(const std::string& scene, const std::string& doorKey) {
    Quorvel.playerManager->Teleport(scene, 0, doorKey);
    within(60, [] { return !Quorvel.playerManager->IsTravelling(); });
    seconds(6);
  }
  static void standAt(float x) { player().object().SetPosition(groundAt(x)); }
  static void goToEmptyField() {
    travel("skillfield", "skillfield");
    standAt(24);
  }

  static Ref<NPCCharacter> put(const std::string& path, float x) {
    return Object::Copy(Templates::Load(path), groundAt(x))->Get<NPCCharacter>();
  }
  static std::vector<Ref<NPCCharacter>> allOf(std::string_view key) {
    std::vector<Ref<NPCCharacter>> found = Find::All<NPCCharacter>();
    std::erase_if(found, [key](const Ref<NPCCharacter>& npc) { return npc->NPCKey != key || !npc->IsAlive; });
    return found;
  }
  static void strike(DamageManager& victim, float damage) {
    DamagePackage hit;
    hit.Attacker = player();
    hit.Team = player().Team;
    hit.Damage = damage;
    hit.PureDamage = true;
    victim.ApplyDamage(hit);
  }
  static void kill(DamageManager& victim) { strike(victim, victim.HealthPointMax * 2); }
};
