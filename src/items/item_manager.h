#pragma once
#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class ItemData;
class ItemDrop;
class ObjectPlaced;

// A month in which festival goods cost double.
struct TraditionMultPrice {
  int32_t Month = 0;
  float MultPrice = 0;
};

// One item that the table on the web knows.
struct CheckerStruct {
  std::string ItemKey;
};

// The registry of all items. It finds them by key, and puts them into the world: as pickups, or placed.
class ItemManager : public Component {
 public:
  static constexpr float kUntilPickedUp = 1e7f;  // seconds: for what must not be lost

  Ref<Object> ItemPrefab;            // template of every pickup
  std::vector<Ref<ItemData>> Items;  // all definitions; when empty, every template under "Items" in their order
  std::vector<TraditionMultPrice> MultPrices;
  std::vector<std::string> SaveItemKeyForOneDrop;  // what drops once in a life and has dropped
  std::vector<Sound> UsingSounds, AttechSounds;

  Ref<ItemData> GetItemDataByItemKey(const std::string& itemKey) const;  // spaces in the key don't count
  Ref<ItemData> GetItemByKeyOrName(const std::string& key) const;        // Thai names too
  bool IsHasItem(const std::string& key) const;                          // the player holds it
  bool Carrying(Ref<ItemData> item) const { return item && std::ranges::find(Items, item) != Items.end(); }
  const std::vector<Sound>& GetUsingSounds() const { return UsingSounds; }
  const std::vector<Sound>& GetAttechSounds() const { return AttechSounds; }

  Ref<ItemDrop> DropItem(Ref<ItemData> item, int32_t num, Vec3 position, bool pop, bool genuid, float lifetime,
                         const std::string& additionData, Vec2 forceAdd, bool isDroping, bool toPlayer);
  Ref<ItemDrop> DropItem(const std::string& itemKey, int32_t num, Vec3 position, bool pop, bool genuid, float lifetime,
                         const std::string& additionData, bool withcollidor = false);
  // The same, keeping upgrade colour and level.
  Ref<ItemDrop> DropItemWithUpgradedData(const std::string& itemKey, int32_t num, Vec3 position, bool pop, bool genuid,
                                         float lifetime, const std::string& additionData,
                                         const std::string& upgradedData, float data, bool withcollidor = false);
  Ref<ItemDrop> dropItemByUpgradedData(Ref<ItemData> item, int32_t num, bool pop, bool genuid,
                                       const std::string& additionData, const std::string& upgradedData, bool isDroping,
                                       Vec3 position, float lifetime, float data, Vec2 forceAdd, bool toPlayer);

  // Builds what a form of an item stands for: a placed thing of a scene.
  Ref<ObjectPlaced> SpawnObjectPlaced(const std::string& itemKey, const std::string& key, Vec3 position, float rotation,
                                      const std::string& data, int32_t form, int64_t timespawned);

  void SaveItemOnceDrop() const;
  void LoadItemOnceDrop();

  // --- for developers: a table of items on the web (item_table.cpp)
  void LoadItemAll();
  void LoadAllData() { LoadItemAll(); }
  Routine RequestItem(std::string url);
  Routine CheckData(std::string url);
  std::string UploadItem(int32_t start, int32_t stop) const;
  static std::string convertText(const std::string& text);

  void created() override;
  void frame() override;

 private:
  void buildIndex() const;
  Ref<ItemData> find(const std::string& key) const;
  Ref<ItemData> known(const std::string& itemKey) const;  // an unknown key is told in the log
  static std::string tableUrl();
  void applyTable(const std::string& table);
  static Vec2 towardPlayer(Vec3 from);
  static void throwUp(Object& drop, Vec2 force);
  static void layOnGround(Object& drop);

  mutable std::unordered_map<std::string, Ref<ItemData>> byKey_, byName_;
  mutable size_t indexed_ = 0;
};
