#include "world/farming/plant.h"

#include <algorithm>
#include <cmath>

#include "characters/player/player_character.h"
#include "core/clock/game_world.h"
#include "core/clock/timers.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "quests/achievements/achievement_system.h"
#include "world/farming/fertilizer.h"
#include "world/farming/water.h"
#include "world/interaction/interactive_trigger.h"
#include "world/placed/object_placed.h"

DESCRIBE(Plant, DamageManager) {
  FIELDS(GrowTime, GrowTimeMax, SpawnTime, SpawnTimeMax, Water, WaterMax, WaterUsage, BonusValue, Fertilizer)
  FIELDS(Fruit, Seed, DropFruitNum, DropSeedNum, FruitCountMax, EXPGive, JobEXPGive, HavestAndDead, Droper)
  FIELDS(RendererGrow, MustShowIndex, ScalingGrow, DryColor, Product, Spawner, RootSpawner, RotationRandom,
         ProductionRenderer, InteractiveHavest, AimOffset, OwnerGameObject)
  METHODS(Watering, GetWet, Havesting, OnDead, ApplyData, PrepareData)
  METHOD(Dead)
}

void Plant::created() {
  if (Spawner.empty() && RootSpawner) Spawner = RootSpawner->Children();
  FruitCount = 0;
  DamageManager::created();
}

void Plant::enabled() {
  if (!Fertilizer) Fertilizer = Get<CanReceiveFertilizer>();
  if (!OwnerGameObject) OwnerGameObject = object();
  IsBlood = HasBlood = false;
  Achieve("ACHIEVEMENT_1_11");
}

void Plant::started() {
  ActualSpawnTimeMax = std::max(static_cast<float>(SpawnTimeMax), 1.0f);
  ActualGlowTimeMax = GrowTimeMax;
  std::erase(RendererGrow, nullptr);
  for (const Ref<Sprite>& stage : RendererGrow) {
    scaleMaxTmp_.push_back(stage->object().Scale());
    stage->object().SetScale(0);
  }
  if (Get<ObjectPlaced>()) settle(TimePassedFromSave);
}

// --- every frame

void Plant::frame() {
  passed_ += GameFrameTime();
  if (!countToStep()) return;
  offerHarvest();
  workOutTimes();
  updateGrowGraphics();
  catchUp();
  FruitGraphicUpdate();
  DamageManager::frame();
}

bool Plant::countToStep() {
  constexpr float kNear = 3, kFarStep = 5;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  bool isFar = updateCount_ >= 1 && player && Distance(player->object().Position(), object().Position()) > kNear;
  if (updateCount_ < 1) updateCount_ += Clock::FrameTime();
  if (!firstRain_ && Quorvel.world && Quorvel.world->IsRaining) {
    firstRain_ = true;
    isFar = false;
    LifetimeUpdate(0);
  }
  const bool waits = isFar && timeUpdateTmp_ < kFarStep;
  timeUpdateTmp_ = waits ? timeUpdateTmp_ + Clock::FrameTime() : 0;
  return !waits;
}

void Plant::workOutTimes() {
  const Ref<CharacterInventory> farmer = Played::Inventory();
  const float skill = farmer ? farmer->SkilledValue.SkilledFarmDayDiscount : 0;
  const float discount = skill > 0 ? skill : 1;
  GrowTimeMax = std::max(GrowTimeMax, 0.0f);
  GrowTime = std::min(GrowTime, GrowTimeMax);
  ActualGlowTimeMax = GrowTimeMax > 0 ? std::max(GrowTimeMax * discount, 1.0f) : 0;
  ActualSpawnTimeMax = std::max(static_cast<float>(SpawnTimeMax) * discount, 1.0f);
  Water = std::clamp(Water, 0.0f, WaterMax);
  growFactor = GrowTimeMax > 0 ? Ratio(GrowTime, ActualGlowTimeMax) : 1;
  waterFactor = Ratio(Water, WaterMax);
}

void Plant::updateGrowGraphics() {
  if (RendererGrow.empty()) return;
  const float stage = GrowTimeMax / static_cast<float>(RendererGrow.size());
  MustShowIndex = stage > 0 ? std::clamp(Numbers::ToInt(GrowTime / stage), 0, lastStage()) : lastStage();
  const auto shown = static_cast<size_t>(MustShowIndex);
  for (size_t i = 0; i < RendererGrow.size(); ++i) RendererGrow[i]->object().Show(i == shown);
  RendererGrow[shown]->object().SetScale(scaleMaxTmp_[shown] * (ScalingGrow ? std::clamp(growFactor, 0.5f, 1.0f) : 1));
}

// --- a step of its life, in game seconds: as many as went by, wherever the player is. Fruit and growth go by the water
// it had before the step.

void Plant::catchUp() {
  const auto seconds = static_cast<int64_t>(passed_);
  passed_ -= static_cast<float>(seconds);
  LifetimeUpdate(seconds);
}

// A long time at once, away or in one place: first it grows by itself...
void Plant::growAlone(int64_t time) {
  SpawnTime += time;
  if (waterFactor >= 0.5f) GrowTime += static_cast<float>(time);
}

// ... and then it bears all that fell due, drinks, and gets what sprinklers and fertilizer add.
void Plant::settle(int64_t time) {
  ownPace_ = 0;
  LifetimeUpdate(time);
  ownPace_ = 1;
}

void Plant::TimePassed(int64_t time) {
  growAlone(time);
  settle(time);
}

void Plant::LifetimeUpdate(int64_t sec) {
  const auto steps = static_cast<float>(sec);
  Water -= WaterUsage * steps;
  MustShowIndex = std::min(MustShowIndex, lastStage());
  if (IsRainFalling() || CanWet()) Water = WaterMax;
  bearFruit(steps);
  if (waterFactor >= 0.5f) GrowTime += (BonusGrowTime + ownPace_ + BonusValue) * steps;
  tintStages();
  showThirst();
  SpawnTime = std::clamp<int64_t>(SpawnTime, 0, std::max<int64_t>(SpawnTimeMax, 0));
}

void Plant::bearFruit(float steps) {
  const bool isGrown = GrowTime >= ActualGlowTimeMax;
  auto isFruitDue = [this] { return static_cast<float>(SpawnTime) >= ActualSpawnTimeMax; };
  if (isGrown && FruitCount < FruitCountMax && waterFactor >= 0.1f) {
    if (isFruitDue()) {
      // The discounted period is compared, the whole one taken off.
      const int64_t period = std::max<int64_t>(SpawnTimeMax, 1);
      const int64_t fruits = (SpawnTime - Numbers::ToInt64(std::ceil(ActualSpawnTimeMax))) / period + 1;
      SpawnTime -= fruits * period;
      FruitCount += static_cast<int32_t>(std::min<int64_t>(fruits, FruitCountMax));
    }
    float seconds = 0;
    ripened_ = std::modf(ripened_ + (BonusSpawnTime + ownPace_ + BonusValue) * steps, &seconds);
    SpawnTime += Numbers::ToInt64(seconds);
  }
  FruitCount = std::min(FruitCount, FruitCountMax);  // what is ripe stays so, also without a farmer's skill

  if (!HavestAndDead) return;
  if (MustShowIndex < lastStage())
    FruitCount = 0;
  else if (isGrown && waterFactor >= 0.8f && isFruitDue())
    FruitCount = FruitCountMax;
}

void Plant::tintStages() {
  const Color tint = Lerp(DryColor, Colors::White, 1 - waterFactor).WithAlpha(1);
  for (const Ref<Sprite>& stage : RendererGrow)
    if (stage) stage->Tint = tint;
}

void Plant::showThirst() {
  if (Quorvel.emotion) Quorvel.emotion->Emotioning("Water", emotion_, waterFactor <= 0, object(), {0, 1, 0}, true);
}

// --- water

void Plant::GetWet() {
  Water = WaterMax;
  Wetting();
}

void Plant::Wetting() {
  Water = std::clamp(Water, 0.0f, WaterMax);
  waterFactor = Ratio(Water, WaterMax);
  tintStages();
}

bool Plant::CanWet() const { return ObjectSprinker::AnyWaters(object().Position().xy()); }

Routine Plant::drinkLater() {
  co_await Seconds(3);  // sprinklers need a moment to find their tank
  if (CanWet()) Water = WaterMax;
}

// --- what it remembers: growth, water, time towards the next fruit, health, fruit, and when that was

void Plant::PrepareData() {
  catchUp();
  object().SendUpward("SaveData", Record::Of(GrowTime, Water, SpawnTime, HealthPoint, FruitCount, GameNow()));
}

void Plant::ApplyData(const std::string& data) {
  if (data.empty()) return;
  const Record state(data);
  state.Read(0, GrowTime);
  state.Read(1, Water);
  state.Read(2, SpawnTime);
  state.Read(3, HealthPoint);
  HealthPoint = std::min(HealthPoint, HealthPointMax);  // some bore more once
  state.Read(4, FruitCount);
  Run(drinkLater());
  TimePassedFromSave = state.SecondsSince(5);
  waterFactor = Ratio(Water, WaterMax);
  growAlone(TimePassedFromSave);
}

Vec2 Plant::ToScreen(Vec3) const { return Camera::Main() ? Camera::Main()->ToScreen(object().Position()) : Vec2(); }
