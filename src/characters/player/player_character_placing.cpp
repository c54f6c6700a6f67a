#include <algorithm>
#include <cmath>

#include "characters/player/player_character.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/item_manager.h"
#include "world/building/construction_object.h"
#include "world/placed/object_placed_manager.h"
#include "world/scene/footing.h"

// How the player puts things into the world: where they would go, whether they may, and building them up.

namespace {
// Things that need room between each other.
bool IsCrowded(const std::string& itemKey, Vec3 place) {
  for (const Spacing& rule : Kinds::Get().Spacings)
    if (Ext::Has(rule.Keys, itemKey))
      return std::ranges::any_of(Find::All<ObjectPlaced>(), [&](const Ref<ObjectPlaced>& other) {
        return Ext::Has(rule.Keys, other->ItemKey) && Distance(other->object().Position(), place) < rule.Distance;
      });
  return false;
}

bool sceneAllows(DoActionType doing, const Ref<ItemData>& held) {
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!place) return doing != DoActionType::DigGround;
  switch (doing) {
    case DoActionType::DigGround:
      return place->CanPlant || place->CanDig;
    case DoActionType::Plant:
      return place->CanPlant;
    case DoActionType::Spawner:
      return place->CanSpawn;
    case DoActionType::Building:
      return place->CanBuild;
    case DoActionType::BuildingHome:
      return place->CanBuildHome;
    case DoActionType::Put:
      return place->CanSpawn || (held && !held->CanBuildOverride);
    default:
      return true;
  }
}

bool tellCrowded(const std::string& itemKey, Vec3 place) {
  const bool isCrowded = IsCrowded(itemKey, place);
  if (isCrowded) Notice("Too close next to other", "วางใกล้สิ่งอื่นเกินไป", GameIcon(&GameData::WarningIcon));
  return isCrowded;
}

// How far what is built reaches to each side.
float halfWidth(const Ref<Object>& thing) {
  const Ref<ObjectPlaced> placed = thing ? thing->Get<ObjectPlaced>() : nullptr;
  return placed ? placed->LockedArea : 0;
}

// A house on a slope would hang in the air.
bool isLevel(Vec3 spot, float reach) {
  constexpr float kStep = 0.2f;
  auto height = [&](float aside) { return Facade::GetGroundTouch(spot.xy() + Vec2(aside, 3)).y; };
  return std::abs(height(-reach) - height(0)) < kStep && std::abs(height(reach) - height(0)) < kStep;
}

void tellNoRoom() { Notice("Unable to place at this location.", "ไม่สามารถวางได้ในจุดนี้"); }

Ref<Object> makePlaced(const Ref<Object>& original, Vec3 position, float rotation) {
  const Ref<Object> made = Object::Copy(original, position, rotation);
  if (!made) return {};
  made->SendUpward("OnCreated");
  if (const Ref<ObjectPlaced> placed = made->Get<ObjectPlaced>(); placed && Quorvel.objectManager)
    Quorvel.objectManager->CreateObject(placed, placed->Data);
  return made;
}
}  // namespace

// --- where

TouchGround PlayerCharacter::FindPlacingPosition() const {
  const Vec3 me = object().Position();
  const float step = SnapScale * std::clamp(-object().Scale().x, -1.0f, 1.0f);
  const Vec3 ahead = me + Vec3(step, 0);
  const Ref<ItemData> held = heldItem();
  const bool allowed = sceneAllows(MainUsingType, held);
  if (!allowed || MainUsingType == DoActionType::DigGround)
    return {ahead, {}, allowed && !Water::IsPondAt(ahead) && !Quorvel.IsBeyondTheEnd(me, ahead)};

  const bool overrides = held && held->CanBuildOverride;
  const Vec2 snapped(SnapValue(ahead.x), me.y);
  for (const RayHit& hit : Physics::RayAll(snapped + Vec2(0, 2), {0, -1}, Physics::kEndless, kGround)) {
    const Object& ground = *hit.HitObject;
    const Vec3 spot(hit.Point.x + step, hit.Point.y, me.z);
    if (ground.HasTag("Blocker") || (ground.HasTag("Build") && !overrides)) return {spot, hit.Normal, false};
    if (ground.HasTag("Terrain") && (overrides || !ClosedSomething(snapped, MainUsingType))) {
      const float width = halfWidth(heldTemplate());
      const Vec3 farSide = spot + Vec3(std::copysign(width, step), 0);
      const bool fits = !Quorvel.IsBeyondTheEnd(me, farSide) && isLevel(spot, width / 2);
      return {spot, hit.Normal, MainUsingType == DoActionType::Plant || fits};
    }
  }
  return {ahead, {}, false};
}

bool PlayerCharacter::ClosedSomething(Vec2 pos, DoActionType doingType) {
  if (doingType == DoActionType::DigGround || doingType == DoActionType::Plant || doingType == DoActionType::Put)
    return false;
  const auto top = Physics::Ray(pos + Vec2(0, 30), {0, -1}, 100);
  return top && top->HitObject->HasTag("Build");
}

bool PlayerCharacter::checkObjectAround(Vec3 position, std::string_view tag) const {
  return std::ranges::any_of(Find::Tagged(tag), [&](const Ref<Object>& thing) {
    const Ref<ObjectPlaced> placed = thing->Root()->Get<ObjectPlaced>();
    return Distance(thing->Position(), position) <= (placed ? placed->LockedArea : SnapScale * 0.5f);
  });
}

// --- making it

Ref<Object> PlayerCharacter::spawnObject(Ref<Object> original, Vec3 position, float rotation) {
  if (const auto ground = Facade::FindGround(position.xy() + Vec2(0, 2))) {
    position.y = ground->y;
    if (Quorvel.ShowDebugObj) {
      Log::Info("Spawning Object, Hit Grounded at ", position.y);
      DebugGUI::DrawPoint(position, Colors::Red, 10);
    }
  }
  return makePlaced(original, position, rotation);
}

Ref<Object> PlayerCharacter::spawnDirt(Vec3 position, float rotation) const {
  return makePlaced(DirtHole, position, rotation);
}

void PlayerCharacter::SpawnThing(const std::string& key) {
  const Ref<ItemData> item = Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey(key) : nullptr;
  if (!Inventory || !item) return;
  item->Mod.ApplyIDToObject(item->ItemKey);
  Vec2 above = object().Position().xy() + Vec2(0, 10);
  // It is paid for: where one of its kind stands in the way, it goes behind the player's back.
  for (int steps = 0; steps < 10 && IsCrowded(key, Facade::GetGroundTouch(above)); ++steps)
    above.x += object().Scale().x;
  const TouchGround ground{Facade::GetGroundTouch(above), Facade::GetGroundTouchNormal(above)};
  spawnObject(item->Mod.GetSpawnObject(0), ground.Position, ground.Slope());
}

// --- what is in the hand

Ref<Object> PlayerCharacter::heldTemplate() const {
  const Ref<ItemEquip> hand = Inventory ? Inventory->GetCurrentlyEquip() : nullptr;
  return hand ? hand->GetSpawnObject(0) : nullptr;
}

void PlayerCharacter::placeHeld() {
  // Handing materials to a site is building too, but puts nothing down.
  const Ref<ItemData> held = heldItem();
  if (!held || bringsMaterials_) return;
  if (Inventory->CooldownSpawnThingTmp > 0) return Log::Info("Spawn still <color=red>Cooldown!</color>");
  if (!CanSpawn) return tellNoRoom();
  const TouchGround spot = FindPlacingPosition();
  if (!spot.IsAvairable) return Log::Info("Touch <color=red>Unavairable!</color>");

  PlayOneOf(held->SoundUsed, object().Position());
  const Ref<Object> thing = heldTemplate();
  if (!thing) return;
  if (const Ref<ObjectPlaced> kind = thing->Get<ObjectPlaced>()) {
    if (const Ref<ItemData> source = Quorvel.GetItemByKey(kind->ItemKey))
      PlayOneOf(source->SoundUsed, object().Position());
    if (tellCrowded(kind->ItemKey, spot.Position)) return;
  }
  if (!held->Mod.OverlapSpawn && checkObjectAround(spot.Position, "Build")) return tellNoRoom();

  const std::optional<Vec3> offset = payForPlacing(held->Mod);
  if (!offset || !spawnObject(thing, spot.Position + *offset, spot.Slope())) return;
  Inventory->CooldownSpawnThingTmp = 2;
  Log::Info("Set Spawn <color=yellow>Cooldown</color>");
}

// Gives how far from the spot the thing goes; none when it can't be paid.
std::optional<Vec3> PlayerCharacter::payForPlacing(const ItemEquipData& held) {
  const bool costs = held.Consume && held.ConsumeNum >= 1;
  if (costs && !Inventory->RemoveItemByItemData(held.Consume, held.ConsumeNum)) return std::nullopt;
  if (!costs || !Inventory->EquipMod()) Inventory->OnSpawned();
  return costs ? held.Consume->Mod.Offset : Vec3();
}

// --- a building site

void PlayerCharacter::Building(Ref<Object> go) {
  const Ref<ConstructionObject> site = go ? go->Get<ConstructionObject>() : nullptr;
  if (!site || !IsAlive || IsDisabled || !site->IsCanBuild(Inventory)) return;
  MainUsingType = DoActionType::Building;
  bringsMaterials_ = true;
  act(6);
  site->BuildProcess();
}
