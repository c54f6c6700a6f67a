#pragma once
#include "skills/objects/skill_base.h"

class NPCCharacter;

// Lets skulls loose above the player.
class WizardSkill1 : public SkillBase {
 public:
  Ref<Object> Ghost;
  float YOffset = 3;
  void started() override;
};

// A skull that wobbles towards the nearest enemy it can see, bites, backs off for a second and comes again.
class SkullFinder : public Component {
 public:
  std::vector<std::string> TargetTags;
  Ref<NPCCharacter> ChoosedTarget;
  float LifeTime = 3, Ranged = 10, Speed = 3;
  float RandomSize = 5;  // how far it strays when it has nobody
  Vec2 NoiseSpeed{1, 1};
  float NoiseSize = 20;
  bool RandomNoiseSpeed = false;  // each wobbles in its own way
  Ref<Object> FX;                 // where it vanishes
  std::vector<Sound> SoundsFX, BreakSoundsFX;

  void ApplySkillValue(const SkilledValuesData& data) { skill = data; }

  void started() override;
  void frame() override;
  void disabled() override;

 private:
  void avoidGround(float way);
  Ref<NPCCharacter> findingTarget();
  void hunt(float away);
  void stray();
  void fly(float away);

  SkilledValuesData skill;
  Vec3 targetToGo, spawnPosition;
  float spawnerFacing = 1;
  float timeTmp = 0, timeHitted = 0, firstAimTimeTmp = 2;  // of the flight, since a hit, until it looks back too
  bool hited = false;
};
