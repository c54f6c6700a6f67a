#pragma once
#include "skills/objects/skill_base.h"

class Animator;

// Lets cows loose, the way the player looks.
class FarmRoam : public SkillBase {
 public:
  Ref<Object> CowObj;
  float SpawnSize = 3;  // so far to either side
  void started() override;
};

// A puff of dust behind a cow.
struct SFXInstance {
  Ref<Object> GO;
  float Timer = 0, Duration = 0;
};

// A cow that is late: runs straight on, and tosses the enemies near it twice a second.
class CowAttack : public Component {
 public:
  SkilledValuesData SkillValue;
  float Duration = 10, SpeedMove = 5;
  int GroundLayer = kGroundLayer;
  std::vector<Ref<Object>> GroundFX;
  float SpawnTime = 0.3f;  // between two puffs
  Ref<SoundSource> Audio;
  Ref<Animator> Animation;

  void physicsStep() override;
  void frame() override;
  void destroyed() override;

 private:
  void raiseDust();
  void toss();

  std::vector<SFXInstance> sfxList;
  float timeCounter = 0, timeTmp = 0, timeTmpAtk = 0.5f;  // of the run, since the last dust, since the last toss
};
