#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "quests/log/quest_marker.h"

class InteractiveTrigger;
class ItemData;
class PlayerCharacter;
struct SkilledValuesData;

// A place at the water's edge. A press casts the line; the fish tires by itself, and faster with every pull, until it
// is landed. What it turns out to be comes from the place's table and the angler's skills.
class FishingAreaActive : public Component {
 public:
  std::vector<Ref<ItemData>> Fishs;  // junk too; what stands there twice comes twice as often
  Ref<Object> HookedPoint;           // in the water
  int Direction = 0;
  float Distance = 3;  // who walks farther off loses the fish
  bool isFightingFish = false;
  float fishPower = 0, fishPowerMax = 10;  // how far the fight has come, and this fish's strength
  float fishPowerCountMax = 0;             // that of the strongest: what fishPowerMax was at the start
  int fishCount = 0;                       // caught during this visit
  Ref<InteractiveTrigger> Trigger;
  std::vector<Sound> FishingSound, HookSound, CompleteSound;
  Vec3 AimOffset;
  Ref<Object> OwnerGameObject;

  void Fishing();
  void Hooking();
  void FishingCompleted();
  void Cancel();

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  void markForQuests();
  void fight(float away);
  void offerCast();
  Ref<ItemData> drawCatch(const SkilledValuesData& skills) const;
  void count(const ItemData& caught);
  static void reward(PlayerCharacter& angler, int price);

  std::vector<std::string> items_;  // the keys of the table
  QuestMarker aimMe;
  float castLeft_ = 0;  // seconds in which no other cast is offered
};
