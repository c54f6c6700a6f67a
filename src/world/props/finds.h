#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "items/pickups/drop_item.h"

class Body;
class InteractiveTrigger;

// What lies about for the taking.

// In the last month of the year a box may lie on the path. Any blow opens it.
class GiftBox : public Component {
 public:
  std::vector<Sound> SoundFx;
  Ref<Object> Box;
  int show = 1;  // 1: it lies here this time
  std::vector<Ref<ItemData>> ItemsCanDrop;
  std::vector<DropItem> BonusItems;  // the first that wins takes the place of the usual gift

  void ShowBox();
  void Break();
  void ApplyDamage();
  void OnHit() { Break(); }  // its box

  void started() override;
};

// A chest that jumps open and throws its things to the player.
class FreeChest : public Component {
 public:
  Ref<InteractiveTrigger> Triiger;
  Ref<Object> CloseChest, OpenChest;  // its two looks
  bool IsOpenned = false;
  Sound OpenSound;
  std::vector<Sound> RemoveSounds;
  Ref<Body> Rig;
  Ref<Object> PickFX, RemoveFX;  // templates
  std::vector<DropItem> Items;
  Vec3 DropOffset;

  void OpenChestBox();
  void OnDestroying();

  void frame() override;

 private:
  void throwOut(const DropItem& row) const;
};

// Strews things to both sides of its object, as far as its x scale tells.
class RandomDrop : public Component {
 public:
  std::vector<std::string> ItemDropKey;
  bool Pop = false;
  int Num = 0;
  float LifeTime = 100;

  void drop();
  void started() override;
};
