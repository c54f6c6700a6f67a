#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "characters/damage/damage_manager.h"
#include "quests/log/quest_marker.h"

class BoxCollider;

// What breaking something earns whoever struck last. The percents are shares of a level.
void GiveExperience(const Ref<CharacterSystem>& hitter, float exp, float jobExp, float percent, float jobPercent);

// Something that is felled or broken for what it drops: a tree, a rock, a vein. After a while it is whole again.
class ResourceObject : public DamageManager {
 public:
  float ReGrowTime = 60;                       // game seconds...
  int64_t timeTmp = 0;                         // ... from this one
  std::vector<Ref<Object>> Part, WaitingPart;  // shown while it is whole, and while it isn't
  Ref<Object> CrackedPart;                     // shown from half its health down
  Ref<BoxCollider> Collision;
  float EXPGive = 30, JobEXPGive = 30, EXPGivePercent = 0, JobEXPGivePercent = 0;
  std::vector<std::string> ItemsDrop;  // keys; its loot tells them
  Vec3 AimOffset{0, 2, 0};
  bool AimChiled = false;
  Ref<Object> OwnerGameObject;

  void OnDead();
  void OnRespawn();
  void ApplyItemDrop(const std::vector<std::string>& keys) { ItemsDrop = keys; }
  void Visible(bool visible);
  using DamageManager::Dead;
  void Dead(bool copytransfrom) override;
  void ApplyData(const std::string& data);
  void PrepareData();

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  QuestMarker aimMe;
};
