#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/time/clock.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "world/farming/plant.h"
#include "world/resources/consume_object.h"
#include "world/resources/resource_havest.h"

// What a brain does in each of its states. A state that says Stop ends the frame: nobody follows a leader or walks.

AIController::Then AIController::behave() {
  switch (State) {
    case AIState::JustGo:
      return justGo();
    case AIState::Thinking:
      return think();
    case AIState::GoFight:
      return fight();
    case AIState::GoFarm:
      return farm();
    case AIState::GoGore:
      return gore();
    case AIState::GoPick:
      return pick();
    case AIState::GoToLeader:
      return goToLeader();
    case AIState::GoHealing:
      return heal();
    case AIState::GoDig:
      return dig();
  }
  return Then::Continue;
}

// --- strolling

AIController::Then AIController::justGo() {
  if (holdsTarget()) return Then::Stop;
  if (distanceTo(TargetPosition) <= DistanceAttack) return giveUp(Then::Stop);
  face(TargetPosition);
  return Then::Continue;
}

AIController::Then AIController::think() {
  chooseTask();
  if (holdsWork()) return Then::Continue;
  if (idleTimeTmp > 0) {
    idleTimeTmp -= GameFrameTime();
    return Then::Continue;
  }
  wander();
  return Then::Stop;
}

void AIController::wander() {
  idleTimeTmp = Chance::Real(ThinkTimeMin, ThinkTimeMax);
  const float x = StayPosition.x + Chance::Real(-DistancePatrol, DistancePatrol);
  TargetPosition = {x, Facade::GetGroundTouch({x, StayPosition.y + 10}, 50).y, StayPosition.z};
  delayIdle = 1;
  if (!holdsTarget()) State = AIState::JustGo;
}

AIController::Then AIController::goToLeader() {
  if (!Leader) return giveUp(Then::Continue);
  clearTargets();
  TargetPosition = StayPosition = Leader->Position();
  face(TargetPosition);
  if (distanceTo(TargetPosition) > DistanceFromLeader * 0.5f) return Then::Continue;
  timeStopMoveTmp = 1;
  return giveUp(Then::Stop);
}

AIController::Then AIController::dig() {
  constexpr float kAhead = 2.5f;  // then it waits for who walks along
  float ahead = 0;
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && Quorvel.IsPlayerLoaded()) {
    const float way = -player->object().WorldScale().x;
    TargetPosition = object().Position() + Vec3(way * 100, 0);
    ahead = (object().Position().x - player->object().Position().x) * way;
  }
  face(TargetPosition);
  timeStopMoveTmp = ahead > kAhead ? 0.1f : 0;
  return Then::Continue;
}

// --- fighting

AIController::Then AIController::fight() {
  if (isCalmedElephant()) {
    clearTargets();
    return giveUp(Then::Stop);
  }
  if (turnToHeal()) return Then::Stop;
  if (!ChoosedEnemy)
    State = AIState::Thinking;
  else if (closeIn() == Then::Stop)
    return Then::Stop;
  return turnToGore() ? Then::Stop : Then::Continue;
}

AIController::Then AIController::closeIn() {
  if (ChoosedEnemy->IsWildWalked) {
    ChoosedEnemy = {};
    return Then::Stop;
  }
  if (!isInLength(ChoosedEnemy->object())) return giveUp(Then::Stop);

  const Ref<Object> ride = ChoosedEnemy->Ride();
  const Vec3 enemy = (ride ? *ride : ChoosedEnemy->object()).Position();
  const float distance = distanceTo(enemy);
  face(enemy);
  if (distance <= DistanceAttack) {
    timeStopMoveTmp = 0.5f;
    strikeWhenReady();
  } else {
    TargetPosition = enemy;
    timeStopMoveTmp = 0;
  }
  const bool beaten = !ChoosedEnemy || ChoosedEnemy->HealthPoint <= 0;
  const bool isLeft = beaten || FindEnemy(std::min(distanceTo(*ChoosedEnemy), DistanceHunt));  // for a nearer one
  return isLeft ? giveUp(Then::Stop) : Then::Continue;
}

void AIController::strikeWhenReady() {
  if (attackTimeTmp > 0) {
    attackTimeTmp -= Clock::FrameTime();
    return;
  }
  myCharacter->ActionType = ActionType;
  myCharacter->Attack();
  object().SendUpward("OnAttack");
  if (!myCharacter->IsPlayerTeam && CanMix) CallFriendTarget();
  attackTimeTmp = AttackDelay;
}

// --- helping

AIController::Then AIController::farm() {
  if (!ChoosedPlant) return giveUpAndIdle(Then::Continue);
  const Vec3 plant = ChoosedPlant->object().Position();
  const float distance = distanceTo(plant);
  face(plant);
  if (distance <= DistanceInteractive) {
    PlayHavestPose();
    if (CountTo(havestTimeTmp, 0.2f, GameFrameTime())) PlantHavesting();
    timeStopMoveTmp = 0.2f;
  } else {
    TargetPosition = StayPosition = plant;
  }
  if (!ChoosedPlant || ChoosedPlant->FruitCount < 1) {
    ChoosedPlant = {};
    return giveUpAndIdle(Then::Stop);
  }
  return ChoosedEnemy && FindEnemy(std::min(distance, DistanceHunt)) ? Then::Stop : Then::Continue;
}

void AIController::PlantHavesting() {
  if (ChoosedPlant && distanceTo(*ChoosedPlant) <= 2) ChoosedPlant->Havesting(object());
}

AIController::Then AIController::gore() {
  if (!ChoosedGore) return giveUpAndIdle(Then::Continue);
  const Vec3 body = ChoosedGore->object().Position();
  if (distanceTo(body) <= DistanceInteractive)
    cutMeat();
  else
    TargetPosition = StayPosition = body;
  face(body);
  return Then::Continue;
}

void AIController::cutMeat() {
  if (CountTo(timeGoreTmp, 2, GameFrameTime())) {
    ChoosedGore->Havesting(object());
    myCharacter->GoIdle();
  }
  if (CountTo(timeHavestGoreTmp, 0.5f, GameFrameTime())) ChoosedGore->object().SendUpward("GoreHavesting");
  PlayHavestPose();
  timeStopMoveTmp = 0.1f;
  if (ChoosedGore->IsCutUp()) ChoosedGore = {};
}

AIController::Then AIController::pick() {
  if (!ChoosedResource || !ChoosedResource->IsForCompanions()) {
    ChoosedResource = {};
    return giveUp(Then::Stop);
  }
  TargetPosition = ChoosedResource->object().Position();
  face(TargetPosition);
  if (distanceTo(TargetPosition) <= DistanceInteractive)
    pickWhenReady();
  else
    timePickTmp = 1;  // so that it picks as soon as it is there
  if (!ChoosedResource->IsForCompanions()) {
    ChoosedResource = {};
    return giveUpAndIdle(Then::Stop);
  }
  return turnToFight() || turnToGore() || turnToHeal() ? Then::Stop : Then::Continue;
}

void AIController::pickWhenReady() {
  timeStopMoveTmp = 1;
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && distanceTo(*player) <= 3)
    Quorvel.StopScanOption(0.3f);
  if (!CountTo(timePickTmp, 0.5f, GameFrameTime())) return;
  ChoosedResource->AIHavesting(object());
  PlayHavestPose();
  State = AIState::Thinking;
}

AIController::Then AIController::heal() {
  if (!ChoosePersonNeedHeal || !needsHealing(*ChoosePersonNeedHeal)) return giveUpAndIdle(Then::Stop);
  const Vec3 patient = ChoosePersonNeedHeal->object().Position();
  face(patient);
  if (distanceTo(patient) > DistanceInteractive) {
    myCharacter->GoIdle();
    TargetPosition = patient;
    return Then::Continue;
  }
  PlayHavestPose();
  timeStopMoveTmp = 0.1f;
  if (!CountTo(timeHealTmp, 2, GameFrameTime())) return Then::Continue;
  myCharacter->HealPlayer();  // in the middle of whatever the player does
  ChoosePersonNeedHeal = {};
  return giveUp(Then::Stop);
}

// --- from one thing to another

bool AIController::turnToFight() {
  const Ref<DamageManager> enemy = may(CanFight, CanFightDirectly) ? FindEnemy(DistanceHunt) : nullptr;
  if (enemy) take({.Type = AIState::GoFight, .ChoosedEnemy = enemy});
  return bool(enemy);
}

bool AIController::turnToGore() {
  const Ref<ConsumeObject> body = may(CanGore, CanGoreDirectly) ? FindGore() : nullptr;
  if (body) take({.Type = AIState::GoGore, .ChoosedGore = body});
  return bool(body);
}

bool AIController::turnToHeal() {
  const Ref<CharacterSystem> patient = may(CanHeal, CanHealDirectly) ? FindPersonForHeal() : nullptr;
  if (patient) take({.Type = AIState::GoHealing, .ChoosePersonNeedHeal = patient});
  return bool(patient);
}

void AIController::take(const ClosedObject& task) {
  State = task.Type;
  ChoosedEnemy = task.ChoosedEnemy;
  ChoosedPlant = task.ChoosedPlant;
  ChoosedGore = task.ChoosedGore;
  ChoosedResource = task.ChoosedResource;
  ChoosePersonNeedHeal = task.ChoosePersonNeedHeal;
}

AIController::Then AIController::giveUp(Then then) {
  State = AIState::Thinking;
  return then;
}

AIController::Then AIController::giveUpAndIdle(Then then) {
  myCharacter->GoIdle();
  return giveUp(then);
}

bool AIController::holdsWork() const {
  return (ChoosedEnemy && CanFight) || (ChoosedGore && CanGore) || (ChoosedPlant && CanFarm) ||
         (ChoosedResource && CanPicking);
}

bool AIController::holdsTarget() const { return holdsWork() || (ChoosePersonNeedHeal && CanHeal); }
