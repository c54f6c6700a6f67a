#pragma once
#include "engine/pictures/picture.h"
#include "skills/objects/buffs.h"

// Every skeleton on the player's side bursts among the enemies.
class SkillExploFriend : public SkillBase {
 public:
  Ref<Object> Fx;
  Vec3 Offset;  // of the effect
  Picture Icon;

  void started() override;

 private:
  void burst(Object& corpse);
};

// Copies of the player fight along for a while.
class WizardSkill7 : public SkillBase {
 public:
  Ref<Object> MySelf;
  void started() override;
};

// The dream walk: unseen and swift, and whoever is touched is hurt.
class WizardSkill8 : public StealthBuff {
 public:
  void started() override;
  void touchBegan(const Touch& touch) override;
  void disabled() override;
};
