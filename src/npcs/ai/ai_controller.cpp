#include "npcs/ai/ai_controller.h"

#include "characters/looks/character_emotion_manager.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "npcs/character/npc_character.h"
#include "npcs/relationships/relationship_manager.h"

ENUM(AIState, JustGo, Thinking, GoFight, GoFarm, GoGore, GoPick, GoToLeader, GoHealing, GoDig)

DESCRIBE(AIController, Component) {
  FIELDS(State, AlwaysTarget, RelationBefore, RandomCan, CanHeal, CanHealDirectly, CanFarm, CanFarmDirectly, CanFight,
         CanFightDirectly, CanGore, CanGoreDirectly, CanPicking, CanPickingDirectly, IsFollowerNPC, HealRate,
         DistanceInteractive, KnifeHavest)
  FIELDS(TargetTags, AttackFirst, TargetConfirm, AlwaysFindingTarget, AlwaysButInRanged, CanMix, IgnoreHeight, KeepAim,
         limitHeight, ActionType, AttackDelay, DistanceAttack, DistanceHunt)
  FIELDS(DistancePatrol, ThinkTimeMax, ThinkTimeMin, StopMoonwalkDelay, StickThere, IsStayed, IsStop, IsCanPush, Leader,
         ControllerSign, DistanceFromLeader, NoNeedAnimation, SetParentNull)
  METHODS(ApplyTarget, ApplyNoTarget, MoveToTarget, OnHit, SetLeader, RemoveLeader, OnFocused, OnUnFocused, FocusPlayer,
          Push, Directed, MoveBackTo, StopMoveThere, StopMoveAnimation, GoDiging, StopDiging, HayLoHavest, UnTrap,
          PlantHavesting, PlayHavestPose, Paused, UnPaused, ApplySkillDamage)
}

void AIController::created() {
  myCharacter = Get<NPCCharacter>();
  rigidBody = Get<Body>();
  positionKeep = TargetPosition = StayPosition = oldPosition = object().Position();
  if (!myCharacter) return;
  myCharacter->TargetTags = TargetTags;
  moveSpeedTmp = myCharacter->MoveSpeed;
}

void AIController::enabled() {
  startPosition = StayPosition = TargetPosition = object().Position();
  hitted = false;
  State = AIState::Thinking;
  if (RandomCan)
    for (bool* can : {&CanHeal, &CanFarm, &CanPicking, &CanGore}) *can = Chance::Percent(50);
  if (SetParentNull) object().SetParent({});
}

// --- every frame

void AIController::frame() {
  if (flipTimeTmp > 0) {
    flipTimeTmp -= GameFrameTime();
    return;
  }
  stopMoonwalk();
  if (IsStayed) timeStopMoveTmp = 0.1f;
  if (myCharacter && (myCharacter->animator || NoNeedAnimation) && !act()) return;
  if (ChoosePersonNeedHeal && ChoosePersonNeedHeal->HealthPoint >= ChoosePersonNeedHeal->HealthPointMax * HealRate)
    ChoosePersonNeedHeal = {};
}

bool AIController::act() {
  if (Quorvel.relationshipManager) NowRelation = Quorvel.relationshipManager->GetRelationLevel(myCharacter->NPCKey);
  if (myCharacter->IsStuned) return false;
  myCharacter->IsPicking = !NoNeedAnimation && myCharacter->animator->StateTag() == "pick";
  if (myCharacter->IsPicking) timeStopMoveTmp = 0.1f;
  if (Quorvel.TimeScale <= 0) {
    Paused();
    return false;
  }
  UnPaused();
  standOrGo();
  Show(KnifeHavest, State == AIState::GoGore);
  if (behave() == Then::Stop) return false;

  keepUpWithLeader();
  if (CanFight && ChoosedEnemy && distanceTo(*ChoosedEnemy) > DistanceHunt) take({.Type = AIState::Thinking});
  keepToPost();
  if (distanceTo(TargetPosition) > 1) walk();
  return true;
}

// Whoever strolls stands still for a moment when it is there, or when it is carried against the way it looks.
void AIController::stopMoonwalk() {
  if (!myCharacter || (State != AIState::JustGo && State != AIState::Thinking)) return;
  const bool backwards = directionMove.x * static_cast<float>(myCharacter->FaceDir) < -0.5f;
  const bool there = myCharacter->moveDir.x != 0 && std::abs(TargetPosition.x - object().Position().x) <= 1;
  if (!backwards && !there) return;
  timeStopMoveTmp = StopMoonwalkDelay;
  directionMove = {};
}

void AIController::standOrGo() {
  if (delayIdle > 0) delayIdle -= Clock::FrameTime();
  if (timeStopMoveTmp <= 0 || (delayIdle > 0 && !IsStayed)) return myCharacter->ResumeMoveSpeed();
  const Vec3 place = object().Position();
  face(place + Vec3(lastTargetVector, 0));
  timeStopMoveTmp -= Clock::FrameTime();
  TargetPosition = StayPosition = place;
  myCharacter->StopMove();
  myCharacter->ApplyMoveSpeed(0);
}

void AIController::keepUpWithLeader() {
  constexpr int kStartled = 2;
  if (Leader && distanceTo(Leader->Position()) >= DistanceFromLeader) {
    if (State != AIState::GoToLeader && Quorvel.CharacterEmotions)
      Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2}, kStartled, 2);
    State = AIState::GoToLeader;
  }
  if (ControllerSign) ControllerSign->Show(Quorvel.Player() && Leader == &Quorvel.Player()->object());
}

void AIController::keepToPost() {
  if (!StickThere || ChoosedEnemy || distanceTo(startPosition) <= DistancePatrol) return;
  TargetPosition = startPosition;
  face(startPosition);
}

void AIController::walk() {
  if (IsStop) return;
  const Vec3 place = object().Position();
  const float targetVector = TargetPosition.x > place.x ? 1.0f : -1.0f;
  myCharacter->Move({targetVector, 0});
  directionMove = place - oldPosition;
  if (targetVector * object().Scale().x > 0) face(place + Vec3(targetVector, 0));
  oldPosition = place;
}

void AIController::physicsStep() {
  if (!IsStop) {
    positionKeep = object().Position();
    return;
  }
  object().SetPosition(positionKeep);
  if (rigidBody) rigidBody->SetVelocity({});
}

void AIController::turnFromBlocker(const Touch& touch) {
  if (!myCharacter || !touch.OtherObject || !touch.OtherObject->HasTag("Blocker")) return;
  const Vec3 place = object().Position();
  TargetPosition = place + Vec3(touch.OtherObject->Position().x > place.x ? -5.0f : 5.0f, 0);
}

void AIController::face(Vec3 point) {
  lastTargetVector = point.x > object().Position().x ? 1.0f : -1.0f;
  if (myCharacter) myCharacter->FaceDir = static_cast<int>(lastTargetVector);
}

float AIController::distanceTo(Vec3 point) const { return Distance(object().Position(), point); }
float AIController::distanceTo(const Component& thing) const { return distanceTo(thing.object().Position()); }

void AIController::Paused() {
  if (!myCharacter) return;
  if (myCharacter->animator) myCharacter->animator->Speed = 0;
  myCharacter->IsStuned = true;
  if (!rigidBody) return;
  rigidBody->SetVelocity({});
  rigidBody->SetKind(BodyKind::Static);
}

void AIController::UnPaused() {
  if (!myCharacter) return;
  if (myCharacter->animator) myCharacter->animator->Speed = 1;
  if (rigidBody && !myCharacter->IsLocked) rigidBody->SetKind(BodyKind::Dynamic);
}

// --- orders

void AIController::ApplyTarget(Ref<DamageManager> target) {
  if (!target) return;
  ChoosedEnemy = target;
  State = AIState::GoFight;
}

void AIController::MoveToTarget(const std::string& npcKey) {
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->NPCKey == npcKey) ChoosedEnemy = npc;
}

void AIController::OnHit(DamagePackage& dm) {
  if (dm.Attacker && dm.CanCounter) ChoosedEnemy = dm.Attacker;
  hitted = true;
  State = AIState::GoFight;
}

void AIController::RemoveLeader() {
  Leader = {};
  StayPosition = object().Position();
  State = AIState::Thinking;
}

void AIController::OnFocused(Ref<Object> player) {
  if (!player) {
    Quorvel.IsFocusThing = false;
  } else if (myCharacter && distanceTo(player->Position()) > 5) {
    myCharacter->MoveSpeed = moveSpeedTmp;
  } else if (myCharacter) {
    myCharacter->StopMove();
    if (player->IsBelow(object())) return;  // its rider looks ahead
    TargetPosition = player->Position();
    face(TargetPosition);
  }
}

void AIController::FocusPlayer() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  flipTimeTmp = timeStopMoveTmp = 1;
  State = AIState::Thinking;
  if (!player->object().IsBelow(object())) face(player->object().Position());
}

void AIController::Push(Vec3 point) {
  if (flipTimeTmp > 0 || !IsCanPush || ChoosedEnemy) return;
  object().SendUpward("NPCNotice");
  const Vec3 away(point.x < object().Position().x ? 1.0f : -1.0f, 0);
  object().SetPosition(object().Position() + away * 0.1f);
  TargetPosition = object().Position() + away * 3;
  face(TargetPosition);
}

void AIController::Directed(Ref<Object> target) {
  if (target) TargetPosition = target->Position();
}

void AIController::StopMoveAnimation() {
  if (myCharacter) myCharacter->StopMoveAnimation();
}

void AIController::GoDiging() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player())
    TargetPosition = object().Position() + Vec3(player->object().WorldScale().x * -10, 0);
  State = AIState::GoDig;
}

void AIController::StopDiging() {
  take({.Type = AIState::Thinking});
  timeStopMoveTmp = 1;
}

void AIController::HayLoHavest() {
  PlayHavestPose();
  timeStopMoveTmp = 1;
}

void AIController::UnTrap() {
  IsStop = false;
  TargetConfirm = AlwaysFindingTarget = true;
  for (const Ref<Object>& child : object().Children())
    if (child->HasTag("Emotion")) child->Destroy();
}

void AIController::PlayHavestPose() {
  constexpr int kHarvestPose = 6;
  const Ref<Animator> animator = myCharacter ? myCharacter->animator : nullptr;
  if (animator && (animator->StateTag() != "pick" || animator->StateTime() >= 0.7f)) myCharacter->Pose(kHarvestPose);
}
