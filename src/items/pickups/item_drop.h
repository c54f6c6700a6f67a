#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/sound/sound.h"
#include "items/definitions/item_types.h"

class CharacterInventory;
class ItemData;

// An item and how many of it: what a building or an upgrade asks for.
struct ItemFree {
  Ref<ItemData> Item;
  int32_t Count = 1;
};

// An item lying in the world. It falls, settles, and flies to the player who touches it.
class ItemDrop : public Component {
 public:
  Ref<Sprite> ItemSprite, GrowSprite;
  int32_t Number = 0;
  Ref<ItemData> Item;
  Ref<Collider> Collidor;
  Ref<Body> RigidBody;
  Ref<Object> FXPicked;    // template, where it reaches the player
  Ref<Object> FXPickable;  // shown while it can be taken
  bool IsPickAble = true;
  Ref<Component> Interactive;
  bool CanSave = true;
  bool IsStored = false;  // it stands in the save's list of what lies in this place
  std::string UID;
  int64_t DropTime = 0;  // game second
  std::string AdditionData;
  Ref<Object> ItemName, itemName;
  std::vector<Sound> HittedSounds;
  float DelayNoCollision = 2;  // seconds at rest before it stops colliding
  float LifeTime = 0;
  float Alpha = 1;
  Ref<Object> PickedFX;  // template, where it was taken
  float PickedTime = 1;
  Ref<Object> PickedLight;
  bool Droping = false;  // touching does not take it, pressing does
  std::string UpgradedData;
  float Data = 0;
  bool picked = false;  // taken, and flying to the player

  void AssignItem(Ref<ItemData> item, int32_t num, const std::string& optionData);
  void Select(Ref<Object> player);
  void SetNoCollision();
  void LieOn(Vec2 ground);  // at once: hundreds that fell together would bring the game to a standstill

  void created() override;
  void enabled() override;
  void frame() override;
  void touchBegan(const Touch& touch) override;
  void touching(const Touch& touch) override;

 private:
  void giveTo(CharacterInventory& bag, int32_t number) const;
  void goInto(CharacterInventory& bag);
  void flyToPlayer();
  void rideOnGround();
  bool isUnderGround() const;
  Routine settle();
  void lieStill();

  Running settling_;
  float stayTime_ = 0, checkTime_ = 0;  // at rest; since the last look at the ground
  float spin_ = 0;
};
