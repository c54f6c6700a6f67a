#pragma once
#include <optional>
#include <string>

#include "engine/base/color.h"
#include "engine/data/value.h"
#include "items/definitions/item_types.h"

class CharacterInventory;
class ItemData;

// One stack of items: how many, and what tells them from others of their kind.
class ItemCollector {
 public:
  Ref<CharacterInventory> Inventory;
  Ref<ItemData> Item;
  int32_t Num = 0;
  int32_t SlotID = -1;      // place in its inventory's list
  float Data = 0;           // use meter, or upgrade level
  std::string DataUpgrade;  // upgrade colour, "RRGGBB$"
  float Ammo = 0;           // rounds loaded
  float ReloadTime = 0;
  bool IsVisible = true;                       // in lists; worn stacks are not
  int64_t CollectedTime = 0, CreatedTime = 0;  // game seconds
  float FreezeMult = 0;                        // share of the time held that does not age it
  float Durability = 1;
  bool Used = false;  // worn when it was handed over, or taken off last of its kind
  float CooldownInUse = 0, CooldownInUseMax = 0;
  bool Notification = false;
  // of a skill item
  float ActiveAlpha = 0;
  bool ReadyToActive = false;

  ItemCollector();
  ItemCollector(Ref<ItemData> item, const std::string& additionData, float coolDownInUse, float coolDownInUseMax,
                bool justCollected);

  // What travels with a stack, as text: created # collected # durability # data. The transfer form keeps what did not
  // count toward the age uncounted in the next inventory.
  std::string AdditionData() const;
  std::string AdditionDataTransfer() const;
  int64_t CreateTimeSum() const;

  std::optional<Color> UpgradeColor() const;  // none: never coloured

  bool IsSameGroup(const std::string& additionData) const;  // its inventory holds a stack of this key
  void DrainDurability(float drain);                        // negative wears
  float GetDurability() const;                              // share
  bool IsMaximumData() const;
  bool AddData(float amount);  // false: it was full
  bool fillData();
  bool GetUse(float use);  // spends of the meter; false: too little

  bool IsForged() const;  // better than others of its kind
  float Rounds() const;   // that can be shot now; what is its own ammunition is never loaded

  std::optional<int32_t> GetPrice(DetailType type) const;
  int32_t GetBuyPrice() const;
  int32_t GetSellPrice(bool needPeer) const;  // false: as if the player bought it
  int32_t GetSellPriceNumber(float sellMult) const;
};

// In data a stack of one may be just the path of its item.
template <>
struct ValueOf<ItemCollector> {
  static void read(ItemCollector& stack, const Data& data, Reading& reading);
};
