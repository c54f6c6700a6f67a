#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "characters/body/character_system.h"
#include "core/map/warp_loader.h"
#include "npcs/registry/npc_follower.h"

class AIController;
class InteractiveTrigger;
class ItemData;
class NPCQuestList;
class SpriteRandomer;
struct NPCData;

// Everybody who isn't the player: villagers, shopkeepers, followers, farm animals, creatures, bosses. An AIController
// on the same object takes its decisions; dialogs, option menus, quest rewards and animations call its actions by name.
//
// Its sources: this one's namesake (life, markers, poses), _combat, _services, _produce and _wedding.
class NPCCharacter : public CharacterSystem {
 public:
  // --- who it is
  Ref<NPCQuestList> QuestList;
  Ref<AIController> AI;
  Ref<InteractiveTrigger> Tigger;
  Ref<SpriteRandomer> IconRandomer;  // its icon is the look that this one chose
  bool IsPet = false, IsBoss = false;
  bool IsProp = false;      // part of the scenery: the registry leaves it alone
  bool CanBuyBike = false;  // vehicles can be sold near it
  int MaxRelationShip = 10, PositivePoint = 5, NegativePoint = -5;
  bool CanSaveData = true;
  std::string SavedData;  // kept with the scene, without "&" and ":"; its words between "," are option tags

  // --- what it eats and gives and how it grows, in game seconds
  bool CanFarm = false;
  std::vector<std::string> FoodTag;
  float EatingNum = 1, FoodUsed = 0.1f;
  bool IsCanHungry = true, IsCanSick = false;
  float HungryCountMax = 60, HungryEatMax = 10, IsSicked = 0;
  Ref<ItemData> HealItem;
  bool CanSpawn = true, AutomaticSpawn = false, DeadAfterSpawn = false;
  bool Spawned = false;  // its produce waits to be taken
  float SpawnCountMax = 1000;
  Ref<ItemData> Result;
  int ResultNum = 1;
  Vec3 OffsetSpawning;
  std::vector<Sound> SpawnSound, NormalPickSFX;
  bool HavestAndCooldown = false, MustCooldown = false;
  float CoolDownAfterHavest = 5;
  Ref<Object> NewAge;  // the template it grows into
  float NewAgeTimeMax = 5000;
  bool HasNext = false;

  // --- fighting
  bool CanTakeAura = true;  // the player's burning air may hurt it
  float TrapFight = 1;      // what it takes from a trap that catches it
  float AttackForce = 1, HitForceMult = 1, HitPauseRate = 0.1f;
  DamagesType DamageType = DamagesType::Any;  // of its throws
  Ref<Object> ObjectProjectile, MuzzleEffect, ShellFX;
  int ShootCount = 1, NumProjectile = 1;
  float ThrowForce = 100;
  Vec3 AttackOffset, ShellOffset{0, 1, 0};
  bool CanPlayAttackSound = true, HasWeaponSound = true;
  float DelayAttackSound = 0;
  float atkTimeTmp = 0;  // when it last began to strike or to eat
  float EQPower = 10, EQDistance = 10;
  std::vector<Sound> EQSounds;
  float EXPGive = 10, JobEXPGive = 20, EXPGivePercent = 0, JobEXPGivePercent = 0;
  std::vector<std::string> DropAddition;  // the keys of what it carries
  bool BountyAdded = false;
  Ref<Object> BuffEffect;

  // --- services
  std::string SceneTeleport, WebsiteURL;
  std::vector<WarpStructure> CanWarps;
  Ref<Object> FreeHealFX, HearthEffect;
  Sound HealSound;
  std::vector<Sound> SoundBuba;
  float weddingDelay = 1.1f;

  // --- what shows above it
  bool CreateAim = true;
  Vec3 AimOffset, EmotionOffset{0, 1, 0};
  Ref<Object> OwnerGameObject;  // of the quest marker
  static constexpr int kNoSpecialPose = -10;
  int SpecialPoseIndex = kNoSpecialPose;
  float SpecialPoseTime = 2, SpecialPoseChance = 0.2f;  // seconds; a frame

  // --- for data to keep; no rule reads these
  bool IsReadyFight = true, ShowDebug = false, ShowEmotion = true, CanFollow = false, setted = false;
  int MainFoodTagIndex = 0;
  float AngularForce = 0, removeDelay = 3, timeVFXTemp = 0;
  Vec3 Pivot;
  Ref<Object> ShellEffect;
  std::shared_ptr<NPCData> MyData;

  // --- life (npc_character.cpp)
  void OnLoad(const NPCFollower& record);
  void LoadNPCData(const std::string& text) { SavedData = text; }
  NPCFollower* Record() const;  // none unless it lives with the player
  void ShowBuffEffect();
  // What a summoner's skill makes of it, until the buff runs out.
  void ApplyBuff(float attackSpeed, float moveSpeed, float damage);
  void Pose(int actionType);  // has the animator play that action
  void SpecialPose();
  void NPCReCheck();
  static bool getChild(const Ref<Object>& parent, std::string_view tag);
  void OnSave() {}
  void applyData() {}
  void PaeKilled() {}
  void ToUsing() {}
  void ToIdle() {}

  // --- fights and death (npc_character_combat.cpp)
  void Attack() override;
  void DoAction() override;
  void ApplyDamage(DamagePackage& dm) override;
  void OnDead() override;
  void JustDead() override;
  void KillForMeat();
  void WarpThis();
  void ApplyBounty(Ref<Object> marker, float price);
  void Bounted();
  bool IsAimMe() const;
  void RemoveHelm();
  void PopShell();
  void EqGround();
  void EqAttack();

  // --- services (npc_character_services.cpp)
  void AddSoldierJob() { giveJob(1); }
  void AddhunterJob() { giveJob(2); }
  void AddMerchatJob() { giveJob(3); }
  void AddShamanJob() { giveJob(4); }
  void AddFarmerJob() { giveJob(5); }
  void AddFishermanJob() { giveJob(6); }
  void AddBoxerJob() { giveJob(7); }
  void AddChefJob() { giveJob(8); }
  void AddSoldierJobUpgrade() { upgradeJob(1); }
  void AddHunterJobUpgrade() { upgradeJob(2); }
  void AddMerchantJobUpgrade() { upgradeJob(3); }
  void AddWizardJobUpgrade() { upgradeJob(4); }
  void AddFarmerJobUpgrade() { upgradeJob(5); }
  void AddFishermanJobUpgrade() { upgradeJob(6); }
  void AddBoxerJobUpgrade() { upgradeJob(7); }
  void AddChefJobUpgrade() { upgradeJob(8); }
  void NextJobLevel();
  void FreeHeal();  // the player, who has asked for it
  void HealPlayer();
  void Heal();  // itself, of a sickness
  void Teleport();
  Routine warping(std::string scene);
  void Warp();
  void ApplyWarp();
  void NPCOpenWeb();
  void NPCOpenInventory();
  void NPCCloseAll();
  void AddRelationship();
  void AddRelationship(int32_t exp);
  void SetRelationship(int32_t level);
  void NPCSetLevel(int32_t level);
  void NPCNegative();
  void AddCanCraft(const std::string& key);
  void AddCraftTent() { AddCanCraft("TENT"); }
  void Bubabuba();   // an animal is stroked
  void Bubabuba2();  // a chat with a villager

  // --- produce and growth (npc_character_produce.cpp)
  void Havest();
  void SpawnResult();
  bool NewAgeSpawn(const std::string& uid);  // whether it grew
  void SetLeader(Ref<Object> target);
  bool IsCanEatThis(std::string_view tag) const;
  void Eating() override;
  void EatAction() override;
  void PlaySoundHavesting();

  // --- weddings (npc_character_wedding.cpp)
  void WeddingAskJay();
  void WeddingAskChin();

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;
  void disabled() override;
  void destroyed() override;

 private:
  // --- npc_character.cpp
  void placeSignsByHeight();
  void listDrops();
  void scaleDamage();
  void scaleHealth();
  void createMarker();
  void takeChefBonus();
  void poseNowAndThen();
  void placeMarkers();
  bool isWantedByQuest() const;
  void runOutBuff();
  void showNeeds();
  void showHungerToDevelopers();
  void climbOutOfGround();

  // --- npc_character_combat.cpp
  void shout();
  void throwBurst();
  void throwObject();
  DamagePackage rollThrow(DamageManager& target);
  void rewardKiller();

  // --- npc_character_services.cpp
  void giveJob(int job);
  void upgradeJob(int job);
  static Routine teleporting(Ref<NPCCharacter> guide, std::string scene, std::string key);
  void chatter();

  // --- npc_character_produce.cpp
  int doubleProduce();
  void useSkillAgain();
  void coolDownAfterHarvest();

  Ref<Object> aimMe, btObj;  // the markers of quests and of a bounty
  Ref<Object> emotionSicked, emotionHungry;
  float priceBounty = 0, buffDelay = 0;
  struct Strength {
    float AttackRate, Damage;
  };
  std::optional<Strength> unbuffed_;  // while a buff is in force
  float cooldownTmp = 0, timeTmpAtkSound = 0, existTime = 0, oldMagnitude = 0;
  int shootCount = 0;
  float shootTimeTmp = 0, specialPoseTmp = 0, useMag5Tmp = 0;
  bool hideHelm = false, specialPose = false, useMag5 = false, isScaled_ = false;
};
