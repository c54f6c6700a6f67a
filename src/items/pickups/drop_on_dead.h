#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/pickups/drop_item.h"
#include "quests/log/quest_marker.h"

class Sprite;

// Throws loot into the world when its owner dies, and can wear the marker of a quest that needs some of it.
class DropOnDead : public Component {
 public:
  bool IsEnable = true;
  std::vector<::DropItem> ItemDrops;
  std::vector<std::string> ItemsDrop;    // their keys
  std::vector<std::string> ActionDrops;  // messages sent at the death
  Ref<Object> Effect;
  float EffectLifeTime = 3, ItemLifeTime = 10;
  bool FarmPet = false;  // the farmer's skill may double what it gives
  bool ForceSaveAfterDead = false, ToPlayer = false, CanDirectlyPick = true;
  Vec2 PopForce{5, 5};
  Vec3 DropOffset{0, 1, 0}, AimOffset{0, 1, 0};
  bool CreateAim = false;
  Ref<Object> OwnerGameObject;
  Ref<Sprite> OwnerRenderer;  // while this isn't drawn, neither is the marker

  void OnDead();
  void IsWontDrop();
  void DropItem();

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  bool isSpent(const ::DropItem& row) const;
  bool doubles() const;
  void throwOut(const ::DropItem& row) const;

  QuestMarker aimMe;
};

// Shows or hides something when its owner dies.
class EnableOnDead : public Component {
 public:
  Ref<Object> Obj;
  bool MustSet = true;

  void OnDead() { Show(Obj, MustSet); }
};

// Shows or hides things of a scene from the first kill of a kind of creature on. With them go the people of
// NPCKeyClear.
class EnableOnDeadKey : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  std::string Key, NPCKeyClear;
  bool Enable = true;
  float ClearDelay = 0;

  void enabled() override;
  void frame() override;

 private:
  void switchTo(bool on);

  bool cleared = false;
  std::optional<bool> told_;  // what the log has heard last
};
