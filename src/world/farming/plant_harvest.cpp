#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/sprite.h"
#include "hud/feedback/emotion_manager.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "world/farming/plant.h"
#include "world/interaction/interactive_trigger.h"
#include "world/resources/resource_object.h"

// A plant's fruit: where it hangs, and what picking it gives.

void Plant::offerHarvest() {
  if (Fruit)
    aimMe.Show(*OwnerGameObject, Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeysNeeded({Fruit->ItemKey}),
               AimOffset);
  if (!InteractiveHavest) return;
  InteractiveHavest->object().Show(FruitCount > 0);
  InteractiveHavest->InSpected = FruitCount <= 0;
  if (ProductionRenderer) ProductionRenderer->object().Show();
}

// One fruit a frame appears, or goes when the save knows of fewer.
void Plant::FruitGraphicUpdate() {
  if (spawnedFruit_ > FruitCount) takeOff(firstFruit());
  if (spawnedFruit_ >= FruitCount || !Product) return;
  for (size_t tries = 0; tries < Spawner.size(); ++tries) {
    const Ref<Object> point = Chance::Pick(Spawner);
    if (!point || point == RootSpawner || point->ChildCount() > 0) continue;
    const Ref<Object> fruit = Object::Copy(Product, point);
    if (!fruit) return;
    fruit->SetLocalPosition({});
    fruit->SetRotation(Chance::Real(RotationRandom.x, RotationRandom.y));
    ++spawnedFruit_;
    return;
  }
}

Ref<Object> Plant::firstFruit() const {
  for (const Ref<Object>& point : Spawner)
    if (const Ref<Object> fruit = point ? point->Child(0) : nullptr; fruit && !fruit->IsDoomed()) return fruit;
  return {};
}

void Plant::takeOff(const Ref<Object>& fruit) {
  if (!fruit) return;
  fruit->Destroy();
  --spawnedFruit_;
}

void Plant::OnDead() {
  HavestAndDead = true;
  Havesting({});
}

void Plant::Havesting(Ref<Object> harvester) {
  if (growFactor < 0.8f || FruitCount <= 0 || object().IsDoomed()) return;
  const Vec3 place = object().Position();
  if (Fruit) pickFruit(harvester);
  if (harvester) GiveExperience(harvester->Get<CharacterSystem>(), EXPGive, JobEXPGive, 0, 0);
  if (Quorvel.playerQuest) Quorvel.playerQuest->AddKillCount(place, "Pick", NPCKey, 1, true);
  if (Seed) drop(Seed, DropSeedNum, place);
  PlayOneOf(PickedUpSound, place);
  if (HavestAndDead) Dead(false);
}

void Plant::pickFruit(const Ref<Object>& harvester) {
  if (harvester) harvester->SendUpward("FlipTo", harvester->Position().x > object().Position().x ? 1 : -1);
  Quorvel.AddScore("pick", 1);
  Achieve("ACHIEVEMENT_1_18");

  const Ref<Object> fruit = firstFruit();
  if (!fruit && !Spawner.empty()) return;
  for (int32_t left = rollFruitNumber(); left > 0; --left) {
    drop(Fruit, 1, (fruit ? *fruit : object()).Position());
    if (Quorvel.gameData) Quorvel.gameData->VarFarm += 1;
  }
  takeOff(fruit);
  --FruitCount;
}

// A farmer may be lucky and get twice as much.
int32_t Plant::rollFruitNumber() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory || static_cast<JobsName>(player->Status.JobIndex) != JobsName::Farmer)
    return DropFruitNum;
  const float luck = player->Inventory->SkilledValue.SkilledRateToDouble;
  if ((luck <= 0 && !Spawner.empty()) || static_cast<float>(Chance::Whole(0, 100)) > luck * 100) return DropFruitNum;
  if (Quorvel.HasFX && Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText("X2", object().Position() + Vec3(0, 1), Colors::Green, false, true, 7, 0, 0.5f);
  return DropFruitNum * 2;
}

void Plant::drop(const Ref<ItemData>& item, int32_t num, Vec3 place) {
  if (Quorvel.itemManager) Quorvel.itemManager->DropItem(item, num, place, true, true, 600, "", {3, 3}, false, true);
}
