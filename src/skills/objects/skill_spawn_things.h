#pragma once
#include "skills/objects/skill_base.h"

// Puts things on the ground in front of the player: summoned friends, a drum, a raider.
class SkillSpawnThings : public SkillBase {
 public:
  std::vector<Ref<Object>> ObjectSpawn;  // one by chance for each
  int Counter = 3;
  bool FixedCounter = false;           // else the level tells how many
  float SpawnLangth = 0, YOffset = 2;  // so far ahead, so high above the ground
  bool HasFX = true;
  Ref<Object> SpawnInclude;          // is put on each of them...
  bool SpawnIncludeJustOne = false;  // ... or on the first

  void started() override;

 private:
  Vec3 nextPlace() const;
  void include(Object& thing) const;
  void handValuesTo(Object& thing) const;
};

// Somebody whom a skill has called, and who goes when the time is up.
class NPCFriend : public Component {
 public:
  Ref<Object> DisappearFX;
  float Duration = 3;

  void frame() override;

 private:
  float timeTmp = 0;  // for which the friend has stayed
};
