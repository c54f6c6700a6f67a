#include "items/item_manager.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/pickups/item_drop.h"
#include "world/building/construction_object.h"
#include "world/placed/object_placed.h"

RECORD(TraditionMultPrice) { FIELDS(Month, MultPrice) }
DESCRIBE(ItemManager, Component) {
  FIELDS(ItemPrefab, Items, MultPrices, UsingSounds, AttechSounds)
  METHODS(LoadItemAll, LoadAllData)
}

void ItemManager::created() {
  if (Items.empty()) Items = Templates::All<ItemData>("Items");
  buildIndex();
}

void ItemManager::frame() {
  const int month = Quorvel.timer ? Quorvel.timer->MonthInYear : -1;
  Quorvel.IsJayFestivaling =
      std::ranges::any_of(MultPrices, [&](const TraditionMultPrice& festival) { return festival.Month == month; });
}

// --- finding

// A plan tells on its paper what its site will ask for.
static void tellBuildNeeds(ItemData& plan) {
  const Ref<Object> puts = plan.Mod.GetSpawnObject(0);
  const Ref<ConstructionObject> site = puts ? puts->Get<ConstructionObject>() : nullptr;
  if (!site || !plan.BuildNeeds.empty()) return;
  for (const ConstructionProcess& step : site->Processing) {
    const auto same = std::ranges::find(plan.BuildNeeds, step.ItemNeed, &ItemNeedBuildText::ItemNeeded);
    if (same == plan.BuildNeeds.end())
      plan.BuildNeeds.push_back({step.ItemNeed, step.Number});
    else
      same->Number += step.Number;
  }
}

// Built when it is first asked, and anew when definitions came or went.
void ItemManager::buildIndex() const {
  if (indexed_ == Items.size()) return;
  indexed_ = Items.size();
  byKey_.clear();
  byName_.clear();
  for (const Ref<ItemData>& item : Items) {
    if (!item) continue;
    item->Mod.CurrentItem = item;
    tellBuildNeeds(*item);
    if (!byKey_.emplace(item->ItemKey, item).second) Log::Error("Two items have the key ", item->ItemKey);
    byName_.emplace(item->Name, item);
  }
}

Ref<ItemData> ItemManager::find(const std::string& key) const {
  buildIndex();
  const auto found = byKey_.find(key);
  return found == byKey_.end() ? nullptr : found->second;
}

Ref<ItemData> ItemManager::GetItemDataByItemKey(const std::string& itemKey) const {
  return itemKey.find(' ') == std::string::npos ? find(itemKey) : find(Texts::Replace(itemKey, " ", ""));
}

Ref<ItemData> ItemManager::GetItemByKeyOrName(const std::string& key) const {
  if (Ref<ItemData> item = find(key)) return item;
  const auto found = byName_.find(key);
  return found == byName_.end() ? nullptr : found->second;
}

bool ItemManager::IsHasItem(const std::string& key) const {
  const Ref<CharacterInventory> player = Played::Inventory();
  const Ref<ItemData> item = GetItemByKeyOrName(key);
  return player && item && player->GetCollector(item->ItemKey);
}

// --- pickups

Ref<ItemData> ItemManager::known(const std::string& itemKey) const {
  const Ref<ItemData> item = GetItemDataByItemKey(itemKey);
  if (!item) Log::Warning("Not Found this item >", itemKey, "<");
  return item;
}

Ref<ItemDrop> ItemManager::DropItem(const std::string& itemKey, int32_t num, Vec3 position, bool pop, bool genuid,
                                    float lifetime, const std::string& additionData, bool) {
  return DropItem(known(itemKey), num, position, pop, genuid, lifetime, additionData, {3, 3}, false, false);
}

Ref<ItemDrop> ItemManager::DropItemWithUpgradedData(const std::string& itemKey, int32_t num, Vec3 position, bool pop,
                                                    bool genuid, float lifetime, const std::string& additionData,
                                                    const std::string& upgradedData, float data, bool) {
  return dropItemByUpgradedData(known(itemKey), num, pop, genuid, additionData, upgradedData, true, position, lifetime,
                                data, {3, 3}, false);
}

Ref<ItemDrop> ItemManager::DropItem(Ref<ItemData> item, int32_t num, Vec3 position, bool pop, bool genuid,
                                    float lifetime, const std::string& additionData, Vec2 forceAdd, bool isDroping,
                                    bool toPlayer) {
  return dropItemByUpgradedData(item, num, pop, genuid, additionData, "", isDroping, position, lifetime, 0, forceAdd,
                                toPlayer);
}

Ref<ItemDrop> ItemManager::dropItemByUpgradedData(Ref<ItemData> item, int32_t num, bool pop, bool genuid,
                                                  const std::string& additionData, const std::string& upgradedData,
                                                  bool isDroping, Vec3 position, float lifetime, float data,
                                                  Vec2 forceAdd, bool toPlayer) {
  if (!item || !ItemPrefab) return {};
  const Ref<Object> made = Object::Copy(ItemPrefab, position, static_cast<float>(Chance::Whole(0, 360)));
  const Ref<ItemDrop> drop = made ? made->Get<ItemDrop>() : nullptr;
  if (!drop) return {};
  made->Destroy(lifetime);
  if (pop) throwUp(*made, toPlayer ? towardPlayer(position) : forceAdd);
  drop->Droping = isDroping;
  drop->AssignItem(item, num, additionData);
  drop->LifeTime = lifetime;
  drop->UpgradedData = upgradedData;
  drop->Data = data;
  if (genuid) made->SendUpward("GenerateUID");
  if (!pop) layOnGround(*made);
  return drop;
}

Vec2 ItemManager::towardPlayer(Vec3 from) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return {};
  constexpr float kFarthest = 20;  // what flew faster would end in the ground
  const Vec2 aside(static_cast<float>(Chance::Whole(-100, 100)) / 200,
                   static_cast<float>(Chance::Whole(-100, 100)) / 200);
  const Vec2 way = (player->object().Position() + Vec3(0, 1) - from).xy() + aside;
  return way.Normalized() * std::min(way.Length(), kFarthest) * 2;
}

void ItemManager::throwUp(Object& drop, Vec2 force) {
  const Ref<Body> body = drop.Get<Body>();
  if (!body) return;
  body->Push(force * body->Mass);  // pickups are light so that they shove nobody, not to fly farther
  body->AddTorque(Clock::FrameTime() * static_cast<float>(Chance::Whole(-360, 360)));
}

void ItemManager::layOnGround(Object& drop) {
  const std::vector<RayHit> ground = Physics::RayAll(drop.Position().xy(), {0, -1}, Physics::kEndless, kGround);
  if (!ground.empty()) drop.SetPosition(Vec2(drop.Position().x, ground.back().Point.y));
}

// --- placed things

Ref<ObjectPlaced> ItemManager::SpawnObjectPlaced(const std::string& itemKey, const std::string& key, Vec3 position,
                                                 float rotation, const std::string& data, int32_t form,
                                                 int64_t timespawned) {
  const Ref<ItemData> item = find(itemKey);
  const Ref<Object> original = item ? item->Mod.GetSpawnObject(form) : nullptr;
  const Ref<Object> made = original ? Object::Copy(original, position, rotation) : nullptr;
  const Ref<ObjectPlaced> placed = made ? made->Get<ObjectPlaced>() : nullptr;
  if (!placed) return {};
  placed->ApplyItemKey(itemKey);
  placed->ApplyForm(form);
  made->SendUpward("ApplyKey", key);
  placed->LoadData(data);
  placed->CreatedTime = timespawned;
  return placed;
}

// --- what drops once in a life

static std::string onceKey() { return Quorvel.PlayerUID() + "_DROPONCE"; }

void ItemManager::SaveItemOnceDrop() const {
  std::string text;
  for (const std::string& key : SaveItemKeyForOneDrop) text += key + ",";
  SaveTool::SetString(onceKey(), text);
}

void ItemManager::LoadItemOnceDrop() {
  SaveItemKeyForOneDrop = Texts::Split(SaveTool::GetString(onceKey()), ',');
  std::erase(SaveItemKeyForOneDrop, "");
}
