#pragma once
#include "skills/objects/area_damage.h"

class ItemData;
class Particles;
class SpritePreload;

// A few helpings of one dish; those early in the list of items come more often.
class SpawnFood : public SkillBase {
 public:
  void started() override;
  void destroyed() override;
};

// A pot that goes with the player and gives its dish when it is done. It passes no door.
class CookingTimer : public SkillBase {
 public:
  Ref<ItemData> Food;
  int Num = 1;
  float Duration = 3;
  Vec3 Offset;
  Ref<SpritePreload> Preloader;
  std::vector<Ref<Particles>> FX;
  Sound SuccessSound;

  void started() override;
  void frame() override;
  void lateFrame() override;
  void disabled() override;

 protected:
  virtual void takeLevel(int value) { Num = value; }

 private:
  float timeTmp = 0;  // for which it has cooked
};
class IronChef_Skill1 : public CookingTimer {};
class IronChef_Skill2 : public CookingTimer {};
class IronChef_Skill3 : public CookingTimer {};

// Here a higher level cooks faster, not more.
class IronChef_Skill8 : public CookingTimer {
 protected:
  void takeLevel(int value) override { Duration = static_cast<float>(value); }
};

// A whirl of knives.
class IronChef_Skill4 : public Flurry {
 public:
  IronChef_Skill4() : Flurry(0.15f, false) {}
};
