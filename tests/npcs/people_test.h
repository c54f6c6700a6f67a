#pragma once
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/travel/player_manager.h"
#include "game_test.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "persistence/game/character_manager.h"

// The real game with a new character, for what people and animals do in it.
class PeopleTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    openGame();
    Quorvel.IsPlaying = true;
    ASSERT_TRUE(Quorvel.character->RegisterPlayer("ANN", "1,1,1", "Ann", 0));
    Quorvel.character->SelectPlayer("ANN");
    ASSERT_TRUE(Scenes::Load("myhouse"));
    settle();
    Quorvel.StopWaiting("loadingscene");
    setHour(9);
  }

  // Until everybody stands in the scene, and the player can act.
  void settle() {
    frames(30);
    const auto isBusy = [] { return Quorvel.playerManager->IsTravelling() || !Quorvel.npcManger->IsSpawnedNPC(); };
    for (int i = 0; i < 5000 && isBusy(); ++i) Frame::Run(false);
    frames(90);
    Quorvel.HUD->StoryCloseAll();
    frames(2);
  }
  void travel(const std::string& scene, const std::string& doorKey = "") {
    Quorvel.playerManager->Teleport(scene, 0, doorKey);
    settle();
  }
  void setHour(float hour) {
    Quorvel.timer->DateUpdate();
    const float ahead = std::fmod(hour - Quorvel.timer->WorldDate.deltaHour + 24, 24.0f);
    Quorvel.timer->TimeTravel(ahead / 24 * Quorvel.timer->SecPerDay);
    Quorvel.timer->DateUpdate();
    frames(2);
  }

  static NPCManager& people() { return *Quorvel.npcManger; }
  static RelationshipManager& friends() { return *Quorvel.relationshipManager; }
  static CharacterInventory& bag() { return *Quorvel.Player()->Inventory; }
  static Ref<ItemData> item(const std::string& key) { return Quorvel.itemManager->GetItemDataByItemKey(key); }
  static Ref<NPCCharacter> figure(std::string_view key) { return NPCManager::FindSceneNPCByNPCKey(key); }
  static int count(std::string_view key) {
    const std::vector<Ref<NPCCharacter>> all = Find::AllWithHidden<NPCCharacter>();
    return static_cast<int>(std::ranges::count(all, key, [](const auto& npc) { return npc->NPCKey; }));
  }

  // As from the drover: it follows the player.
  Ref<NPCCharacter> buy(const std::string& key) {
    bag().SpawnNPC(Templates::Load("NPCS/" + key), 1, Quorvel.Player()->object().Position() + Vec3(1, 0.3f), true);
    frames(3);
    return people().FollowerList.back().NpcCharacter;
  }
};
