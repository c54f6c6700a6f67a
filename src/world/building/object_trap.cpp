#include "world/building/object_trap.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "hud/feedback/emotion_manager.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

DESCRIBE(ObjectTrap, ObjectPlaced) {
  FIELDS(HP, Chance, TrapRate, GroundLayer, ObjNormal, ObjTrapped, FXTrapped, SoundTraps, SoundRemove)
  METHODS(tappedTarget, Remove, ApplyData, PrepareData)
}

void ObjectTrap::touchBegan(const Touch& touch) {
  if (MonsterTrapped || Trapped || object().IsDoomed() || !touch.OtherObject->HasTag("Enemy")) return;
  const Ref<NPCCharacter> creature = touch.OtherObject->Get<NPCCharacter>();
  if (!creature || creature->IsPlayerTeam || creature->MovementType == MoveType::Fly) return;
  TrappedObj = creature->object();
  if (::Chance::Whole(0, 100) <= Chance) snapAt(*creature);
}

void ObjectTrap::snapAt(NPCCharacter& creature) {
  if (Quorvel.HasFX && Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText("!", object().Position(), Colors::White, false, true, 7, 10, 0.5f);
  HP -= creature.TrapFight;
  if (HP <= 0) {
    object().Send("IsWontDrop");  // only a whole trap goes back into the bag
    return Remove();
  }
  PlayOneOf(SoundTraps, object().Position());
  if (Quorvel.Player() && creature.Team != Quorvel.Player()->Team) tappedTarget(creature.object());
}

void ObjectTrap::tappedTarget(Ref<Object> target) {
  MonsterTrapped = target;
  if (!target) return;
  Log::Info("Trap <color=yellow>", target->Name(), "</color>");
  if (const Ref<CharacterSystem> caught = target->Get<CharacterSystem>(); caught && caught->CanStun) {
    if (Quorvel.emotion) Quorvel.emotion->SpawnEmotion("Notice", target, caught->OptionOffset, true);
    if (const Ref<AIController> brain = target->Get<AIController>()) brain->IsStop = Trapped = true;
    caught->SetLock(true);
  }
  SpawnEffect(FXTrapped, object().Position(), 3);
}

void ObjectTrap::Remove() {
  if (object().IsDoomed()) return;
  PlayOneOf(SoundRemove, object().Position());
  object().SendUpward("OnDead");
  Trapped = false;
  if (const Ref<NPCCharacter> creature = MonsterTrapped ? MonsterTrapped->Get<NPCCharacter>() : nullptr)
    setFree(*creature);
  object().Destroy();
}

// It lashes out where it stands, and goes for the player once the trap is gone.
void ObjectTrap::setFree(NPCCharacter& creature) const {
  const Ref<AIController> brain = creature.Get<AIController>();
  if (brain) brain->IsStop = true;
  creature.Attack();
  creature.SetLock(false);
  if (brain) brain->ChoosedEnemy = Quorvel.Player();
}

void ObjectTrap::destroyed() {
  if (const Ref<DamageManager> held = MonsterTrapped ? MonsterTrapped->Get<DamageManager>() : nullptr)
    held->SetLock(false);
  if (TrappedObj) TrappedObj->SendUpward("UnTrap");
  ObjectPlaced::destroyed();
}

void ObjectTrap::frame() {
  if (!MonsterTrapped) Trapped = false;
  if (ObjNormal && ObjTrapped) {
    ObjNormal->Show(!Trapped);
    ObjTrapped->Show(Trapped);
  }
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.emotion) return;
  const bool warns =
      Quorvel.HasFX && !MonsterTrapped && Distance(player->object().Position(), object().Position()) <= 3;
  Quorvel.emotion->Emotioning("Trap", indicator_, warns, object(), {0, 0.5f, 0}, true);
}

// --- what it remembers

void ObjectTrap::ApplyData(const std::string& data) { Record(data).Read(0, HP); }
void ObjectTrap::PrepareData() { object().SendUpward("SaveData", Str(HP)); }
