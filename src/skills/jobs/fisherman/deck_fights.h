#pragma once
#include "skills/objects/buffs.h"

class Body;
class Particles;

// Sends the nearest enemy in front home, as if it were beaten. Bosses stay.
class CaptainSkill4 : public SkillBase {
 public:
  Ref<Object> FX;
  std::string Tag = "Enemy";
  void started() override;

 private:
  void miss();
};

// The player has a ship's bow: whoever is near it is hurt and shoved, in every frame.
class CaptainSkill6 : public TimedBuff {
 public:
  std::vector<std::string> Tags;
  float Ranged = 1, Damage = 0;
  Vec3 Offset;
  Vec2 PushPower{5, 2};
  std::vector<Sound> HitSounds;
  Ref<Particles> FX;

  void frame() override;
  void disabled() override;

 private:
  void ram(Object& target);
};

// Marks the ground ahead and lets an anchor fall on the mark.
class CaptainSkill7 : public SkillBase {
 public:
  Ref<Particles> Aimer;
  Ref<Body> Meteore;

  void started() override;
  void disabled() override;

 private:
  Ref<Particles> aim;
};

// That anchor. It hurts and stuns all it touches in the moment of its landing.
class DownFall : public Component {
 public:
  float Damage = 1000, StunTime = 3;
  std::vector<std::string> Tags;
  Ref<Object> StunnerObj;
  std::vector<Sound> BreakSFX, HitSFX;
  Ref<Object> FX;
  Vec3 FXOffset;
  std::vector<Ref<Particles>> Flak;

  void enabled() override;
  void touchBegan(const Touch& touch) override;
  void disabled() override;
};
