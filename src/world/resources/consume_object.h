#pragma once
#include <string>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "items/pickups/drop_item.h"
#include "quests/log/quest_marker.h"

class CharacterSystem;

// Food that lies in the world, mostly what is left of a creature: animals eat it away, and a companion with a knife
// cuts it up once.
class ConsumeObject : public Component {
 public:
  float Resource = 100, ConsumeRate = 1;
  bool IsInfinity = false, DestroyWhenEmpty = true;
  std::string DestroyFunction = "Dead";

  std::vector<DropItem> Items;
  std::vector<std::string> ItemsDrop;  // their keys
  float ItemDropLifeTime = 60, DropSize = 0;
  Vec2 PopForce{5, 5};
  std::vector<Sound> PickedSound;

  Color BloodColor{1, 0, 0};
  bool IsBlood = true;
  Ref<Object> Effect;  // what it leaves...
  float LifeTime = 3;  // ... for so long

  Vec3 AimOffset{0, 1.5f, 0};
  Ref<Object> OwnerGameObject;
  bool NPCChoosed = false;  // somebody is on the way to it
  Ref<CharacterSystem> ComsumeCharacter;

  void Consuming(Ref<Object> consumer);
  void Havesting(Ref<Object> consumer);
  void ApplyBloodColor(Color bloodColor) { BloodColor = bloodColor; }
  bool IsCutUp() const { return havesting; }

  void enabled() override;
  void frame() override;
  void destroyed() override;

 private:
  void splash(const Ref<Object>& consumer);
  void drop(const DropItem& row) const;
  bool takeShare();  // true: nothing is left

  QuestMarker aimMe;
  float npcChoosedTimeTmp = 0;
  bool havesting = false;
};
