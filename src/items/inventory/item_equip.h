#pragma once
#include <string>
#include <vector>

#include "engine/drawing/light.h"
#include "engine/drawing/sprite.h"
#include "items/definitions/item_types.h"

class BloodOnFace;
class ItemData;

// One equipment slot of a body: hand, head, face, feet, back. It shows the item in it and the glow of its upgrades.
class ItemEquip : public Component {
 public:
  Ref<BloodOnFace> Bloods;
  ::EquipType EquipType = ::EquipType::None;  // what it takes
  ItemStack Collector;                        // none, or a stack without item: empty
  std::vector<Ref<Sprite>> Part;              // what shows the item, filled with its EquipSprites in order
  std::string Key;                            // "second": the other hand
  bool Primary = false;                       // the hand in use
  Ref<Object> Indicator;                      // template, from the item
  Ref<Object> indicator_spawned;
  bool EnableSort = false;
  Ref<Sprite> EquipItem;
  Ref<Sprite> Lighting;
  Paint DarkMaterial = Paint::Normal, LightMaterial = Paint::Add;  // of the glow, for dark and for bright colours
  Color ColorUpgraded{0, 0, 0, 0};
  Ref<Light> ActualLight;
  Ref<Object> FX;  // shown while the item gives light
  bool setColored = false;
  int32_t indexInventory = -1;
  int32_t SortingOrder = 0;
  bool CanBack = true;  // goes behind the body when idle
  std::vector<Picture> DefaultPart;

  Ref<ItemData> Item() const;  // none when empty

  void OnEquiped();
  void OnUnequiped();
  void OnSpawned();
  void SpawnIndicator();
  void OnItemChanged();
  void ToUsing();
  void ToIdle();
  void Restore();
  Ref<Object> GetSpawnObject(int32_t form) const;

  void created() override;
  void enabled() override;
  void disabled() override;
  void frame() override;
  void lateFrame() override;

 private:
  void glow();
  void showWherePlaced();
  bool isTaken(Vec2 place) const;
};
