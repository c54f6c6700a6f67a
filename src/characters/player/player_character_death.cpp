#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/animation/animator.h"
#include "items/inventory/character_inventory.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"

// What sets the player apart when it is hit, when it dies and when it comes back.

void PlayerCharacter::ApplyDamage(DamagePackage& dm) {
  if (!dm.PureDamage && Inventory) dm.Damage -= std::max(Inventory->SkilledValue.SkilledDefend, 0.0f);
  if (!dm.RealDead) IsNotPermaDeath = true;
  dm.Damage = std::max(dm.Damage, 1.0f);
  dm.Force = dm.Force * Status.DefendForce;
  CharacterSystem::ApplyDamage(dm);
}

void PlayerCharacter::OnDead() {
  StopSelling();
  if (Status.Infected > 0) Show(Foam);
  object().SendUpward("Pop");
  if (Inventory) Inventory->HideWeapon();
  if (CurrentAttacker && CurrentAttacker->NPCKey == "BOX") {  // whoever loses in the ring wakes up at home
    Log::Info("Kill by <color=yellow>", CurrentAttacker->Name, "</color>");
    Log::Info("Save Scene to myhouse!");
    SaveTool::SetString(Str("StayingScene_", UID), "myhouse");
    SaveTool::SetString(Str(UID, "_PLAYERMAP"), "myhouse");
    IsNotPermaDeath = true;
  }
  attacking = false;
  IsDisabled = true;
  if (animator) {
    Rest(1);
    StopAction();
  }
  if (Quorvel.npcManger) Quorvel.npcManger->NPCUnfollowing();
  if (GameMode > 0 && !IsNotPermaDeath) object().SendUpward("PermaDeathing", UID);
  CharacterSystem::OnDead();
}

void PlayerCharacter::OnRespawn() {
  Notice("Finally found the way home", "หามกลับบ้านแล้ว", GameIcon(&GameData::PlayerIcon), "respawned", 7);
  attacking = IsDisabled = false;
  if (animator) {
    animator->ResetTrigger("Action");
    animator->SetBool("Combat", isCombat);
  }
  CharacterSystem::OnRespawn();
}

// What a death leaves of whoever comes home.
static constexpr float kHealthLeft = 0.5f, kStrengthLeft = 10;

void PlayerCharacter::SaveAsReborn() const {
  SaveTool::SetFloat(UID + "_HP", HealthPointMax * kHealthLeft);
  SaveTool::SetFloat(UID + "_Infected", 0);
  for (const char* key : {"_Energy", "_Food"}) SaveTool::SetFloat(UID + key, kStrengthLeft);
}

void PlayerCharacter::Reborn() {
  HealthPoint = HealthPointMax * kHealthLeft;
  Status.Infected = 0;
  Status.Energy = Status.Food = kStrengthLeft;
  if (Quorvel.save) Quorvel.save->SavePlayer();
}
