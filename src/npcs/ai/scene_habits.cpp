#include "npcs/ai/scene_habits.h"

#include "core/clock/game_timer.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "world/scene/object_on_time.h"

DESCRIBE(AISongkran, Component) {
  FIELDS(ActiveOnMonth, ActiveOnDay, ActiveOnDayEnd, Bukket, SongkranEffect, SongkranSound)
}
DESCRIBE(StayingAI, Component) {}
DESCRIBE(BackDirection, Component) { FIELDS(DepositObj) }
RECORD(ObjectHide) { FIELDS(NPCKey, SFX) }
DESCRIBE(HideWhenEnemyClosed, Component) { FIELDS(HideObjects, HideDistance, EnemyTag, OnTime, HideFX) }

// --- the water festival

void AISongkran::created() {
  npc = Get<NPCCharacter>();
  ai = Get<AIController>();
  if (ai) {
    oldCanFight = ai->CanFight;
    oldTagetTag = ai->TargetTags;
  }
  if (!npc) return;
  npc->SongKranEffect = SongkranEffect;
  npc->SongKranSound = SongkranSound;
}

bool AISongkran::isOk() const {
  if (!Quorvel.timer) return false;
  const GameDate& date = Quorvel.timer->WorldDate;
  return date.Month + 1 == ActiveOnMonth && date.Day >= ActiveOnDay && date.Day < ActiveOnDayEnd;
}

void AISongkran::frame() {
  if (!ai || !npc) return created();
  ai->DistanceInteractive = ai->DistanceAttack = 3;
  ai->DistanceHunt = 4;
  ai->TargetConfirm = ai->KeepAim = ai->AlwaysFindingTarget = true;
  ai->AlwaysButInRanged = false;
  if (isOk())
    celebrate();
  else
    behave();
  Show(Bukket, npc->IsSongKran);
}

void AISongkran::celebrate() {
  constexpr int kSplashPose = 2;
  static const std::vector<std::string> everybody{"Player", "Interactable"};
  npc->IsSongKran = ai->CanFight = true;
  ai->ActionType = kSplashPose;
  ai->TargetTags = everybody;
}

void AISongkran::behave() {
  if (std::exchange(npc->IsSongKran, false)) ai->ChoosedEnemy = {};
  ai->TargetTags = oldTagetTag;
  ai->CanFight = oldCanFight;
}

// --- where they walk

void StayingAI::frame() {
  const Ref<NPCCharacter> character = Get<NPCCharacter>();
  const Ref<AIController> ai = Get<AIController>();
  if (character && ai) character->moveDir.x = ai->TargetPosition.x > object().Position().x ? 1.0f : -1.0f;
}

void BackDirection::touching(const Touch& touch) { back(touch.OtherObject); }

void BackDirection::back(Ref<Object> stray) {
  const Ref<AIController> ai = stray ? stray->Get<AIController>() : nullptr;
  if (ai && !ai->Leader) ai->Directed(DepositObj);
}

// --- taking cover

void ObjectHide::FindObj() { obj = NPCManager::FindSceneNPCByNPCKey(NPCKey); }

void ObjectHide::Hiding() {
  TimeTmp = 0;
  if (!obj) return;
  if (!std::exchange(Hided, true)) {
    SpawnEffect(HideFX, obj->object().Position(), 3);
    PlayOneOf(SFX, obj->object().Position());
  }
  obj->object().Hide();
  if (onTime) onTime->SetPause(NPCKey, true);
}

void ObjectHide::Show() {
  if (obj) obj->object().Show();
  if (onTime) onTime->SetPause(NPCKey, false);
  TimeTmp = 0;
  Hided = false;
}

void ObjectHide::Wait() {
  if (TimeTmp >= 3)
    Show();
  else
    TimeTmp += GameFrameTime();
}

void HideWhenEnemyClosed::created() {
  for (ObjectHide& person : HideObjects) {
    person.onTime = OnTime;
    person.HideFX = HideFX;
  }
}

void HideWhenEnemyClosed::frame() {
  for (ObjectHide& person : HideObjects) {
    if (!OnTime || OnTime->IsOnTime(person.NPCKey)) {
      if (person.obj && isThreatened(*person.obj)) person.Hiding();
      if (person.Hided) person.Wait();
    }
    if (!person.obj) person.FindObj();
  }
}

bool HideWhenEnemyClosed::isThreatened(const NPCCharacter& person) const {
  return std::ranges::any_of(Find::Tagged(EnemyTag), [&](const Ref<Object>& enemy) {
    const Ref<AIController> brain = enemy->Get<AIController>();
    return brain && brain->AttackFirst && Distance(enemy->Position(), person.object().Position()) <= HideDistance;
  });
}
