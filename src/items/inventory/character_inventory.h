#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/light.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "items/definitions/item_collector.h"
#include "items/definitions/item_equip_data.h"
#include "skills/skill_data.h"

class Record;
class PlayerAppearance;
class CharacterSystem;
struct DamagePackage;
class ItemEquip;
class NPCCharacter;
class Particles;
class Chewing;
class Sprite;
struct ItemInNeedChoosed;

// What the things somebody wears add up to. Built anew every frame.
struct EquipmentTotals {
  float SpaceLimited = 100, SpaceUsed = 0;
  float MoveSpeedMultFromItem = 1, ATKSpeedMultFromItem = 1, SickPreventFromItem = 1, InfectedPreventFromItem = 1;
  float DamageAll = 0, DefendAll = 0, FoodCraftSpeed = 0;
  float DamageBackFromItem = 0, NockBackFromItem = 0, MoneyGainAll = 0, LifeSteal = 0;
  float HealthPointRegenAll = 0, EnergyRegenAll = 0, FoodRegenAll = 0;
  float HealthPointRegenPercentAll = 0, EnergyRegenPercentAll = 0, FoodRegenPercentAll = 0;
  float FoodMaxAll = 0, FoodMaxPercentAll = 0;
  float CamoflagAll = 0, IntelligentMultAll = 0, InventoryMissChanceAll = 0, LightVolumeAll = 0;
  int32_t Prenetrade = 0, Option = 0;
  // of the held item
  DoActionType EquipDoActionType = DoActionType::MeleeAttack;
  int32_t EquipActionType = -1, EquipStandType = 0, EquipNum = 0, AmmoNow = 0;
  Vec2 EquipMeleeSize;
};

// What holds items: the player, people, chests, shops. It keeps the stacks and the money, knows what its owner wears
// and what that adds up to, and trades with the inventory on the other side.
//
// Its sources: _stacks (add, remove, find), _equipment, _totals, _trade, _use, _save and _upkeep.
class CharacterInventory : public Component, public EquipmentTotals {
 public:
  // --- set in scenes and templates
  std::string OwnerNameText, OwnerNameTextEng;
  Ref<PlayerAppearance> Appearance;
  Ref<Object> AlienRing, AlienRingParent;
  Vec3 AlienRingOffset{-0.2f, 0, 0};
  Ref<Particles> Buff_MoveSpeedFX, Buff_AttackSpeedFX, Buff_DamageFX, Buff_DefendFX, Skill_MoveSpeed;
  bool ForceSave = false;
  Ref<Object> BerserkerEyes;
  bool IsGlobal = false;  // every character of the save shares its items
  Ref<Sprite> HairObj;
  std::string KeySuffix;
  bool SelfSave = false;
  bool IsRestored = false;  // its saved content has been read; until then it must not be saved
  int32_t Money = 0;
  float SpaceLimitBase = 100;
  float DurableIncreasedMult = 0;  // share of the time that does not age what lies here
  std::vector<ItemStack> Items;
  std::vector<Ref<ItemData>> BannedItems;
  std::vector<ItemStack> StarterItem;
  bool AddStartItem = true;
  std::vector<Ref<ItemEquip>> ItemEquipment;
  float PriceMult = 1, PriceSellMult = 0.5f;  // on what it sells, and on what it buys
  int32_t LimitedSell = 0;                    // most pieces a purchase; 0: any number
  float AttackSpeedDefault = 1, MoveSpeedDefault = 2;
  bool ShowAction = false;  // what comes in rises as text above the owner
  bool UpdateEnabled = true;
  Ref<Object> ShieldFX;
  std::vector<Sound> ShieldSFX;
  Ref<Object> WaterDipVFX;
  Vec3 WaterDipOffset;
  float WaterDipRate = 0.5f;
  float timeUpdateDelayMax = 2;
  Ref<Light> DamageAuraEffect;
  Ref<Chewing> MouthForChew;

  // --- its owner and its partner
  Ref<CharacterSystem> character;  // none for chests
  Ref<Object> InventoryPeer;       // the other side of a trade

  // --- the rest of the totals
  const ItemEquipData* EquipMod() const;  // of the held item; none with empty hands
  float FullSpaceLimited = 0;
  float BlockRateAll = 0, BlockRateAdditive = 0;
  // added by timed buffs
  float MoveSpeedAdditive = 0, AttackSpeedAdditive = 0, SickPreventAdditive = 0, InfectPreventAdditive = 0;
  float DamageAdditive = 0, DefendAdditive = 0;

  // --- skills
  std::vector<SkilledBuff> Buff;
  SkilledValuesData SkilledValue;         // sum of the passive skills held
  SkilledValuesData SkilledBuffTmpValue;  // sum of the running buffs
  float ReloadReduced = 0, ReloadMult = 1;

  // --- running state
  int32_t updateCount = 0;  // grows with every change that screens show
  int32_t lastestUpdateCount = 0;
  float CooldownSpawnThingTmp = 0;  // until a trap that was taken up may stand again
  ItemStack RecentlyItem;           // the weapon held before
  std::string RecentlyItemKey, startUseItemKey;
  float newSpawnCountDown = 0, waterDipTimeTmp = 0, timePerSecCount = 0;
  double timeTmp = 0, timeDelayErrorTmp = 0;  // of the last regeneration, and of the last error sound
  float TimeRegenDelay = 0;
  float hpRegenTmp = 0, energyRegenTmp = 0, foodRegenTmp = 0;
  int32_t showIndex = 0;
  bool achSetted = false;

  // --- adding. Whether there is room is the caller's question: AddItemByItemDataTest.
  bool AddItemByItemData(Ref<ItemData> item, int32_t num, const std::string& additionData = "",
                         const ItemStack& oldCollector = {}, bool textAction = true);
  bool AddItemByItemDataWithUpgraded(Ref<ItemData> item, int32_t num, const std::string& additionData,
                                     const std::string& upgradedData, float data, bool textAction);
  void ApplyStarterItem();
  static bool ApplyHairCut(int32_t index);  // false: the player has this hair already

  // --- removing
  bool RemoveItem(const ItemStack& collector, int32_t num);
  bool RemoveQuietly(const ItemStack& collector, int32_t num) { return take(collector, num) > 0; }  // tells nobody
  bool RemoveItemByItemData(Ref<ItemData> itemData, int32_t num);
  void RemoveItemByItemKey(const std::string& key, int32_t num);
  bool RemoveItemData(Ref<ItemData> itemData, int32_t num);
  void Clear();
  void PopOutAllItem();
  void OnDestroyed() { PopOutAllItem(); }

  // --- counting and finding
  int32_t GetItemNumber(Ref<ItemData> item) const;  // of its first stack
  int32_t GetItemNumber(const std::string& itemKey) const;
  bool CheckItemNumber(Ref<ItemData> item, int32_t num) const;
  bool CheckItemNumber(const std::string& itemKey, int32_t num) const;  // one stack has them all
  ItemStack GetCollector(const std::string& key) const;
  ItemStack GetBest(const std::string& key) const;  // forged the most
  ItemStack GetSkillCollector(const std::string& key) const { return GetCollector(key); }
  Ref<ItemData> GetItemData(const std::string& key) const;
  bool IsSameGroup(const std::string& key) const { return GetCollector(key) != nullptr; }
  bool IsHasItem(const std::string& key) const;
  ItemStack GetItemSlot(Ref<ItemData> item) const;
  void GetItemSlot(Ref<ItemData> item, int32_t need, ItemInNeedChoosed& itemNeed) const;
  bool IsFreeSpace(Ref<ItemData> item, int32_t num) const;
  int32_t RoomFor(const ItemData& item) const;  // how many more fit; things without weight always do
  float GetSpaceUsing() const;                  // without what is worn
  bool IsItemBanned(const std::string& key) const;
  bool IsBanned(const std::string& itemKey) const { return IsItemBanned(itemKey); }
  void ClearBannedItems();
  void ApplyUID(const std::string& uid);
  void PermaDeathing(const std::string& uid);
  const std::string& OwnerName() const;  // in the player's language

  // --- equipment
  void EquipItem(const ItemStack& itemcollector, bool saveRecently);
  void PlayEquipItemSound(const ItemData& item);
  void UnEquipItem(const ItemStack& item);
  void UnEquipItem(const std::string& itemKey);
  void UnEquipAll();
  void ReEquipItem();
  void OnEquiped();
  void OnSpawned();
  void ToUsing();
  void ToIdle();
  void HideWeapon();
  void ShowWeapon();
  bool IsEquiped(Ref<ItemData> item) const;
  bool IsEquiped(const std::string& itemKey) const;
  bool Wears(const ItemStack& stack) const { return bool(slotHolding(stack)); }  // that very piece
  bool WoreLast(const ItemStack& stack) const;  // or took it off, and nothing has taken its place
  bool IsDataEffectPassed(int32_t dataEffect) const;
  Ref<ItemEquip> GetPrimaryEquip() const;
  Ref<ItemEquip> GetCurrentlyEquip() const { return GetPrimaryEquip(); }
  Ref<ItemData> GetCarryItem() const;
  ItemStack GetPrimaryEquipCollector() const;
  Ref<ItemEquip> GetSecondaryEquip() const;
  Ref<ItemEquip> GetItemEquipByType(EquipType type) const;
  Ref<ItemEquip> GetItemEquip(const std::string& key) const;  // the slot of that name
  Ref<Object> FindSpawnObject(const std::string& key) const;
  void SaveRecently(const std::string& itemKey);
  void UseRecently();
  void UseIfBetter(const ItemStack& candidate);  // what just came in, as the player's setting says
  void UpdateEquip();
  bool IsBlocking();
  void Blocking();

  // --- money and trade
  bool CanPay(float price) const;
  bool AddMoney(int32_t money);
  void Pay(int32_t price);
  static void PlaySoundPay(Ref<CharacterInventory> target);
  bool Buy(Ref<CharacterInventory> receiver, Ref<ItemData> item, int32_t num);  // from this inventory
  bool Buy(Ref<ItemData> item, int32_t num);                                    // for its peer
  bool AddItemByItemDataTest(Ref<ItemData> item, int32_t num, bool buy);
  void ShowCannotBuyText(Ref<ItemData> item, bool tooHeavy);
  void ShowCannotBuyTextAny(Ref<ItemData> item);
  bool Sell(Ref<CharacterInventory> receiver, const ItemStack& collector, int32_t num);
  bool Sell(const ItemStack& collector, int32_t num);
  bool TransferItem(const ItemStack& collector, int32_t num);
  bool MoveItem(const ItemStack& collector);
  bool MoveItem(const ItemStack& collector, int32_t num);
  bool DropItem(const ItemStack& collector, int32_t num);
  bool DropItem(Ref<ItemData> item, int32_t num);
  static Ref<Object> CreatureOf(const ItemData& item);  // the template of what a creature's or a vehicle's item brings
  void SpawnNPC(Ref<Object> npc, int32_t num);
  void SpawnNPC(Ref<Object> npc, int32_t num, Vec3 position, bool closeHUD);

  // --- using
  void EatItem(const ItemStack& itemcollector);
  void UseBuff(Ref<ItemData> item);
  void DropAfterUse(Ref<ItemData> item);
  bool GetUsePrimaryEquip(float use);
  bool FillUsePrimaryEquip();
  float GetDataUsedPrimary() const;
  void DrainHanddleTool(float drain);
  void Reloaded();
  bool UseAmmo(float use);
  void PopClip();
  bool UseSkill(const std::string& key);
  bool IsSkillReady(const std::string& key) const;
  bool IsSkillAvariable(const std::string& key) const;
  void SetCooldown(const std::string& key);
  void OpenGift(const ItemStack& item);
  static bool EatPill();  // the next sleep leads into space
  void PillBeforeSpace();
  void ToSpace();
  void ShowCannotUseText(Ref<ItemData> item);

  // --- saving
  std::string GetDataText() const;
  void ApplyDataText(const std::string& datatext);
  std::string GetEquipDataText() const;
  void ApplyEquipDataText(const std::string& datatext) { LoadEnquip(datatext); }
  void LoadEnquip(const std::string& datatext);

  // --- upkeep
  void OnHit(DamagePackage& dm);
  void PerfectionCheck();

  // --- spare: nobody calls these yet
  static ItemStack GetItemCollector(int32_t slotID);  // of the played character
  std::vector<ItemStack> GetBrokenItem() const;
  Ref<ItemData> GetSkillData(const std::string& key) const { return GetItemData(key); }
  void WillDropNotEquipped();
  bool HasChanged();
  void EquipItemData(Ref<ItemData> itemData);  // only for the eye
  void EquippedCheck();
  bool IsEquipped(const std::string& key) const { return IsEquiped(key); }
  Ref<ItemEquip> GetEquipByKey(const std::string& key) const;
  const ItemEquipData* GetItemEquipData(EquipType type) const;
  void DrainDefendEquip(float drain);
  bool AddItemByItemDataOnLoad(Ref<ItemData> item, int32_t num, int32_t ammo, float data,
                               const std::string& additionData, float cooldown, float cooldownMax,
                               const std::string& dataUpgrade);  // without a word

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;

 private:
  // What new pieces bring with them.
  struct Arriving {
    std::string AdditionData, DataUpgrade;
    float Ammo = 0, CooldownInUse = 0, CooldownInUseMax = 1;
    std::optional<float> Data;
    bool JustCollected = true;   // its time here begins now
    bool RenewsPresent = false;  // a stack that is there already takes over colour and level
  };

  // --- the ways in and out that all others use
  ItemStack store(Ref<ItemData> item, int32_t num, const Arriving& arriving);  // the stack that took them
  int32_t take(const ItemStack& collector, int32_t num);                       // how many there were
  void unload(ItemCollector& gun);
  std::vector<ItemStack> leastMissed(const std::string& key) const;
  ItemStack firstWith(Ref<ItemData> item) const;  // that very definition
  bool isPlayers() const;
  void announceArrival(Ref<ItemData> item, int32_t num, bool textAction);
  void wearHair(Ref<ItemData> item);

  // --- saving
  ItemStack readRecord(const Record& record);
  ItemStack restore(Ref<ItemData> item, int32_t num, Arriving arriving);
  std::vector<ItemStack> restored_;  // by the place of their record; what is worn is told by these places

  // --- equipment
  void wear(const ItemStack& stack);
  Ref<ItemEquip> slotFor(EquipType type) const;
  Ref<ItemEquip> slotHolding(const ItemStack& collector) const;
  ItemStack heldStack() const;
  void dress(ItemEquip& slot, const ItemData& item);
  void undress(ItemEquip& slot);
  void flashFood(const ItemData& food);
  Routine askToEquip(ItemStack candidate);
  Routine rememberWeapon();

  // --- totals
  void numberStacks();
  void showHair();
  void showOwnHair();
  void addWorn(ItemEquip& slot, bool& ring, float& carry);
  void addSkillsToHeld();
  void hideInTheWild();
  void addSpeeds();
  void regenerateByEquipment();
  void spawnWater();
  void dipWater();

  // --- trade
  static bool wearsHair(const ItemData& hair);
  bool deliver(Ref<CharacterInventory> receiver, Ref<ItemData> item, int32_t count);
  static void closeDeal(const ItemData& item);
  bool actualSell(Ref<CharacterInventory> receiver, const ItemStack& collector, int32_t num);
  static bool releaseHorse(Ref<ItemData> item);
  void spawnNPCs(Ref<Object> npc, int32_t num, std::optional<Vec3> position, bool closeHUD);
  static void settle(NPCCharacter& npc);
  Vec3 posTouchedWall() const;
  void earn(int32_t money, std::string_view stackId, std::string text = "");

  // --- upkeep
  void placeRing();
  void shineAura();
  void runCooldowns();
  void updateBlocking();
  void praiseRiches();
  void ageBuffs();
  void sumPassiveSkills();
  void regenerate();
  void showGain(float points, Color color, bool aside);
  bool hasRoomFor(regenType kind) const;

  struct Regeneration {
    float Health = 0, Energy = 0, Food = 0, Infected = 0;
  };
  Regeneration regeneration_;  // of the passive skills, a second
};
