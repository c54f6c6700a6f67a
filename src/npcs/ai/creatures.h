#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class CharacterSystem;
class Light;
class Particles;
class Sprite;

// An attack in two pictures, for a creature without an animator: it hurts all around it at once.
class CSAnimation : public Component {
 public:
  Ref<CharacterSystem> Character;
  std::vector<Picture> AnimationSprite;  // at rest, striking
  Ref<Sprite> Self;
  Ref<Particles> FX;
  float TimeDuration = 0, TimeBackDuration = 0;
  float SizeMelee = 3;
  std::vector<std::string> TargetTag;

  void OnAttack();
  void frame() override;

 private:
  enum class Phase { Ready, Striking, Returning };
  void hurtAllAround();

  Phase state = Phase::Ready;
  float timeTmp = 0;  // in this phase
};

// Perhaps brings one creature, a little above or below itself.
class VerticalSpawner : public Component {
 public:
  Ref<Object> Enemy;
  float SpawnRate = 0;
  float VirticalPosition = 20;  // hundredths of a unit
  Ref<Object> SpawnedObj;

  void started() override;
};

// The glow of a creature of the deep.
class HeadLighting : public Component {
 public:
  Ref<Sprite> Image;
  Ref<Light> Lighting;
};
