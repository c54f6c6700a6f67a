#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "npcs/ai/ai_controller.h"
#include "world/interaction/interactive_trigger.h"

void PlayerCharacter::Move(Vec2 dir) {
  IsMoving = dir.x != 0;
  Quorvel.FaceSide = object().Root()->Scale().x > 0 ? 1 : -1;
  if (IsDisabled || inspected) return;
  if (animator) {
    animator->SetBool("Fly", !IsGround);
    animator->SetInt("StandType", StandType);
    animator->SetBool("Combat", isCombat);
  }
  if (IsMoving)
    MoveSpeedMultFromItem =
        std::clamp(MoveSpeedMultFromItem, 0.001f, 5.0f) * std::clamp(Ratio(Status.Food, Status.FoodMax), 0.7f, 1.0f);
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

// --- something that is worked at: while it is, the buttons are its own

void PlayerCharacter::GetInteractive(Ref<InteractiveTrigger> interactive) {
  CurrentInteractiveObject = interactive ? interactive->Get<InteractiveActionObject>() : nullptr;
  if (!CurrentInteractiveObject) return;
  inspected = true;
  StopMove();
  CurrentInteractiveObject->OpenInteractive(this);
}

void PlayerCharacter::StopInteractiveObject() {
  Log::Info("Stop active");
  inspected = false;
  const Ref<InteractiveActionObject> left = std::exchange(CurrentInteractiveObject, {});
  if (!left) return;
  left->CloseInteractive(this);
  if (left->Trigger) left->Trigger->InSpected = false;
}

void PlayerCharacter::doInteractive(const std::string& activeMethod) {
  if (Quorvel.HUD && Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->InteractiveCallback(object(), activeMethod);
}

// --- companions

void PlayerCharacter::CallAllNPC() {
  if (IsDisabled) return;
  for (const Ref<Object>& npc : Find::Tagged("NPC"))
    if (const Ref<AIController> brain = npc->Get<AIController>()) brain->Leader = object();
}

void PlayerCharacter::ReleaseAllNPC() {
  if (IsDisabled) return;
  for (const Ref<Object>& npc : Find::Tagged("NPC"))
    if (const Ref<AIController> brain = npc->Get<AIController>(); brain && brain->Leader == &object())
      brain->Leader = {};
}
