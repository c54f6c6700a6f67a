#pragma once
#include <string>
#include <vector>

#include "characters/body/character_system.h"

class Bike;
class CharacterAbility;
class CharacterCrafter;
class ConsumePack;
class FishingAreaActive;
class InteractiveActionObject;
class InteractiveTrigger;
class ItemData;
class NPCCharacter;
class PetingObject;
class PlayerInputController;
class Sprite;
struct ItemEquipData;

// The spot in front of the player where the next hole, plant or house would go.
struct TouchGround {
  Vec3 Position;
  Vec2 Normal;
  bool IsAvairable = false;

  float Slope() const { return Normal == Vec2() ? 0 : Normal.Angle() - 90; }  // degrees
};

// The character that the player controls; one a scene. Each frame it works out from status, equipment, skills and mood
// how strong and how fast it is, and it does with the thing in its hand what that thing is for.
class PlayerCharacter : public CharacterSystem {
 public:
  Ref<PlayerInputController> Input;
  Ref<CharacterCrafter> Crafter;
  Ref<CharacterAbility> Ability;
  int GameMode = 0;              // above 0 a death is for good...
  bool IsNotPermaDeath = false;  // ... unless this is set
  double SecondPassed = 0;       // of play: as a float it would stand still after six days
  int MaxMoney = 99999999;

  // --- needs and mood
  float Happyness = 1, HappynessMin = 0.3f, HappynessMax = 1.7f, HappynessPlusMax = 1.2f;
  float RainInfected = 0.001f, DelayMaxSickSound = 10;
  std::vector<Sound> TiredSound, SoundOfSicks;
  Ref<Object> SleepFX, Foam;

  // --- moving
  float MoveSpeedBuff = 0;  // above 0: this fast, whatever else would hold
  float MoveSpeedMult = 1, MoveSpeedMultMax = 2, MoveSpeedMultFromItem = 1, RealMoveSpeed = 0;
  bool IsMoving = false, IsDriving = false, IsShowLeg = false;
  Ref<Bike> myRide;

  // --- fighting
  float AttackSpeedMult = 1, AttackSpeedMultMax = 2, ATKSpeedMult = 1, AttackSpeedMultOverAll = 0;
  float DPS = 0;  // damage a second, for the status window
  bool IsWarStand = false, isCombat = false;
  bool IsReloading = false;
  float ReloadSpeed = 1;
  Ref<Object> ReloadSign, AuraDamageObject;
  Ref<Object> MagicEffect;                                           // flies to its target
  std::vector<Sound> MagicSFX, MeleeAttackSoundFx, MeleeHitSoundFx;  // the last two: bare hands
  std::vector<Ref<Sprite>> BoxingHands;
  Ref<NPCCharacter> CharacterPointAt;
  bool CanSkill = true;

  // --- working the ground, gathering, placing
  float SnapScale = 1;
  bool CanSpawn = true, ReadyState = true, IsPickingGore = false;
  Ref<Object> ObjectHavesting, KnifeHavest, SeedSpawn, DirtHole;
  float HavestDelay = 1.5f;
  std::vector<Sound> NormalPickSFX, PlantSound;

  // --- fishing, selling, operating things
  bool IsFishing = false;
  int FishingDirection = 0;
  Vec3 FishingPosition;
  Ref<FishingAreaActive> FishedArea;
  float BonusSellingShop = 0;
  Ref<Object> SellingProps;
  Ref<InteractiveActionObject> CurrentInteractiveObject;
  bool inspected = false;

  // --- its looks
  std::shared_ptr<ItemCollector> RecentlyItem;
  Ref<Object> WeaponSprite, FXMaxLevel, SitLegs;
  std::vector<Ref<Object>> Foots;
  std::vector<Ref<Sprite>> MyElementsRenderer;
  static constexpr float kCamouflaged = 0.75f;  // how much of the player is still seen
  bool IsWWEnabled = false;                     // camouflaged

  void ApplyRenderer();
  void SetupFirstValue();
  bool IsMoved();
  bool HasItem(const std::string& itemKey) const;

  // --- acting (player_character_attack.cpp)
  void Attack() override;
  void UnAttack() override;
  void SoundBareHanded();
  bool HasFreeHand() const;  // for what it holds: few things can be used from a saddle
  void AttackNow();
  void DoAction() override;
  void EndAction() override;
  void Reload();
  void Reloaded();
  void StopReloading();
  void OnEquiped();
  void DoSkill(int type);
  void BoxingHand(bool isLent);
  void startDriving();
  void UseRecentlyItem();
  void MagicAttack();

  // --- needs, experience, rest (player_character_needs.cpp)
  void OnEatItem(ItemCollector& item);
  void ApplyLikeItem(const std::string& itemKey);
  float GetLikeScore(const std::string& itemKey) const;
  void ApplyHappyness(float happyness, const std::string& itemKey = "");
  void ApplyEXP(float exp);
  void ApplyEXPPercent(float percent);
  void ApplyJobEXP(float exp);
  void ApplyJobEXPPercent(float percent);
  void ApplyNextLevel(int num) { Status.NextLevel(num); }
  void ApplyJobNextLevel(int num) { Status.NextJobLevel(num); }
  void Rest(int rest);
  void Rest();
  void SitRest(bool hasSound);
  bool GetUp();  // false: it didn't sit, or can't yet
  void GetSleep();
  void NightPassed();
  void WakeUp();
  void OnNextDay();
  void ApplyInfected(float infect);
  void ApplyFullAll();
  void KilledMe(Ref<NPCCharacter> npc);

  // --- being hit, death, return (player_character_death.cpp)
  void ApplyDamage(DamagePackage& dm) override;
  void OnDead() override;
  void OnRespawn() override;
  void NoPermaDeath() { IsNotPermaDeath = true; }
  void SaveAsReborn() const;
  void Reborn();

  // --- moving, operating things, calling companions (player_character_moving.cpp)
  void Move(Vec2 dir) override;
  void Jump() override;
  void Dash(Vec2 dir, float time);
  void GetInteractive(Ref<InteractiveTrigger> interactive);
  void StopInteractiveObject();
  void doInteractive(const std::string& activeMethod);
  void CallAllNPC();
  void ReleaseAllNPC();

  // --- picking and fishing (player_character_gathering.cpp)
  void Havest(Ref<Object> target);  // a second call for the same thing lets go of it
  void HavestGore(Ref<Object> target);
  void PlaySoundHavesting();
  void PickingUp();
  void DoPicking() { IsPicking = true; }
  void ReceiveItemPack(ConsumePack& pack);
  void DoFishing() override;
  void FightFish(int state);  // 0 waits, 1 pulls

  // --- water and feed (player_character_farming.cpp)
  void FillWater(Ref<Object> source);
  void filldata(const std::string& tag);
  void AddFood(Ref<PetingObject> trough);

  // --- putting things down (player_character_placing.cpp)
  TouchGround FindPlacingPosition() const;
  float SnapValue(float val) const { return SnapMove(val, SnapScale); }
  static bool ClosedSomething(Vec2 pos, DoActionType doingType);  // a building stands there
  bool checkObjectAround(Vec3 position, std::string_view tag) const;
  static Ref<Object> spawnObject(Ref<Object> original, Vec3 position, float rotation);  // on the ground, to stay
  Ref<Object> spawnDirt(Vec3 position, float rotation) const;
  void SpawnThing(const std::string& key);  // what that item would put down, at its feet and for nothing
  void Building(Ref<Object> go);

  // --- the market stall (player_character_selling.cpp)
  void Selling();
  void StopSelling();
  void OnRemoveItem();

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void touchBegan(const Touch& touch) override { enterZone(touch); }
  void touching(const Touch& touch) override { enterZone(touch); }
  void touchEnded(const Touch& touch) override;

 private:
  // --- every frame (player_character.cpp)
  Ref<ItemData> heldItem() const;
  void turnToWay() override;
  void pullToGrid();
  void markNextSpot();
  void showEquipment();
  void camouflage(bool on);
  void sitOnRide();
  void calmDown();
  void watchHarvest();
  void countReload();
  void readPose();
  void feelSpot();
  void showLegs();
  void enterZone(const Touch& touch);

  // --- what it amounts to (player_character_values.cpp)
  void takeFromInventory();
  void cough();
  void getWet();
  float mood() const;  // the factor that happiness gives
  void workOutSpeeds();
  void workOutDamage();
  void workOutDefence();
  void workOutHealth();
  void capNeeds();
  void workOutRealSpeed();

  // --- player_character_attack.cpp
  bool canUseOnRide() const;  // says why not
  Vec3 muzzle(const ItemEquipData& held) const;
  bool aims();
  bool startSwing();
  void rollDoubleAction();
  void throwObject();
  void harvest();
  void burnAround();
  void burn(NPCCharacter& npc, float damage);

  // --- player_character_gathering.cpp
  void act(int actionType);
  Routine faceDelay(float face, float seconds);
  void turnTo(const Object& target, float seconds);
  void face(const Object& target) const;  // at once
  bool isPicking(const Ref<Object>& target) const;
  void reachFor(const Ref<Object>& target, int actionType);

  // --- player_character_farming.cpp and _placing.cpp
  void dig();
  bool deepenHole(Vec3 place, std::string_view tag) const;
  void digForSeed(Vec3 place);
  void digForFinds(Vec3 place);
  void sow();
  void water();
  void showPouring(const ItemEquipData& can) const;
  Ref<Object> heldTemplate() const;
  void placeHeld();
  std::optional<Vec3> payForPlacing(const ItemEquipData& held);

  Routine takeRent();
  Routine sitThenSell();
  Routine sellThenSit();
  void takePlaceAtStall();
  void waitForCustomers();

  bool bringsMaterials_ = false;
  bool doActive = false, rolledWhileWaiting_ = false;
  double atkTimeTmp = 0, lastCombatTmp = 0, timePressTmp = 0, timeTmpAurra = 0;
  float attackDelayTmp = 0, timeReloadTmp = 0, timeShootReload = 0;
  Vec3 latestPosition;
  float updateDelay = 0, timeCounter = 0, soundSickDelay = 0, timeCooldownBackReady = 0, timeObjectHavestTmp = 0;
  bool tired = false, camouflaged_ = false;
  float tmpTired = 0;
  Ref<Object> sellingProps;
  float cooldownSell = 3;
};
