#include "world/farming/water.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "items/pickups/drop_on_dead.h"
#include "world/building/construction_object.h"
#include "world/farming/plant.h"
#include "world/interaction/interactive_trigger.h"
#include "world/placed/object_placed_manager.h"
#include "world/sky/game_atmosphere.h"

DESCRIBE(WellObject, Component) {
  FIELDS(ReceiverCallback, Water, WaterMax, RegenRate, Opened, InfinityWater, IsWaterSource, IsCompleted, IsBuild,
         Interactive, WellSoundFx, DryLook)
  METHODS(FillingWater, OpenValve, BuildedCompleted, ApplyData, PrepareData)
}
DESCRIBE(ObjectPumpWater, Component) {
  FIELDS(TankTAG, WaterAdd)
  METHODS(UpdatePlaced, StartData, PrepareData)
}
DESCRIBE(ObjectSprinker, ObjectPlaced) {
  FIELDS(Distance, StartTime, EndTime, BonusValue, WaringFX)
  METHODS(Pullout, OnDead, DirectFindPlantsAround)
}

bool IsRainFalling() {
  const Ref<GameWorld> world = Quorvel.world;
  return world && world->IsRaining && world->Atmosphere && world->Atmosphere->Sky;
}

// --- wells

static constexpr float kOneFilling = 5;

void WellObject::started() {
  if (!Interactive) Interactive = Get<InteractiveTrigger>();
}

void WellObject::frame() {
  if (tick_.Take()) LifetimeUpdate(1);
  Show(DryLook, Water < kOneFilling);
}

void WellObject::LifetimeUpdate(float time) {
  Water = IsRainFalling() ? WaterMax : std::clamp(Water + RegenRate * time, 0.0f, WaterMax);
}

void WellObject::BuildedCompleted() {
  IsCompleted = true;
  if (Quorvel.objectManager) Quorvel.objectManager->isHasUpdate = true;  // a pump may stand there already
}

void WellObject::FillingWater() {
  if (Water <= 0 && !InfinityWater) return;
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) player->object().Send(ReceiverCallback, object());
  PlayOneOf(WellSoundFx, object().Position());
  if (!InfinityWater) Water -= kOneFilling;
}

std::string WellObject::State() const { return Record::Of(Water, GameNow(), Opened); }

void WellObject::PrepareData() { object().SendUpward("SaveData", State()); }

void WellObject::ApplyData(const std::string& data) {
  if (data.empty()) return;
  const Record state(data);
  state.Read(0, Water);
  if (state.Size() > 2) Opened = state.Text(2) == "True";
  LifetimeUpdate(static_cast<float>(state.SecondsSince(1)));
}

// --- pumps

bool ObjectPumpWater::FindWaterSource() {
  Log::Info("Find Water Sources");
  WaterSources = Find::All<WellObject>();
  return false;
}

void ObjectPumpWater::StartData(const std::string& data) {
  FindWaterSource();
  LifetimeUpdate(static_cast<float>(Record(data).SecondsSince(0)));
}

void ObjectPumpWater::PrepareData() { object().SendUpward("SaveData", Str(GameNow(), ',')); }

void ObjectPumpWater::frame() {
  if (tick_.Take()) LifetimeUpdate(1);
}

void ObjectPumpWater::LifetimeUpdate(float timepassed, bool) {
  const auto shares =
      1 + std::ranges::count_if(WaterSources, [](const auto& well) { return well && well->Water < well->WaterMax; });
  for (const Ref<WellObject>& well : WaterSources)
    if (well && well->Opened && well->Water > 0) well->Water += WaterAdd / static_cast<float>(shares) * timepassed;
}

// --- sprinklers

bool ObjectSprinker::AnyWaters(Vec2 place) {
  return std::ranges::any_of(Find::ActiveOf(ClassOf<ObjectSprinker>()), [&](const Component* found) {
    const auto& sprinkler = static_cast<const ObjectSprinker&>(*found);
    return sprinkler.CanActivated && ::Distance(sprinkler.object().Position().xy(), place) <= sprinkler.Distance;
  });
}

Routine ObjectSprinker::setupWarning() {
  co_await Until([] { return Quorvel.IsPlayable; });
  co_await NextFrame();  // a tank that came back with it knows only then that it is built
  for (const Ref<ConstructionObject>& site : Find::All<ConstructionObject>())
    if (site->ItemKey == "TANK" && site->IsBuilded) co_return;
  Quorvel.AddMiniWarning(Tr("Need Water Storage Tank!", "ต้องการโรงเก็บน้ำ!"), "tank", object().Position() + Vec3(0, 0.3f),
                         10, true);
}

void ObjectSprinker::frame() {
  if (IsActivated)
    findPlantAround();
  else
    plants_.reset();
  Show(WaringFX, IsActivated && Quorvel.HasFX);
  lookForTank();
  const float time = Quorvel.timer ? Quorvel.timer->WorldDate.Time : 0;
  IsActivated = CanActivated && StartTime < time && time < EndTime;
  ObjectPlaced::frame();
}

void ObjectSprinker::lookForTank() {
  const bool found = std::ranges::any_of(Find::ActiveOf(ClassOf<WellObject>()), [](const Component* one) {
    const auto& well = static_cast<const WellObject&>(*one);
    return well.IsWaterSource && well.IsCompleted;
  });
  if (!found && !missedTank_) Log::Info("<color=red>Can't</color> Find <color=#03bafc>Well</color> Objects");
  missedTank_ = !found;
  CanActivated = CanActivated || found;
}

void ObjectSprinker::listPlants() {
  plants_ = Find::All<Plant>();
  std::erase_if(*plants_, [this](const Ref<Plant>& plant) {
    return ::Distance(plant->object().Position(), object().Position()) > Distance;
  });
}

void ObjectSprinker::DirectFindPlantsAround() {
  Log::Info("Direct Find Plant Arounds");
  listPlants();
}

void ObjectSprinker::findPlantAround() {
  if (!plants_) {
    Log::Info("Find <color=#3dfc03>Plant</color> Arounds");
    listPlants();
  }
  for (const Ref<Plant>& plant : *plants_) {
    if (!plant) continue;
    plant->BonusValue = std::max(plant->BonusValue, BonusValue);  // the better of two in reach
    plant->GetWet();
  }
}

void ObjectSprinker::Pullout() {
  if (const Ref<DropOnDead> rest = Get<DropOnDead>(); rest && !rest->ItemDrops.empty()) return pullOut();
  ConstructionObject::AskToDestroy("", [lost = Ref<ObjectSprinker>(this)] {
    if (lost) lost->pullOut();
  });
}

void ObjectSprinker::pullOut() {
  object().SendUpward("Dead");
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->Fliping(object().Position().x > player->object().Position().x ? 1 : -1);
  player->Havest(object());
}

void ObjectSprinker::OnDead() {
  if (const Ref<ItemData> item = Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey(ItemKey) : nullptr)
    PlayOneOf(item->EquipSound, object().Position());
}
