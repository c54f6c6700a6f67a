#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "items/definitions/item_collector.h"

class AIController;
class ItemData;
class NPCCharacter;

// The weapon that the player gave to a companion. With it the companion shoots from afar; without, it fights by hand.
class NPCSaveData : public Component {
 public:
  Ref<NPCCharacter> MyNpc;
  Ref<AIController> MyAi;
  std::string SaveKey;
  std::string DataSaved;  // "KEY*colour*level*addition data", or "" with empty hands
  Ref<Sprite> Equip, UpgradeLight;
  Paint LightMaterial = Paint::Add, DarkMaterial = Paint::Silhouette;
  Ref<Object> ThrowObject, Effect;  // templates of the held item
  Ref<Object> EffectPoint;
  std::vector<Sound> SoundFX;
  bool isRanged = false;
  float DistanceAttackMelee = 2.7f, DistanceHuntMelee = 5, DistanceAlertMelee = 5;
  float DistanceAttackRanged = 5, DistanceHuntRanged = 5, DistanceAlertRanged = 5;

  void Received(const ItemStack& itemGive);
  void Pop();  // the player takes it back
  void ApplyItem(const std::string& dataSaved);
  void LoadData();
  void SaveData() const;
  void DoAction();

  void started() override;
  void frame() override;

 private:
  void takeUp(const ItemData& weapon);
  void fightByHand();
  void dropHeld() const;
  void saveWithTheBag();
  void glow();

  std::string key, upgradedData;
  float plus = 0, startDamage = 0;
  std::vector<Sound> oldSound;
};

// The name that the player gave to a pet.
class SaveNPCName : public Component {
 public:
  Ref<NPCCharacter> My;
  std::string Suffix;  // its save key, once the pet has its identity

  void SetName();  // asks the player for one
  void Save() const;

  void enabled() override;
  void disabled() override { Save(); }

 private:
  Routine loadName();
};

// The health of a boss, so that a wounded one stays wounded and a dead one dead.
class SaveNPCStatus : public Component {
 public:
  Ref<NPCCharacter> Npc;
  std::string Suffix = "BOSS_HP_";  // each boss needs its own
  bool ComesBack = false;           // its wounds are kept, but not its death

  void Load();
  void Save() const;
  void OnDead() const;  // on the boss itself it won't be there for the next save

  void created() override;
  void started() override;

 private:
  std::string saveKey() const;
};
