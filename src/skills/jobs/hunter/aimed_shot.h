#pragma once
#include "characters/damage/damage_package.h"
#include "engine/pictures/picture.h"
#include "skills/objects/skill_base.h"

class LineDrawing;
class NPCCharacter;
class Particles;

// The shot in two presses. The first raises an aim with a pulsing ring, the second fires: the smaller the ring, the
// harder. Only a shot that is fired is paid for.

// The bullet. It can't miss, and over a long way the view goes with it.
class ZoomBullet : public Component {
 public:
  Ref<DamageManager> Target;
  DamagePackage DM;
  float Speed = 30;
  Ref<Particles> FX;  // its trail
  Ref<Object> HitFX;
  Ref<SoundSource> SFXSource;

  void started() override;
  void frame() override;

 private:
  void hit();
  void praiseKill() const;
};

// The aim. It ends when the player turns away, changes the kind of weapon or has nothing to shoot with.
class HunterAimToShoot : public Component {
 public:
  Ref<Object> Circle;
  float Speed = 10;  // of the pulse
  Ref<LineDrawing> Line;
  Ref<ZoomBullet> Bullet;
  std::vector<Sound> SFX;
  Picture Icon, SkillIcon;
  Ref<Object> Self;
  float Length = 0;
  Ref<NPCCharacter> Target;
  std::shared_ptr<ItemCollector> SkillCollector;

  void ApplyZoomTarget(Ref<NPCCharacter> target, Ref<SkillBase> skill);
  void Shoot();

  void started() override;
  void frame() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  bool holds() const;
  void fire();

  Ref<SkillBase> skillBase;
  Vec3 sceleTmp;    // the ring at its largest
  float scale = 1;  // the share of that which it has now
};

// The first press: chooses the nearest enemy that can be seen in front, and lasts as long as the aim on it.
class HunterAssessinate : public SkillBase {
 public:
  Ref<HunterAimToShoot> Aimer;
  std::vector<std::string> Tags{"Enemy"};
  Ref<Object> Target;
  Picture Icon;
  Ref<Particles> FX;
  Ref<Object> Light;

  static bool canShoot(const Object& enemy);
  void started() override;

 private:
  bool raiseAim();
};
