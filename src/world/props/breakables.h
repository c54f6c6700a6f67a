#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "characters/damage/damage_manager.h"
#include "items/pickups/drop_item.h"

class Body;
class BoxCollider;
class Sprite;

// A crate or a barrel: it jumps at a blow, and spills what it holds when it breaks.
class BreakableObject : public DamageManager {
 public:
  std::vector<::DropItem> ItemDrops;
  Ref<Object> HitEffect;
  Vec2 PopForce;  // the most that its things are thrown with
  float ItemLifeTime = 5;
  Ref<Object> DeadObject;  // template of the pieces
  Ref<Body> Rig;
  float ForceHit = 5;

  void OnHit(DamagePackage& dm) override;
  void OnDead();
  void DropItem();

  void started() override;
};

// A thicket: it rustles, and slows the player who pushes through. Cut down, it stands again at a later visit.
class ObjectSeal : public DamageManager {
 public:
  int64_t timeTmp = 0;  // game time when it was cut
  bool PermanentDestory = false;
  float RebornTime = 0;  // game seconds; 0: never
  float MoveScale = 0.05f;
  std::vector<Ref<Sprite>> Part;  // none: all below it
  Ref<BoxCollider> Collision;     // none: the first below it
  float ReduceSpeed = 0.5f;
  bool AnimationTouched = false;
  float EXPGive = 10, JobEXPGive = 30, EXPGivePercent = 0, JobEXPGivePercent = 0;
  std::vector<Sound> SoundHit;  // of passing through

  void Visible(bool visible);
  void TouchedMoveing();
  void OnDead();
  using DamageManager::Dead;
  void Dead(bool copytransfrom) override;
  void ApplyData(const std::string& data);
  void PrepareData();

  void created() override;
  void started() override;
  void frame() override;
  void touching(const Touch& touch) override;

 private:
  struct Pose {
    Ref<Object> part;
    Vec3 scale;
    float turn;
  };
  std::vector<Pose> rest_;  // empty for one that doesn't wobble
  float quietFor_ = 0;      // seconds until it may rustle again
};
