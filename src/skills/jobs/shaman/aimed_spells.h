#pragma once
#include "engine/pictures/picture.h"
#include "skills/objects/skill_base.h"

class Body;
class LineDrawing;
class Particles;

// Spells that need an enemy in front. Without one they say so, and cost nothing.

// The moonbeam.
class WizardSkill2 : public SkillBase {
 public:
  std::vector<std::string> TargetTags;
  float Ranged = 5;
  Ref<LineDrawing> LineRender;
  Ref<Object> ShootFX, HitFX;

  void started() override;
  void frame() override;

 private:
  void drawBeam(const Object& target);
};

// A falling star that rolls on and burns whoever it rests in.
class Wizard_Meteorite : public SkillBase {
 public:
  std::vector<std::string> TargetTags;
  Ref<Body> Rig;
  float MeteorLifeTime = 5;
  Ref<Object> BreakFX, HitFX;
  Ref<Object> FrameCycle;  // its flame

  void started() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;
  void touching(const Touch& touch) override;
  void disabled() override;

 private:
  double timeHitTmp = 0;
};

// Calls that star down.
class WizardSkill3 : public SkillBase {
 public:
  std::vector<std::string> TargetTags;
  Ref<Wizard_Meteorite> Meteore;
  Vec3 Offset;  // where it appears
  float Force = 10;
  Picture Icon;

  void started() override;
};

// A wave of wind that runs along the ground and throws back whoever it meets.
class WizardPush : public Component {
 public:
  Vec3 Dir{1, 1, 1};
  SkilledValuesData Values;
  std::vector<std::string> TargetTags;
  float Speed = 30;
  Ref<Particles> FX, HitFX;
  Vec3 Offset;  // from the ground

  void RemoveThis() { timeLeft_ = 3; }

  void enabled() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  float timeLeft_ = 0;
};

// Blows that wave.
class WizardSkill6 : public SkillBase {
 public:
  Ref<WizardPush> Push;
  std::vector<std::string> TargetTags;

  void started() override;

 private:
  void logCandidates() const;
};
