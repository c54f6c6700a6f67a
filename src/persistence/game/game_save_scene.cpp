#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/registry/npc_savers.h"
#include "persistence/game_save.h"
#include "world/farming/fertilizer.h"
#include "world/placed/object_environment.h"
#include "world/placed/object_placed_manager.h"

// What belongs to the scene the character is in: things on the ground, people, built and grown things.

// A thing on the ground.
struct ItemDropSaved {
  std::string ItemKey;
  int32_t Number = 0;
  Vec3 Position;
  float LifeTime = 0;
  int64_t DropTime = 0;
  std::string AdditionData;
  std::string UpgradedData;  // its colour...
  float Data = 0;            // ... and level
  bool Droping = true;       // laid down; loot and harvest still come to whoever passes

  static auto Stored(auto& r) {
    return std::tie(r.ItemKey, r.Number, r.Position, r.LifeTime, r.DropTime, r.AdditionData, r.UpgradedData, r.Data,
                    r.Droping);
  }
};

namespace {
std::string itemsKey() {
  return Str("ITEMDROP_", Quorvel.SceneName(), '_', Quorvel.SceneKey(), '_', Quorvel.PlayerUID());
}

// Until the character leaves a place, all that lies there is remembered: the key of its list, "&", and the records.
std::string presentItemsKey() { return "ITEMSHERE_" + Quorvel.PlayerUID(); }

std::optional<std::string> itemsNotLeftYet() {
  const std::string text = SaveTool::GetString(presentItemsKey()), head = itemsKey() + '&';
  return text.starts_with(head) ? std::optional(text.substr(head.size())) : std::nullopt;
}

bool liesThere(const ItemDrop& drop) { return drop.Item && !drop.picked && !drop.object().IsDoomed(); }

std::string recordOf(const ItemDrop& drop) {
  const ItemDropSaved saved{.ItemKey = drop.Item->ItemKey,
                            .Number = drop.Number,
                            .Position = drop.object().Position(),
                            .LifeTime = drop.LifeTime,
                            .DropTime = drop.DropTime,
                            .AdditionData = drop.AdditionData,
                            .UpgradedData = drop.UpgradedData,
                            .Data = drop.Data,
                            .Droping = drop.Droping};
  return Record::Write(ItemDropSaved::Stored(saved), '|') + '&';
}
}  // namespace

// --- saving

void GameSave::SaveProperty() {
  if (IsRestoring()) return;
  saveBelongings();
  SaveScene();
}

void GameSave::saveBelongings() {
  if (Quorvel.Player()) {
    SaveBike();
    savePlayerRelationship();  // what was given away
    NPCManager::SaveNPCData();
    if (Quorvel.npcManger) Quorvel.npcManger->OnSaveNPCs();  // animals that were bought, milked or cured
  }
  saveAllCrafter();
  SaveAllInventory();
  if (Quorvel.HUD) saveShortcut(Quorvel.HUD->shortcuts);
  SaveEnvironment();  // what was picked or fed
}

void GameSave::SaveScene() {
  if (IsRestoring()) return;
  object().SendUpward("InzSave");
  if (Quorvel.objectManager) Quorvel.objectManager->OnSavePlaced();
  SaveItemOnScene();
  savePresentItems();
  SaveOjbectsFertilizer();
  object().SendUpward("OnSave");
  for (const std::string& mark : std::exchange(Quorvel.KeySaveNumber, {})) SaveTool::SetInt(mark, 1);
}

bool GameSave::KnowsItemsOnScene() { return SaveTool::HasKey(itemsKey()) || itemsNotLeftYet(); }

bool GameSave::IsResumedHere() { return itemsNotLeftYet().has_value(); }

bool GameSave::StaysHere() {
  const Ref<PlayerManager> manager = Quorvel.playerManager;
  return manager && manager->IsPlayable() && !manager->IsTravelling() && manager->Player->IsAlive;
}

// On foreign ground it is left to chance, once, when the player leaves or dies, whether what was laid down is
// remembered. What was taken always leaves the list. What must not be lost, as the content of a chest, stays also where
// everything else is forgotten.
void GameSave::SaveItemOnScene() {
  const Ref<LevelConfig> place = Quorvel.SceneConfig;
  if (!place) return;
  const auto isLucky = [&] {
    if (!place->KeepsDrops)
      place->KeepsDrops = place->NotOwnSaveItemRate * 100 >= static_cast<float>(Chance::Whole(0, 99));
    return *place->KeepsDrops;
  };
  const bool keepsNew = place->CanSaveItem && (place->IsOwned || (!StaysHere() && isLucky()));
  std::string items;
  for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>()) {
    const bool mustStay = drop->LifeTime >= ItemManager::kUntilPickedUp;
    drop->IsStored |= keepsNew || mustStay;
    if (drop->IsStored && (place->CanSaveItem || mustStay) && liesThere(*drop)) items += recordOf(*drop);
  }
  if (place->CanSaveItem || !items.empty())
    SaveTool::SetString(itemsKey(), items);
  else
    SaveTool::DeleteKey(itemsKey());
}

// The tree is saved as felled, so its logs must be saved too, wherever it stood.
void GameSave::savePresentItems() {
  if (!StaysHere()) return SaveTool::DeleteKey(presentItemsKey());
  std::string items = itemsKey() + '&';
  for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>())
    if (liesThere(*drop)) items += recordOf(*drop);
  SaveTool::SetString(presentItemsKey(), items);
}

void GameSave::SaveOjbectsFertilizer() {
  for (const auto& soil : Find::All<CanReceiveFertilizer>()) soil->OnSaveFartilizer();
}
void GameSave::SaveStatusNPC() {
  for (const Ref<SaveNPCStatus>& boss : Find::All<SaveNPCStatus>()) boss->Save();
}
void GameSave::SaveEnvironment() {
  for (const Ref<ObjectEnvironment>& thing : Find::All<ObjectEnvironment>()) thing->Save();
}

void GameSave::SaveSceneNPC() {
  std::string people;
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>())
    if (npc->CanSaveData) people += Str(npc->NPCKey, ':', npc->SavedData, '&');
  SaveTool::SetString(Str("NPCDATA_", Quorvel.PlayerUID(), '_', Quorvel.SceneName()), people);
}

void GameSave::savePlayerScene() { SaveTool::SetString(Quorvel.PlayerUID() + "_PLAYERMAP", Quorvel.SceneName()); }
std::string GameSave::loadLastestPlayerScene() const {
  return SaveTool::GetString(Quorvel.PlayerUID() + "_PLAYERMAP", "home");
}

// --- restoring

void GameSave::LoadScene() {
  savePlayerScene();
  if (Quorvel.objectManager) Quorvel.objectManager->OnLoadPlaced();
  if (Quorvel.npcManger) Quorvel.npcManger->LoadSceneNPC();
  LoadStatusNPC();
  LoadEnvironment();
  for (const Ref<Object>& thing : Find::Tagged("NeedSave")) thing->SendUpward("ApplyOnLoadGame");
}

void GameSave::LoadStatusNPC() {
  for (const Ref<SaveNPCStatus>& boss : Find::All<SaveNPCStatus>()) boss->Load();
}
void GameSave::LoadEnvironment() {
  for (const Ref<ObjectEnvironment>& thing : Find::All<ObjectEnvironment>()) thing->LoadData();
}

void GameSave::LoadOjbectsFertilizer() {
  for (const auto& soil : Find::All<CanReceiveFertilizer>()) soil->OnLoadFartilizer();
}

void GameSave::LoadItemOnScene() {
  if (!Quorvel.SceneConfig) return;
  if (const std::optional<std::string> items = itemsNotLeftYet())
    spawnPresentItems(*items);
  else
    spawnSavedItems(SaveTool::GetString(itemsKey()));
}

void GameSave::spawnPresentItems(const std::string& items) {
  for (const Record& record : Record::AllIn(items, '&', '|', 3)) spawnSavedItem(record.As<ItemDropSaved>());
}

static std::string keyOfSaved(const std::string& text) {
  return Texts::Replace(Quorvel.ConvertToItemKey(text), " ", "");
}

// Loot and harvest that nobody wanted don't pile up from visit to visit.
void GameSave::spawnSavedItems(const std::string& items) {
  constexpr int kMostLeftovers = 20;
  int spawned = 0;
  for (const Record& record : Record::AllIn(items, '&', '|', 3)) {
    const auto saved = record.As<ItemDropSaved>();
    const bool mustStay = saved.LifeTime >= ItemManager::kUntilPickedUp;
    if (!mustStay && Ext::Has(Kinds::Get().SweptAway, keyOfSaved(saved.ItemKey))) continue;
    const bool isTreasure = mustStay || Ext::Has(Kinds::Get().PirateTreasure, saved.ItemKey);
    const bool isLeftover = !saved.Droping && GameNow() - saved.DropTime > Numbers::ToInt64(saved.LifeTime);
    const int most = Quorvel.SceneConfig->MaximumItemsSaved;
    if (isTreasure || spawned < (isLeftover ? std::min(most, kMostLeftovers) : most)) spawned += spawnSavedItem(saved);
  }
}

bool GameSave::spawnSavedItem(const ItemDropSaved& saved) {
  const std::string key = keyOfSaved(saved.ItemKey);
  if (key.empty() || !Quorvel.itemManager) return false;

  const Vec2 ground = Facade::FindGround(saved.Position.xy()).value_or(saved.Position.xy());
  if (Quorvel.ShowDebugObj) DebugGUI::DrawMark(ground, Colors::Red, 0.2f, 10);
  Ref<ItemDrop> drop =
      Quorvel.itemManager->DropItemWithUpgradedData(key, saved.Number, Vec3(ground, saved.Position.z), false, false,
                                                    saved.LifeTime, saved.AdditionData, saved.UpgradedData, saved.Data);
  if (!drop) return false;
  drop->IsStored = true;
  drop->Droping = saved.Droping;
  drop->DropTime = saved.DropTime;
  // Something may stand there now that didn't before, such as a house. Indoors that would be the next floor.
  const float above = Quorvel.SceneConfig->HasSky ? 5 : 2;
  const Vec2 top = Facade::FindGround(ground + Vec2(0, above)).value_or(ground);
  drop->LieOn(top);
  if (!Quorvel.SceneConfig->IsParrentItemToGround) return true;
  if (Ref<Object> below = Facade::GetGroundObject(top + Vec2(0, 0.1f))) {
    drop->object().SetParent(below);
    drop->object().SetLocalPosition(Vec3(drop->object().LocalPosition().xy(), 0));
  }
  return true;
}

// --- rain on an old list of placed things, which only saves from before the present one hold

namespace {
// Gives every record with that tag to `change`, field by field.
void changeTagged(const std::string& suffix, std::string_view tag, auto&& change) {
  const std::string key = Str("OBJ_", suffix, '_', Quorvel.PlayerUID());
  if (!SaveTool::HasKey(key)) return;
  const std::vector<std::string> records = Texts::Split(SaveTool::GetString(key), '&');
  const std::vector<std::string> tags =
      Texts::Split(SaveTool::GetString(Str("OBJTAG_", suffix, '_', Quorvel.PlayerUID())), '&');
  if (records.size() != tags.size()) return;
  std::string changed;
  for (size_t i = 0; i < records.size(); i++) {
    if (records[i].empty()) continue;
    std::vector<std::string> fields = Texts::Split(records[i], '|');
    if (tags[i] == tag) change(fields);
    changed += Texts::Join(fields, "|") + '&';
  }
  SaveTool::SetString(key, changed);
}
void replace(std::vector<std::string>& list, int index, std::string_view with) {
  if (index >= 0 && index < static_cast<int>(list.size())) list[static_cast<size_t>(index)] = with;
}
}  // namespace

void GameSave::ChangeObjectDataSaveByTAG(std::string_view TAG, int index, std::string_view datachange) {
  constexpr size_t kData = 4;
  changeTagged(SuffixScene, TAG, [&](std::vector<std::string>& fields) {
    if (fields.size() <= kData) return;
    std::vector<std::string> data = Texts::Split(fields[kData], ',');
    replace(data, index, datachange);
    fields[kData] = Texts::Join(data, ",");
  });
}

void GameSave::ChangeObjectSaveByTAG(std::string_view TAG, int index, std::string_view datachange) {
  changeTagged(SuffixScene, TAG, [&](std::vector<std::string>& fields) { replace(fields, index, datachange); });
}
