#pragma once
#include "engine/pictures/picture.h"
#include "skills/objects/skill_base.h"

class NPCCharacter;

// Picks the nearest enemy that walks, throws the others away from it, and has a ring put up around it.
class Berserker_Skill7 : public SkillBase {
 public:
  float Distance = 5;
  std::vector<std::string> Tags;
  Ref<Object> BoxingTrail;
  Picture Icon;

  void started() override;

 private:
  void throwOthersOut(const Ref<Object>& chosen);
  Routine raiseRing(Vec3 place);
};

// The ring: two posts that nobody gets past.
class BoxingTrail : public Component {
 public:
  Ref<Object> SpawnFX, Wood1, Wood2;
  float LifeTime = 0;

  void ApplySkillValues(const SkilledValuesData& values) { LifeTime = values.SkilledDuration; }

  void enabled() override;
  void frame() override;
  void disabled() override { puff(); }

 private:
  void puff();

  float timeTmp = 0;  // for which the ring has stood
};

// The player leaps from enemy to enemy, half a second for each.
class Berserker_Skill8 : public SkillBase {
 public:
  std::vector<std::string> Tags;
  float Distance = 10;
  float Radius = 2.5f;  // so far beside a target the player may land
  Ref<Object> FX, Trail;
  Picture Icon;
  std::vector<Ref<NPCCharacter>> Targets;
  int IndexSelected = 0;

  void started() override;
  void lateFrame() override;

 private:
  void rush();
  void strike(NPCCharacter& target);

  float fxTimeTmp = 0, targetTimeTmp = 0;
};
