#pragma once
#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "game_test.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "menus/start/quick_start.h"
#include "npcs/character/npc_character.h"
#include "skills/skill_manager.h"

// The whole game with its own data, and a strong, rich character in the middle of an empty field.
class SkillTest : public GameTest {
 protected:
  static constexpr float kFoeHealth = 1000000;

  void SetUp() override {
    GameTest::SetUp();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    QuickStart();
    Quorvel.sceneLoader->StayingScene = "skillfield";
    Scenes::Load("skillfield");
    ASSERT_TRUE(arrives("skillfield"));
    Quorvel.AutoPicking = Quorvel.AutoSave = false;
    player().Status.STR = 30;
    standAt(26, 1);
    seconds(3.5f);
    refill();
  }

  static PlayerCharacter& player() { return *Quorvel.Player(); }
  static CharacterInventory& bag() { return *player().Inventory; }
  static SkillManager& skills() { return *SkillManager::OfGame(); }
  static float cooldown(const std::string& key) { return bag().GetCollector(key)->CooldownInUse; }

  void seconds(float time) { frames(static_cast<int>(time * 60)); }
  template <class Test>
  bool within(float time, Test holds) {
    for (const double end = Clock::Now() + time; Clock::Now() < end && !holds();) frames(1);
    return holds();
  }
  bool arrives(const std::string& scene) {
    return within(30, [&] {
      return Scenes::Current() == scene && Quorvel.Player() && Quorvel.IsPlayerLoaded() && Quorvel.IsPlayable &&
             !Quorvel.IsLoadingLevel && !Quorvel.IsLoadingScene;
    });
  }
  void travel(const std::string& scene, const std::string& door) {
    const Ref<PlayerCharacter> leaving = Quorvel.Player();
    Quorvel.playerManager->Teleport(scene, door);
    ASSERT_TRUE(within(30, [&] { return !leaving; }));
    ASSERT_TRUE(arrives(scene));
  }

  // Both classes, at the job level at which all is open.
  void master(int job) {
    skills().AddSkillByJobIndex(job, true, 1);
    skills().AddSkillByJobIndex(job, false, 2);
    player().Status.JobLevel = 64;
    frames(2);
  }
  void refill() {
    player().Status.Energy = player().Status.EnergyMax;
    player().Status.Food = player().Status.FoodMax;
    player().HealthPoint = player().HealthPointMax;
    bag().Money = 100000;
  }
  void standAt(float x, int side) {
    player().object().SetPosition(Quorvel.GetGroundTouch({x, 8}) + Vec2(0, 0.05f));
    player().FlipDirectly(side);
    side_ = static_cast<float>(side);
    seconds(0.3f);
  }
  ItemStack give(const std::string& key, int count = 1) {
    bag().AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), count);
    return bag().GetCollector(key);
  }
  void hold(const std::string& key) {
    const ItemStack stack = bag().GetCollector(key) ? bag().GetCollector(key) : give(key);
    if (!bag().IsEquiped(key)) bag().EquipItem(stack, false);
    stack->Ammo = 1;
    frames(2);
  }

  // One who stands so far ahead and takes whatever comes.
  Ref<NPCCharacter> foe(float ahead) {
    const Vec2 place = Quorvel.GetGroundTouch({player().object().Position().x + side_ * ahead, 8});
    const Ref<NPCCharacter> npc = Object::Copy(Templates::Load("Developer/Dummy"), place)->Get<NPCCharacter>();
    npc->HealthPoint = npc->HealthPointMax = kFoeHealth;
    return npc;
  }

  float side_ = 1;
};
