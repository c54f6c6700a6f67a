#pragma once
#include "characters/damage/damage_manager.h"

// A tent that stands somewhere. Taking it down is its death, so what it drops is the folded tent.
class TentObject : public DamageManager {
 public:
  void DestroyMe();
  void JustClose();
  void OnDead() {}
  void OnHit(DamagePackage&) override;
  using DamageManager::Dead;
  void Dead(bool) override { DamageManager::Dead(false); }

  void started() override { Priority = 0; }
};
