#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/ext/effects.h"
#include "core/ext/tell.h"
#include "core/quorvel.h"
#include "engine/drawing/animator.h"
#include "engine/time/clock.h"
#include "items/definitions/item_types.h"

void PlayerCharacter::Move(Vec2 dir) {
  IsMoving = dir.x != 0;
  Quorvel.FaceSide = object().Root()->Scale().x > 0 ? 1 : -1;
  if (IsDisabled || inspected) return;
  if (animator) {
    animator->SetBool("Fly", !IsGround);
    animator->SetInt("StandType", StandType);
    animator->SetBool("Combat", isCombat);
  }
  dir.x *= MoveSpeedBuff != 0 ? MoveSpeedBuff : RealMoveSpeed * CarryMoveSpeedMult;
  CharacterSystem::Move(dir);
}

// A seated player stands up first, one at the stall ends the selling.
void PlayerCharacter::Jump() {
  bool sold = IsSelling;
  if (sold) StopSelling();
  if (IsDisabled && Status.RestLevel > 0) return Rest(0);
  Quorvel.NotPick = true;
  if (!sold) CharacterSystem::Jump();
}

void PlayerCharacter::Dash(Vec2 dir, float time) {
  if (Input) Input->ApplyDash(dir, time);
}

Routine PlayerCharacter::faceDelay(float face, float seconds) {
  if (!Input) co_return;
  Input->AxisAddmore = {face, 0};
  co_await Seconds(seconds);
  if (Input) Input->AxisAddmore = {};
}

// --- gathering: the animation calls the blow, the blow tells the thing

void PlayerCharacter::Havest(Ref<Object> target) {
  StopMove(0.3f);
  timeObjectHavestTmp = 0;
  if (!target || target == ObjectHavesting) {
    ObjectHavesting = {};
    return;
  }
  IsPickingGore = ReadyState = false;
  if (!IsAlive || IsDisabled) return;
  float away = target->Position().x - object().Position().x;
  if (away != 0) {
    Quorvel.FaceSide = away > 0 ? 1 : -1;
    Run(faceDelay(away > 0 ? 0.01f : -0.01f, 0.2f));
  }
  ObjectHavesting = target;
  MainUsingType = DoActionType::Havest;
  attacking = false;
  if (!animator || animator->IsInTransition()) return;
  animator->Speed = 1;
  animator->SetInt("ActionType", 99);
  animator->SetTrigger("Action");
}

void PlayerCharacter::PlaySoundHavesting() {
  if (!ObjectHavesting) return;
  if (IsPickingGore)
    ObjectHavesting->SendUpward("GoreHavesting");
  else
    PlayOneOf(NormalPickSFX, ObjectHavesting->Position());
}

void PlayerCharacter::PickingUp() {
  attacking = false;
  if (!IsAlive || IsDisabled || Clock::Now() - atkTimeTmp < 0.2) return;
  atkTimeTmp = Clock::Now();
  MainUsingType = DoActionType::Pickup;
  if (!animator) return;
  animator->SetInt("ActionType", 6);
  if (animator->IsInTransition()) return;
  animator->Speed = 1;
  animator->SetTrigger("Action");
}

void PlayerCharacter::StopInteractiveObject() {
  if (CurrentInteractiveObject) Tell(CurrentInteractiveObject, "CloseInteractive", Ref<PlayerCharacter>(this));
  CurrentInteractiveObject = {};
  inspected = false;
}
