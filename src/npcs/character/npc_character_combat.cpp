#include "npcs/character/npc_character.h"

// How it strikes, is struck, and dies.

void NPCCharacter::Attack() { CharacterSystem::Attack(); }
void NPCCharacter::DoAction() {}
void NPCCharacter::ApplyDamage(DamagePackage& dm) { CharacterSystem::ApplyDamage(dm); }
void NPCCharacter::OnDead() { CharacterSystem::OnDead(); }
void NPCCharacter::JustDead() { CharacterSystem::JustDead(); }
void NPCCharacter::KillForMeat() {}
void NPCCharacter::WarpThis() {}
void NPCCharacter::ApplyBounty(Ref<Object>, float) {}
void NPCCharacter::Bounted() {}
bool NPCCharacter::IsAimMe() const { return false; }
void NPCCharacter::RemoveHelm() {}
void NPCCharacter::PopShell() {}
void NPCCharacter::EqGround() {}
void NPCCharacter::EqAttack() {}
void NPCCharacter::throwBurst() {}
void NPCCharacter::throwObject() {}
