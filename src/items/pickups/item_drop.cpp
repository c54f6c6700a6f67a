#include "items/pickups/item_drop.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "quests/achievements/achievement_system.h"

RECORD(ItemFree) { FIELDS(Item, Count) }
DESCRIBE(ItemDrop, Component) {
  FIELDS(ItemSprite, GrowSprite, Number, Item, Collidor, RigidBody, FXPicked, FXPickable, IsPickAble, Interactive,
         CanSave, ItemName, itemName, HittedSounds, DelayNoCollision, LifeTime, PickedFX, PickedTime, PickedLight,
         Droping)
  METHODS(Select, SetNoCollision)
}

namespace {
constexpr float kFlySpeed = 20, kReached = 1.5f;
constexpr float kLeftovers = 60;  // seconds until what was taken is gone for certain
}  // namespace

void ItemDrop::created() {
  if (Quorvel.timer) DropTime = Quorvel.timer->GameTime;
}

void ItemDrop::enabled() { Alpha = 1; }

void ItemDrop::AssignItem(Ref<ItemData> item, int32_t num, const std::string& optionData) {
  if (!item || !Quorvel.itemManager) return;
  AdditionData = optionData;
  Item = Quorvel.itemManager->GetItemDataByItemKey(item->ItemKey);
  if (!Item) return;
  Number = num;
  if (ItemSprite) ItemSprite->Image = Item->Icon;
  picked = false;
}

// --- taking it

void ItemDrop::touchBegan(const Touch& touch) {
  if (!touch.IsTrigger && touch.OtherObject && touch.OtherObject->Layer() == kGroundLayer) SetNoCollision();
  if (!Droping && Quorvel.AutoPicking && touch.OtherObject && touch.OtherObject->HasTag("Player")) {
    if (Quorvel.HUD && Quorvel.HUD->IsDialogOpenned()) return;
    if (Ref<PlayerCharacter> player = Quorvel.Player()) Select(player->object());
  }
  PlayOneOf(HittedSounds, object().Position(), 1, 20);
}

void ItemDrop::Select(Ref<Object> player) {
  if (!IsPickAble || !player || picked) return;
  if (Ref<PlayerCharacter> character = player->Get<PlayerCharacter>(); character && !character->IsAlive) {
    Log::Info("You dead cannot pick");
    return;
  }
  if (Ref<CharacterInventory> own = Played::Inventory(); own && own->FullSpaceLimited > 100)
    Achieve("ACHIEVEMENT_1_17");
  if (Ref<CharacterInventory> bag = player->Get<CharacterInventory>()) {
    const int32_t fitting = Item ? bag->RoomFor(*Item) : 0;
    if (fitting > 0 && fitting < Number) {  // the rest stays there
      giveTo(*bag, fitting);
      Number -= fitting;
    } else if (bag->AddItemByItemDataTest(Item, Number, false)) {
      goInto(*bag);
    }
  }
  object().Root()->SendUpward("Havest");
}

void ItemDrop::giveTo(CharacterInventory& bag, int32_t number) const {
  if (UpgradedData.empty())
    bag.AddItemByItemData(Item, number, AdditionData);
  else
    bag.AddItemByItemDataWithUpgraded(Item, number, AdditionData, UpgradedData, Data, true);
}

void ItemDrop::goInto(CharacterInventory& bag) {
  Show(PickedLight, false);
  SpawnEffect(PickedFX, object().Position(), PickedTime);
  giveTo(bag, Number);
  if (Quorvel.HasHaptic) Quorvel.Haptic();
  picked = true;
  if (Collidor) Collidor->SetEnabled(false);
  object().Destroy(kLeftovers);
}

// --- lying and flying

void ItemDrop::frame() {
  Show(FXPickable, IsPickAble);
  if (picked) return flyToPlayer();
  constexpr float kStill = 0.05f;  // a heap never lies quite still, and has to sink to the ground piece by piece
  const bool rests = RigidBody && RigidBody->Velocity().Length() < kStill;
  if (RigidBody && RigidBody->Kind != BodyKind::Kinematic) stayTime_ = rests ? stayTime_ + Clock::FrameTime() : 0;
  if (rests && Quorvel.SceneConfig && Quorvel.SceneConfig->IsParrentItemToGround) rideOnGround();
  checkTime_ += Clock::FrameTime();
  if (checkTime_ >= 1) {
    checkTime_ = 0;
    if (isUnderGround()) object().Destroy();
  }
}

// Ground that moves takes along what lies on it.
void ItemDrop::rideOnGround() {
  const auto ground = Physics::Ray(object().Position().xy(), {0, -1}, 1, kGround);
  if (ground && object().Parent() != ground->HitObject) object().SetParent(ground->HitObject);
}

bool ItemDrop::isUnderGround() const {
  const std::vector<Ref<Collider>> around = Physics::At(object().Position().xy() + Vec2(0, 0.1f), kGround);
  return std::ranges::any_of(around, [](const Ref<Collider>& ground) { return !ground->object().HasTag("Blocker"); });
}

void ItemDrop::flyToPlayer() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return object().Destroy();
  const Vec3 goal = player->object().Position() + Vec3(0, 1);
  const Vec3 way = goal - object().Position();
  const float step = std::min(way.Length(), kFlySpeed * Clock::FrameTime());
  object().SetPosition(object().Position() + way.Normalized() * step);
  object().SetRotation(object().Rotation() + ++spin_);
  Alpha = std::clamp(Alpha - Clock::FrameTime(), 0.0f, 1.0f);
  for (const Ref<Sprite>& sprite : {ItemSprite, GrowSprite})
    if (sprite) sprite->Tint.a = Alpha;
  if (Distance(goal, object().Position()) > kReached) return;
  SpawnEffect(FXPicked, object().Position(), 5);
  object().Destroy();
}

// --- settling: once it lies still, it stops colliding and can only be taken

void ItemDrop::SetNoCollision() {
  if (settling_.IsRunning()) return;
  settling_ = Run(settle());
}

Routine ItemDrop::settle() {
  co_await Until([this] { return stayTime_ > DelayNoCollision; });
  lieStill();
}

// Whoever walks through things doesn't shove them along.
void ItemDrop::touching(const Touch& touch) {
  constexpr float kOnGround = 0.4f;
  if (touch.IsTrigger || !touch.OtherObject || !touch.OtherObject->HasTag("Player")) return;
  if (Physics::Ray(object().Position().xy(), {0, -1}, kOnGround, kGround)) lieStill();
}

void ItemDrop::LieOn(Vec2 ground) {
  constexpr float kRadius = 0.28f;  // so high it comes to rest
  object().SetPosition(ground + Vec2(0, kRadius));
  lieStill();
}

void ItemDrop::lieStill() {
  if (RigidBody) {
    RigidBody->SetVelocity({});
    RigidBody->SetAngularVelocity(0);
    RigidBody->SetGravityScale(0);
    RigidBody->SetFixedRotation(true);
    RigidBody->SetKind(BodyKind::Kinematic);
  }
  if (Collidor) Collidor->IsTrigger = true;
}
