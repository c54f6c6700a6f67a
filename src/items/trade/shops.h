#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/definitions/item_types.h"

class BulkSale;
class CharacterInventory;
class ItemData;
class QuestAdderManager;

// A seller of a few chosen things, which have a window of their own: the hairdresser.
class CharacterSpecificShop : public Component {
 public:
  std::vector<Ref<ItemData>> Items;
  Ref<CharacterInventory> Inventory;  // the seller's
  Ref<Object> FX;                     // template, over the player who has bought
  Vec3 FXOffset;

  void OpenShop();
  void OnPurchased();
};

struct SpecialItem {
  int32_t Day = 0, Month = 0;
  Ref<ItemData> Item;
  int32_t ItemNumber = 0;
};

// Goods that a shop has only in some months of the real year.
class SpecialItemInInventory : public Component {
 public:
  Ref<CharacterInventory> Inventory;
  std::vector<SpecialItem> SpecialItems;

  void started() override;
};

// Buys all that the player has grown and gathered, at once.
class GlobalSell : public Component {
 public:
  float SellPriceMult = 0.9f;

  void SellAllPlant();

 private:
  BulkSale products() const;
  void sellProducts() const;
};

// For developers: fills the shops from a text on the web,  NPCKEY*ITEM|ITEM&NPCKEY*ITEM&
class ShopLoad : public Component {
 public:
  Ref<QuestAdderManager> quest;
  static inline std::string IDget;  // the last shop that announced itself

  void LoadShopID(const std::string& id);
  Routine LoadShop(std::string url);     // those of the scene
  Routine LoadResShop(std::string url);  // the templates
  Routine ClearAllShop();
  static Ref<ItemData> getItemByKey(const std::string& key);
};
