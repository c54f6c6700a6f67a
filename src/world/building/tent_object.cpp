#include "world/building/tent_object.h"

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "hud/player_hud.h"

DESCRIBE(TentObject, DamageManager) { METHODS(DestroyMe, JustClose, OnDead) }

void TentObject::DestroyMe() {
  if (Immortal) return;  // something is still inside
  Log::Info("Destroy ", object().Name());
  DamageManager::Dead();
}

void TentObject::JustClose() {
  if (Quorvel.HUD) Quorvel.HUD->BackToFocusPlayer();
  CloseAll();
}

void TentObject::OnHit(DamagePackage&) { Log::Info("On hit!!!"); }
