#pragma once
#include "engine/objects/component.h"

class Animator;

// Lets a figure show what happens to its owner: a blow, a bite to eat, the end.
class BodyLanguage : public Component {
 public:
  void OnHit();
  void OnEatItem();
  void OnDead();
  void OnRespawn();

 private:
  Ref<Animator> animator() const;
};
