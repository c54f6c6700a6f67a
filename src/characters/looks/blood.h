#pragma once
#include <optional>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/sound/sound.h"

class Body;
class CharacterSystem;
class DamageManager;
class DeadBody;
class Particles;

// What splashes when somebody is hit: blood in the victim's colour, or dirt, which shows also when blood is switched
// off.
struct BloodType {
  Color BloodColor{1, 0, 0, 1};
  bool IsBlood = true;
  float LifeTime = 10;
};

// Gives an effect the victim's colour.
class BloodColorApply : public Component {
 public:
  std::vector<Ref<Particles>> FXs;
  void ApplyBloodColor(Color color);
};

class BloodOnFace;

// One splash on a face; it fades.
class BloodFace : public Component {
 public:
  Ref<Sprite> SpriteRender;
  Ref<BloodOnFace> Parent;

  void SetupBloodType(const BloodType& type);
  void SetupLifeTime(float t) { lifeTime = maxLifeTime = t; }
  void frame() override;
  void destroyed() override;

 private:
  std::optional<BloodType> typeBlood;
  float lifeTime = 0, maxLifeTime = 0;
};

// A face that gets splashed: the last three splashes stay for a while.
class BloodOnFace : public Component {
 public:
  Ref<Object> BloodObject;  // template
  float ScaleMultiply = 1;
  int SortingOrder = 0;
  std::vector<Ref<BloodFace>> BFSpawned;

  void AddFaceBlood(BloodType& type);  // shades it, for the faces after this one too
  void ClearBloods();
};

// Wounds over a body's picture. They grow as its health falls, and pass on to the dead body.
class BloodMaskLevel : public Component {
 public:
  Color BloodColor{1, 0, 0, 1};
  std::vector<Picture> LevelBloods;  // the first is clean
  int Level = 1;
  int DepthPlus = 1;
  Ref<CharacterSystem> SelfCharacter;
  Ref<Sprite> self, parrent;
  Ref<DeadBody> deadBody;

  void Dead(Color color);
  Ref<Object> GetTransform() const { return Ref<Object>(object()); }
  void SetTransform(Ref<Object> transform);  // takes its turn and size

  void enabled() override;
  void frame() override;

 private:
  void showLevel();

  bool isDead = false;
  std::optional<Vec3> scaleTmp;  // before chance first changed it
};

// Leaves a stain on the ground where the effect was made.
class AddGroundBlood : public Component {
 public:
  Ref<Object> GroundBlood;  // template
  Color BloodColor{1, 0, 0, 1};
  void ApplyBloodColor(Color color) { BloodColor = color; }
  void started() override;
};

class GroundBlood : public Component {
 public:
  std::vector<Picture> Blood;
  Ref<Sprite> Renderer;
  float LifeTime = 3;
  void ApplyBloodColor(Color color);
  void enabled() override;
  void frame() override;

 private:
  float lifeTimeMax = 3;
};

// Puts its object onto the ground below.
class ToGround : public Component {
 public:
  Vec3 Offset;
  bool ParrentIsNull = false;
  float LifeTime = 10;
  void enabled() override;
  void started() override;
};

// What a dead character leaves: it is flung about, lies, and can be cut for meat.
class DeadBody : public Component {
 public:
  Ref<BloodMaskLevel> BloodMask;
  Vec3 Offset;
  std::vector<Sound> DeadSound, GoreSound;
  float TorqueForce = 0, TorqueForceMax = 0;
  Vec2 Force;
  bool OnGrounded = false;
  Ref<Object> Helm;
  std::vector<Ref<Object>> GoreFX;
  Color BloodColor{1, 0, 0, 1};

  void ApplyBloodColor(Color color) { BloodColor = color; }
  void NoHelm();
  void GoreHavesting();
  void created() override;
  void started() override;
};

// A body that falls into pieces.
class CharacterRagdoll : public Component {
 public:
  Ref<Body> Root;
  float Toque = 10;
  Vec2 ForceMax{10, 10}, ForceMin{10, 10};
  bool Pop = false;
  void started() override;
};

class ShowWhenDead : public Component {
 public:
  Ref<DamageManager> Character;
  std::vector<Ref<Object>> Obj;
  void frame() override;
};

// The menu's figures show blood while the player allows it.
class BloodOnFaceMenu : public Component {
 public:
  Ref<Sprite> Blood;
  float TargetAlpha = 1, Speed = 3;
  Ref<Object> BrutalObject;
  void enabled() override;
  void frame() override;

 private:
  float alpha = 1;
};
