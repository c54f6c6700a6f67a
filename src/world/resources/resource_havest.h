#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"
#include "quests/log/quest_marker.h"

class InteractiveTrigger;
class ItemData;
class SpritePreload;

// Something wild that is picked by hand: a bush, a nest, mushrooms. It holds a few pickings and grows back when it is
// empty; some kinds are raw at first, and give something else then.
class ResourceHavest : public Component {
 public:
  // --- what it gives
  int32_t Resource = 3, ResourceMax = 3;
  int32_t ConsumeRate = 1;                       // taken and given by one picking
  std::vector<Ref<ItemData>> Item, ItemRaw;      // one of them, by chance
  std::vector<std::string> ItemsDrop;            // the keys of both
  std::string ReceiverCallback = "ReceiveFood";  // hands it to the picker; "": it can't be picked
  bool ItemPop = false;                          // it drops instead
  Vec2 ForcePop;
  Ref<Object> DropPoint;
  float ItemDropLifeTime = 60;
  bool IsInfinity = false, IsNPCCanPick = true;
  bool AutomaticPickAll = false;  // once begun, the player picks it bare
  bool picked = false;            // ... and is at it
  std::string NPCKey;             // what quests count when it is picked bare

  // --- growing, in game seconds
  float ReGrowTime = 300, RawTimeMax = 1000;
  int64_t timeTmp = 0, rawTimeTmp = 0;  // of the last picking, and since when it ripens
  bool IsRawTime = false;               // it has a raw stage
  bool IsRaw = true;

  // --- how it looks
  Ref<Object> PickedObj, NoteObject;                                // shown while any is left
  std::vector<Ref<Object>> PickedPart, PickedPartRaw, WaitingPart;  // one for each that is left
  Ref<SpritePreload> PreloadSprite1, PreloadSprite2;                // gauges: growing back, ripening
  Ref<InteractiveTrigger> Trigger;
  Picture RawIcon, NormalIcon;
  std::vector<Sound> PickedSound;
  Vec3 AimOffset{0, 2, 0};
  Ref<Object> OwnerGameObject;

  bool IsRawNow() const { return IsRaw && IsRawTime; }
  bool IsForCompanions() const;  // what they pick goes into the player's bag
  void Havesting(Ref<Object> consumer);
  void AIHavesting(Ref<Object> consumer);
  void NotPick();
  void Picked();
  void Visible(float count);
  void ApplyData(const std::string& data);
  void PrepareData();

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  void showState();
  void growBack();
  void goOnPicking();
  void ripen();
  void turnPicker(Object& consumer) const;
  bool beginPicking(const Ref<Object>& consumer);
  bool give(const Ref<ItemData>& item, Object& consumer);  // false: there is no room for it, so it stays

  QuestMarker aimMe;
  Ref<Object> consumerObject_;
  float timeTmpPicked_ = 0;
};
