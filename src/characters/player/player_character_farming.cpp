#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/animation/animator.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "world/farming/holes.h"
#include "world/farming/peting_object.h"

// The player's work on the farm: digging, sowing, watering, feeding.

namespace {
constexpr Vec3 kIntoTheSoil{0, -0.1f};
constexpr float kStroke = 3, kDeepEnough = 2;

float slopeUnder(Vec3 place) {
  return TouchGround{place, Facade::GetGroundTouchNormal(place.xy() + Vec2(0, 2))}.Slope();
}
}  // namespace

// --- digging

void PlayerCharacter::dig() {
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!place || !IsGround || !Inventory) return;
  if (const TouchGround spot = FindPlacingPosition(); spot.IsAvairable) {
    Status.UseEnergy(1);
    if (place->CanPlant) digForSeed(spot.Position + kIntoTheSoil);
    if (place->CanDig) digForFinds(spot.Position + kIntoTheSoil);
  }
  if (const Ref<ItemData> tool = heldItem()) PlayOneOf(tool->AttachedSound, object().Position());
  MeleeAttack(-1);
}

// False: no such hole is there yet.
bool PlayerCharacter::deepenHole(Vec3 place, std::string_view tag) const {
  for (const Ref<Object>& hole : Find::Tagged(tag)) {
    if (Distance(hole->Position(), place) >= SnapScale * 0.7f) continue;
    hole->Send("Dig", kStroke);
    return true;
  }
  return false;
}

void PlayerCharacter::digForSeed(Vec3 place) {
  const Ref<Object> bed = Inventory->FindSpawnObject("prime");
  if (!bed || deepenHole(place, "Dirt")) return;
  if (const Ref<Object> hole = spawnObject(bed, place, slopeUnder(place))) hole->Send("Dig", 0);
}

void PlayerCharacter::digForFinds(Vec3 place) {
  if (deepenHole(place, "DirtN")) return;
  if (const Ref<Object> hole = spawnDirt(place, slopeUnder(place))) hole->Send("Dig", 0);
}

// --- sowing: into every empty hole in reach, the nearest first, while the seeds last

void PlayerCharacter::sow() {
  PlayOneOf(PlantSound, object().Position());
  const TouchGround spot = FindPlacingPosition();
  const Ref<Object> plant = heldTemplate();
  if (!spot.IsAvairable || !plant) return;
  const ItemEquipData& seed = heldItem()->Mod;
  const Vec3 ahead = object().Position() - Vec3(2 * object().Scale().x, 0);

  std::vector<Ref<PlantHole>> holes = Find::All<PlantHole>();
  std::ranges::stable_sort(holes, {}, [](const Ref<PlantHole>& hole) { return hole->DistanceFromPlayer; });
  for (const Ref<PlantHole>& hole : holes) {
    const Vec3 place = hole->object().Position();
    if (Distance(place, ahead) > seed.SpawnRadius || hole->DigLevel <= kDeepEnough || hole->CheckPlantAround(place))
      continue;
    if (!heldItem() || Inventory->EquipNum <= 0 || !Inventory->RemoveItemByItemData(seed.Consume, seed.ConsumeNum))
      return;
    hole->Plant = spawnObject(plant, place, spot.Slope());
    SpawnEffect(SeedSpawn, object().Position() + Vec3(0, 1), 1);
  }
}

// --- water

void PlayerCharacter::water() {
  const ItemEquipData* can = Inventory ? Inventory->EquipMod() : nullptr;
  if (!can || Inventory->GetDataUsedPrimary() <= 0) return;
  Status.UseEnergy(0.5f);
  PlayOneOf(AttackSound, object().Position());
  showPouring(*can);
  const ItemStack held = Inventory->GetPrimaryEquipCollector();
  if (!Inventory->GetUsePrimaryEquip(1)) {
    if (held) held->Data = 0;  // the last drops
    return;
  }
  const Vec3 spot = FindPlacingPosition().Position + kIntoTheSoil;
  for (const Ref<Object>& plant : Find::Tagged("Plant"))
    if (Distance(plant->Position(), spot) < can->SpawnRadius) plant->Send("Watering", 10);
}

void PlayerCharacter::showPouring(const ItemEquipData& can) const {
  const Vec3 place = object().Position();
  const float facing = object().Scale().x > 0 ? -1 : 1;
  const Ref<Object> jet = SpawnEffect(can.GetSpawnObject(0), place + can.Offset - Vec3(object().Scale().x, 0), 3);
  if (jet) jet->SetScale({facing, jet->Scale().y, jet->Scale().z});
  const Vec2 above = place.xy() + Vec2(jet ? 2 * facing : 1, 1);
  if (const Ref<Object> puddle = SpawnEffect(WateringWetFloor, Facade::GetGroundTouch(above), 3))
    puddle->SetRotation(slopeUnder(puddle->Position()));
}

void PlayerCharacter::FillWater(Ref<Object>) {
  attacking = false;
  if (animator) {
    animator->ResetTrigger("Action");
    animator->Restart();
  }
  act(66);
  if (Inventory) Inventory->FillUsePrimaryEquip();
}

void PlayerCharacter::filldata(const std::string& tag) {
  const Vec3 spot = FindPlacingPosition().Position + kIntoTheSoil;
  for (const Ref<Object>& source : Find::Tagged(tag)) {
    if (Distance(source->Position(), spot) >= 2) continue;
    source->Send("Fillup");
    if (Inventory) Inventory->FillUsePrimaryEquip();
    return;
  }
}

// --- animals

void PlayerCharacter::AddFood(Ref<PetingObject> trough) {
  if (!IsAlive || IsDisabled || !Inventory || !trough || !trough->FoodSelected) return;
  if (Inventory->RemoveItemByItemData(trough->FoodSelected->Item, 1))
    trough->ReceiveFood(static_cast<float>(trough->FoodSelected->FoodAdding));
}
