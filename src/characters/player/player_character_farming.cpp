#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/animation/animator.h"
#include "engine/objects/find.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "world/farming/holes.h"
#include "world/farming/peting_object.h"
#include "world/farming/plant.h"
#include "world/interaction/interactive_trigger.h"

// The player's work on the farm: digging, sowing, watering, feeding.

namespace {
constexpr Vec3 kIntoTheSoil{0, -0.1f};
constexpr float kStroke = 3, kDeepEnough = 2;

float slopeUnder(Vec3 place) {
  return TouchGround{place, Facade::GetGroundTouchNormal(place.xy() + Vec2(0, 2))}.Slope();
}

// In reach of every can, though these pour a step ahead.
bool isAtTheFeet(const Object& player, const Object& thing) {
  constexpr float kNear = 0.8f;
  return Distance(thing.Position().xy(), player.Position().xy()) < kNear;
}

bool isThirsty(const Plant& plant) {
  constexpr float kSated = 0.85f;
  return plant.waterFactor <= kSated;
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
  } else if (place->CanPlant) {
    tellIfFirstStroke("No hole holds in the water", "ขุดในน้ำไม่ได้ หลุมไม่อยู่");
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

std::vector<Ref<PlantHole>> PlayerCharacter::holesAhead() const {
  const Vec3 ahead = object().Position() - Vec3(2 * object().Scale().x, 0);
  const float reach = heldItem() ? heldItem()->Mod.SpawnRadius : 0;
  std::vector<Ref<PlantHole>> holes = Find::All<PlantHole>();
  std::erase_if(holes, [&](const auto& hole) { return Distance(hole->object().Position(), ahead) > reach; });
  std::ranges::stable_sort(holes, {}, [](const Ref<PlantHole>& hole) { return hole->DistanceFromPlayer; });
  return holes;
}

static bool isReadyForSeed(const Ref<PlantHole>& hole) {
  return hole->DigLevel > kDeepEnough && !hole->CheckPlantAround(hole->object().Position());
}

Ref<PlantHole> PlayerCharacter::nextHole() const {
  if (!Inventory || Inventory->EquipDoActionType != DoActionType::Plant) return {};
  const std::vector<Ref<PlantHole>> holes = holesAhead();
  const auto ready = std::ranges::find_if(holes, isReadyForSeed);
  return ready != holes.end() ? *ready : Ref<PlantHole>();
}

void PlayerCharacter::sow() {
  PlayOneOf(PlantSound, object().Position());
  const TouchGround spot = FindPlacingPosition();
  const Ref<Object> plant = heldTemplate();
  if (!plant) return;
  const ItemEquipData& seed = heldItem()->Mod;
  bool isSown = false;
  for (const Ref<PlantHole>& hole : spot.IsAvairable ? holesAhead() : std::vector<Ref<PlantHole>>()) {
    if (!isReadyForSeed(hole)) continue;
    if (!heldItem() || Inventory->EquipNum <= 0 || !Inventory->RemoveItemByItemData(seed.Consume, seed.ConsumeNum))
      return;
    hole->Plant = spawnObject(plant, hole->object().Position(), spot.Slope());
    SpawnEffect(SeedSpawn, object().Position() + Vec3(0, 1), 1);
    isSown = true;
  }
  if (!isSown) tellWhyUnsown(spot.IsAvairable);
}

void PlayerCharacter::tellWhyUnsown(bool isGoodGround) const {
  const std::vector<Ref<PlantHole>> holes = holesAhead();
  if (!isGoodGround)
    tellIfFirstStroke("Nothing can be sown here", "ตรงนี้ปลูกอะไรไม่ได้");
  else if (holes.empty())
    tellIfFirstStroke("Dig a hole first: two strokes with the hoe", "ต้องมีหลุมก่อน ถือจอบสับดินสองที");
  else if (holes.front()->DigLevel <= kDeepEnough)
    tellIfFirstStroke("The hole is too shallow: one more stroke", "หลุมยังตื้นไป สับอีกที");
  else
    tellIfFirstStroke("Something grows there already", "หลุมนี้มีต้นไม้อยู่แล้ว");
}

// Who keeps the button down along the row has heard it.
void PlayerCharacter::tellIfFirstStroke(std::string_view english, std::string_view thai) const {
  if (strokes_ <= 1) Notice(english, thai, heldItem() ? heldItem()->Icon : Picture(), "garden");
}

// --- water

std::vector<Ref<Plant>> PlayerCharacter::plantsAhead(bool onlyThirsty) const {
  const ItemEquipData* can = Inventory ? Inventory->EquipMod() : nullptr;
  const Vec3 spot = FindPlacingPosition().Position + kIntoTheSoil;
  std::vector<Ref<Plant>> plants = Find::All<Plant>();
  std::erase_if(plants, [&](const Ref<Plant>& plant) {
    const Object& place = plant->object();
    const bool isInReach = can && (Distance(place.Position(), spot) < can->SpawnRadius || isAtTheFeet(object(), place));
    return !isInReach || (onlyThirsty && !isThirsty(*plant));
  });
  return plants;
}

// Where all ahead have had enough, those are meant that stand a step on or behind the back: the nearest, and its
// neighbours.
std::vector<Ref<Plant>> PlayerCharacter::thirstyAStepOn(const ItemEquipData& can) const {
  constexpr float kAStep = 2.5f;
  const auto distanceTo = [](const Object& place) {
    return [&place](const Ref<Plant>& plant) { return Distance(plant->object().Position(), place.Position()); };
  };
  std::vector<Ref<Plant>> plants = Find::All<Plant>();
  std::erase_if(plants, [](const Ref<Plant>& plant) { return !isThirsty(*plant); });
  std::ranges::stable_sort(plants, {}, distanceTo(object()));
  if (plants.empty() || distanceTo(object())(plants.front()) >= can.SpawnRadius + kAStep) return {};
  const auto distance = distanceTo(plants.front()->object());
  std::erase_if(plants, [&](const Ref<Plant>& plant) { return distance(plant) >= can.SpawnRadius; });
  return plants;
}

// Other tools than seeds and cans always have something to do.
bool PlayerCharacter::hasGardenWork() const {
  const DoActionType work = Inventory ? Inventory->EquipDoActionType : DoActionType::MeleeAttack;
  if (work == DoActionType::Plant) return std::ranges::any_of(holesAhead(), isReadyForSeed);
  return work != DoActionType::Watering || (Inventory->GetDataUsedPrimary() > 0 && !plantsAhead(true).empty());
}

// An empty can is filled by the same press, where there is water.
static bool fillCan() {
  const Ref<GUIInteractiveManager> prompts = Quorvel.HUD ? Quorvel.HUD->Interactives : nullptr;
  if (!prompts) return false;
  for (const Ref<GUIInteractive>& prompt : prompts->InteractiveGUISpawned)
    if (prompt && prompt->Trigger && prompt->Trigger->EquippedNeedToEmpty) return prompt->Select(), true;
  return false;
}

void PlayerCharacter::water() {
  constexpr std::string_view kEmpty = "Empty. Fill it at a jar, a pond or a well",
                             kEmptyTH = "น้ำหมดแล้ว ไปตักที่โอ่ง บ่อ หรือสระ";
  const ItemEquipData* can = Inventory ? Inventory->EquipMod() : nullptr;
  if (!can) return;
  if (Inventory->GetDataUsedPrimary() <= 0) return fillCan() ? void() : tellIfFirstStroke(kEmpty, kEmptyTH);
  const bool isWantedAhead = !plantsAhead(true).empty();
  const std::vector<Ref<Plant>> plants = isWantedAhead ? plantsAhead(false) : thirstyAStepOn(*can);
  if (plants.empty())
    return plantsAhead(false).empty() ? tellIfFirstStroke("No plant here to water", "ตรงนี้ไม่มีต้นไม้ให้รด")
                                      : tellIfFirstStroke("It has had enough water", "ต้นนี้อิ่มน้ำแล้ว");
  if (!isWantedAhead) face(plants.front()->object());
  Status.UseEnergy(0.5f);
  PlayOneOf(AttackSound, object().Position());
  showPouring(*can);
  const ItemStack held = Inventory->GetPrimaryEquipCollector();
  if (!Inventory->GetUsePrimaryEquip(1)) {
    if (held) held->Data = 0;  // the last drops
    return;
  }
  for (const Ref<Plant>& plant : plants) plant->Watering(10);
  if (Inventory->GetDataUsedPrimary() <= 0) Notice(kEmpty, kEmptyTH, held ? held->Item->Icon : Picture(), "garden");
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
