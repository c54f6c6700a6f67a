#pragma once
#include "skills/objects/skill_base.h"

class NPCCharacter;
class Particles;

// A post that spits pellets while there are creatures about: the more of them, the faster.
class SkillTurret : public SkillBase {
 public:
  Ref<Object> Projectile;
  std::vector<Sound> SoundShoot;

  void shootAt(Vec3 position);
  void started() override;
  void frame() override;

 private:
  float timeShoot = 0;
};

// One of those pellets. It finds its own way, in a bow, to the nearest enemy.
class Pellet : public Component {
 public:
  float Share = 0;  // of the player's attack
  float Ranged = 8, Speed = 12;
  Vec3 Offset;  // where it leaves the post
  Ref<Object> HitFX;

  void started() override;
  void frame() override;

 private:
  Ref<Object> target_;
  Vec3 from_, to_;
  float flown_ = 0;  // share of the way
};

// A tower that turns to the nearest enemy and shoots it.
class TurretSkill : public SkillBase {
 public:
  Ref<NPCCharacter> TargetSelected;
  float ShootDeley = 0.5f;
  Ref<Object> Gun, PointGun, FlashLight, Shadow;
  std::vector<int> GoundLayer;
  Ref<Object> Shell, SpawnFX;
  Ref<Particles> ShootFX;

  static float roationTo(Vec3 target, Vec3 mine) { return (target - mine).xy().Angle(); }

  void enabled() override { puff(); }
  void started() override { begin(); }
  void frame() override;
  void disabled() override { puff(); }

 private:
  void puff();
  void layShadow();
  void aim();
  void shoot();

  float timeShootTmp = 0;
};
