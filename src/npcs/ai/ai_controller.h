#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Body;
class CharacterSystem;
class ConsumeObject;
class DamageManager;
class NPCCharacter;
class Plant;
class ResourceHavest;
struct DamagePackage;

enum class AIState { JustGo, Thinking, GoFight, GoFarm, GoGore, GoPick, GoToLeader, GoHealing, GoDig };

// Something a brain could do next, and how far away it is. One of the five targets is set.
struct ClosedObject {
  float Distance = 0;
  AIState Type = AIState::Thinking;
  Ref<DamageManager> ChoosedEnemy{};
  Ref<Plant> ChoosedPlant{};
  Ref<ConsumeObject> ChoosedGore{};
  Ref<ResourceHavest> ChoosedResource{};
  Ref<CharacterSystem> ChoosePersonNeedHeal{};
};

// The nearest enemy that carries a tag.
struct TargetWithTag {
  std::string Tag;
  Ref<Object> Target;
  float Distance = 0;
};

// The brain of everybody who isn't the player. Once a frame it decides what its character does: stroll around its post,
// fight, harvest, cut meat, pick, heal the player, run after its leader, or run ahead to dig.
class AIController : public Component {
 public:
  // --- what it is after
  AIState State = AIState::Thinking;
  Ref<DamageManager> ChoosedEnemy, AlwaysTarget;
  Ref<Plant> ChoosedPlant;
  Ref<ConsumeObject> ChoosedGore;
  Ref<ResourceHavest> ChoosedResource;
  Ref<CharacterSystem> ChoosePersonNeedHeal;

  // --- how it helps: from the relationship RelationBefore on, or "directly" whatever it thinks of the player
  int NowRelation = -1, RelationBefore = 0;
  bool RandomCan = false;  // healing, farming, picking and cutting are left to chance
  bool CanHeal = false, CanHealDirectly = false;
  bool CanFarm = false, CanFarmDirectly = false;
  bool CanFight = true, CanFightDirectly = true;
  bool CanGore = false, CanGoreDirectly = false;
  bool CanPicking = false, CanPickingDirectly = false;
  bool IsFollowerNPC = false;  // heals the player without following
  float HealRate = 0.7f;       // share of the player's health at which it comes to heal
  float DistanceInteractive = 1;
  Ref<Object> KnifeHavest;

  // --- how it fights
  std::vector<std::string> TargetTags{"Player"};
  bool AttackFirst = true;           // without having been hit
  bool TargetConfirm = false;        // goes for whomever it sees; else their TankChance decides
  bool AlwaysFindingTarget = false;  // also behind its back, and however far away...
  bool AlwaysButInRanged = false;    // ... but within DistanceHunt
  bool CanMix = false;               // calls its friends
  bool IgnoreHeight = true, KeepAim = false;
  float limitHeight = 2;
  int ActionType = 0;  // the pose of its attack
  float AttackDelay = 1, DistanceAttack = 2, DistanceHunt = 20;

  // --- where it goes
  Vec3 TargetPosition;  // where it walks
  Vec3 StayPosition;    // the middle of its wandering
  float DistancePatrol = 10, ThinkTimeMax = 10, ThinkTimeMin = 1, StopMoonwalkDelay = 1;
  bool StickThere = false;  // returns to where it began
  bool IsStayed = false;    // never walks
  bool IsStop = false;      // frozen in place
  bool IsCanPush = false;   // the player's swing shoos it away
  Ref<Object> Leader;       // whom it follows
  Ref<Object> ControllerSign;
  float DistanceFromLeader = 5;
  bool NoNeedAnimation = false, SetParentNull = true;

  // --- orders (ai_controller.cpp)
  void ApplyTarget(Ref<DamageManager> target);
  void ApplyNoTarget() { TargetTags.clear(); }
  void MoveToTarget(const std::string& npcKey);
  void OnHit(DamagePackage& dm);
  void SetLeader(Ref<Object> lead) { Leader = lead; }
  void RemoveLeader();
  void OnFocused(Ref<Object> player);
  void OnUnFocused() { OnFocused({}); }
  void FocusPlayer();
  void Push(Vec3 point);
  void Directed(Ref<Object> target);
  void MoveBackTo(Vec3 position) { TargetPosition = position; }
  void StopMoveThere(float time) { timeStopMoveTmp = time; }
  void StopMoveAnimation();
  void GoDiging();
  void StopDiging();
  void HayLoHavest();
  void UnTrap();
  void PlantHavesting();
  void PlayHavestPose();
  void Paused();
  void UnPaused();
  void ApplySkillDamage() {}

  // --- what there is to do (ai_controller_search.cpp)
  Ref<DamageManager> FindEnemy(float maxDistance) const;
  Ref<Plant> FindPlant() const;
  Ref<ConsumeObject> FindGore() const;
  Ref<ResourceHavest> FindResourceObject() const;
  Ref<CharacterSystem> FindPersonForHeal() const;
  void CallFriendTarget();

  void created() override;
  void enabled() override;
  void physicsStep() override;
  void frame() override;
  void touchBegan(const Touch& touch) override { turnFromBlocker(touch); }
  void touching(const Touch& touch) override { turnFromBlocker(touch); }

 private:
  // --- every frame (ai_controller.cpp)
  bool act();  // false: that was all for this frame
  void stopMoonwalk();
  void standOrGo();
  void keepUpWithLeader();
  void keepToPost();
  void walk();
  void turnFromBlocker(const Touch& touch);
  void face(Vec3 point);
  float distanceTo(Vec3 point) const;
  float distanceTo(const Component& thing) const;

  // --- the states (ai_controller_states.cpp)
  enum class Then { Stop, Continue };
  Then behave();
  Then justGo();
  Then think();
  Then fight();
  Then closeIn();
  Then farm();
  Then gore();
  Then pick();
  Then goToLeader();
  Then heal();
  Then dig();
  Then giveUp(Then then);
  Then giveUpAndIdle(Then then);
  void wander();
  void strikeWhenReady();
  void cutMeat();
  void pickWhenReady();
  bool turnToFight();
  bool turnToGore();
  bool turnToHeal();
  void take(const ClosedObject& task);
  void clearTargets() { take({.Type = State}); }
  bool holdsWork() const;
  bool holdsTarget() const;  // work, or somebody to heal

  // --- ai_controller_search.cpp
  bool may(bool can, bool directly) const { return can && (directly || NowRelation >= RelationBefore); }
  void chooseTask();
  TargetWithTag nearestWithTag(const std::string& tag, float maxDistance) const;
  bool isOnLeash(const Object& thing) const;
  bool isInLength(const Object& target) const;
  bool canAim(Vec3 point) const;
  bool needsHealing(const CharacterSystem& person) const;
  bool isCalmedElephant() const;

  Ref<NPCCharacter> myCharacter;
  Ref<Body> rigidBody;
  float moveSpeedTmp = 0;
  float lastTargetVector = 1;  // the side it faces
  float delayIdle = 0;         // seconds in which nothing stops it from setting out
  float flipTimeTmp = 0;       // seconds for which it only looks at the player
  float timeStopMoveTmp = 0, idleTimeTmp = 0, attackTimeTmp = 0;
  float havestTimeTmp = 0, timeHealTmp = 0, timePickTmp = 0, timeGoreTmp = 0, timeHavestGoreTmp = 0;
  Vec3 startPosition, positionKeep, oldPosition, directionMove;
  bool hitted = false;
};
