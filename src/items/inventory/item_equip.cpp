#include "items/inventory/item_equip.h"

#include <algorithm>

#include "characters/damage/damage_package.h"
#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/physics/physics.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_collector.h"
#include "items/definitions/item_data.h"
#include "world/building/object_trap.h"

DESCRIBE(ItemEquip, Component) {
  FIELDS(Bloods, EquipType, Part, Key, Primary, EnableSort, EquipItem, Lighting, DarkMaterial, LightMaterial,
         ActualLight, FX, SortingOrder, CanBack)
  METHODS(OnEquiped, OnUnequiped, OnSpawned, SpawnIndicator, OnItemChanged, ToUsing, ToIdle, Restore)
  ORDER(10)  // after the inventory has dressed its owner
}

namespace {
constexpr int kBehindTheBody = -10;
constexpr Color kUnread{0, 0, 0, 1};
}  // namespace

Ref<ItemData> ItemEquip::Item() const { return Collector ? Collector->Item : nullptr; }

// --- told by the inventory

void ItemEquip::OnEquiped() {
  OnItemChanged();
  SpawnIndicator();
}
void ItemEquip::OnItemChanged() { ColorUpgraded = kUnread; }
void ItemEquip::OnSpawned() { OnUnequiped(); }
void ItemEquip::OnUnequiped() {
  if (indicator_spawned) std::exchange(indicator_spawned, {})->Destroy();
}

void ItemEquip::ToUsing() {
  if (Item()) SortingOrder = Item()->Depth;
}

void ItemEquip::ToIdle() {
  if (!CanBack) return;
  SortingOrder = kBehindTheBody;
  if (EquipItem) EquipItem->Order = SortingOrder;
}

void ItemEquip::Restore() {
  if (Part.size() != DefaultPart.size()) return;
  for (size_t i = 0; i < Part.size(); ++i)
    if (Part[i]) Part[i]->Image = DefaultPart[i];
}

Ref<Object> ItemEquip::GetSpawnObject(int32_t form) const {
  const Ref<ItemData> item = Item();
  const Ref<Object> spawned = item ? item->Mod.GetSpawnObject(form) : nullptr;
  if (spawned) spawned->Send("ApplyItemKey", item->ItemKey);
  return spawned;
}

// --- how the item looks

void ItemEquip::created() {
  for (const Ref<Sprite>& part : Part) DefaultPart.push_back(part ? part->Image : Picture());
}

void ItemEquip::enabled() {
  OnItemChanged();
  if (EnableSort && !EquipItem) EquipItem = Get<Sprite>();
}

void ItemEquip::disabled() {
  if (Bloods) Bloods->ClearBloods();
  Show(indicator_spawned, false);  // who rides puts nothing down
}

void ItemEquip::frame() {
  const Ref<ItemData> item = Item();
  Show(FX, item && item->LightVolume > 0);
  if (EquipItem) EquipItem->Tint = Colors::White;
  const bool glows = item && Collector->Data > 0 && item->Mod.DamageType != DamagesType::Watering;
  if (Lighting) Lighting->object().Show(glows);
  if (Lighting && glows) glow();
  if (EnableSort && item) SortingOrder = item->Depth;
  if (indicator_spawned) showWherePlaced();
}

void ItemEquip::lateFrame() {
  if (EquipItem) EquipItem->Order = SortingOrder;
}

// The higher its level, the stronger an item shines in the colour of its upgrades.
void ItemEquip::glow() {
  const float strength = std::clamp(Collector->Data / 20 + 0.2f, 0.0f, 1.0f);
  if (ColorUpgraded == kUnread) ColorUpgraded = Collector->UpgradeColor().value_or(kUnread);
  Lighting->Tint = ColorUpgraded.WithAlpha(strength);
  const bool isBright = Quorvel.IsBright(ColorUpgraded);
  Lighting->Look = isBright ? LightMaterial : DarkMaterial;
  if (!isBright && EquipItem) EquipItem->Tint = Lerp(EquipItem->Tint, Quorvel.Brigher(ColorUpgraded), strength);
  if (!ActualLight) return;
  ActualLight->Tint = ColorUpgraded;
  ActualLight->Intensity = strength;
}

// --- where the held thing would stand

void ItemEquip::SpawnIndicator() {
  OnUnequiped();
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && Indicator)
    indicator_spawned = Object::Copy(Indicator, object().Position(), player->object());
  Show(indicator_spawned, false);  // until its place is found
}

// The mark also decides whether it may stand there.
void ItemEquip::showWherePlaced() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  const TouchGround spot = player->FindPlacingPosition();
  player->CanSpawn = spot.IsAvairable && !player->object().Parent();
  if (player->CanSpawn) {
    const Vec2 ground = Facade::GetGroundTouch(spot.Position.xy() + Vec2(0, 2));
    indicator_spawned->SetScale({player->object().Scale().x < 0 ? -1.0f : 1.0f, 1, 1});  // it doesn't turn round
    indicator_spawned->SetPosition(ground);
    indicator_spawned->SetRotation(spot.Slope());
    player->CanSpawn = !isTaken(ground);
  }
  indicator_spawned->Show(player->CanSpawn);
}

bool ItemEquip::isTaken(Vec2 place) const {
  const bool overrides = !Item() || Item()->CanBuildOverride;
  const float above = overrides ? 1 : 0;
  return std::ranges::any_of(Physics::RayAll(place + Vec2(0, above), {0, -1}, 1 + above), [&](const RayHit& hit) {
    const Object& there = *hit.HitObject;
    if (there.HasTag("Blocker")) return true;
    return overrides ? there.Get<ObjectTrap>() || there.Get<CrafterSystem>() : there.HasTag("Build");
  });
}
