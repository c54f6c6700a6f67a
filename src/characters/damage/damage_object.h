#pragma once
#include <optional>
#include <string>
#include <vector>

#include "characters/damage/damage_package.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Body;
class Collider;
class DamageManager;
class ItemData;

// An arrow, a bullet, a stone: flies from the hand of its thrower, hurts what it meets, sticks in it or lies on the
// ground, and can be picked up again. With RayChecker it strikes along rays, for what flies too fast to touch anything.
class DamageObject : public Component {
 public:
  std::shared_ptr<DamagePackage> Damage;
  Ref<Object> Owner;
  std::vector<std::string> TargetTags;
  std::string TargetTag = "Enemy";  // whom the rays aim at
  Vec3 Dir;                         // x: the way its thrower faces
  int Prenetrade = 1;               // how many one check of the rays may hit

  float DistanceAction = 50;  // it is gone beyond this distance
  bool CanStick = true, DestroyAfterHit = true, IsArrow = true;
  float TimeRemove = 10;
  Ref<Object> BreakEffect;
  float BreakDuration = 0;
  std::vector<Sound> HitSounds;
  Ref<Object> Normal, Hitted, TrailFX;  // its looks in flight and at rest, and its trail
  bool RayChecker = false;
  int RayCount = 1;
  float RandomDirSize = 0.01f;
  Ref<ItemData> ItemPick;

  bool AlreadyHitted = false, HasDamage = true;
  Ref<::Collider> Collider;
  Ref<Body> rigidBody2D;

  void Sticking(Ref<Object> transform);
  bool IsCompanions() const;  // shot by somebody who never runs out

  void enabled() override;
  void started() override;
  void physicsStep() override;
  void lateFrame() override;
  void touchBegan(const Touch& touch) override;

 private:
  bool pickedUp();
  void showLook(bool resting);
  void strikeAlongRays();
  std::optional<Vec3> aim() const;
  bool blocked(const Ref<Object>& other);
  void hit(const Ref<Object>& target);
  void wound(const Ref<Object>& target, DamageManager& victim);
  void stick(const Ref<Object>& target);
  void breakUp();

  int hitcount = 0;
  Vec3 startPosition;
  std::optional<Vec3> lastPosition;
  bool hittedSticked = false, resting_ = false;
};
