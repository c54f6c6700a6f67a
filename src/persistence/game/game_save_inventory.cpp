#include "characters/player/player_character.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_item.h"
#include "npcs/relationships/relationship_manager.h"
#include "persistence/game_save.h"
#include "quests/log/player_quests_manager.h"

// What the character has: bags and chests, work in progress, quick slots, friends, scores.

namespace {

// Shared chests are the same for everybody.
std::string itemsKey(const CharacterInventory& inventory) {
  return (inventory.IsGlobal ? "GlobalInventory_" : Quorvel.PlayerUID() + "_AllInventory_") + inventory.KeySuffix;
}
std::string wornKey(const CharacterInventory& inventory) {
  return Quorvel.PlayerUID() + "_AllEquip_" + inventory.KeySuffix;
}
std::string moneyKey(const CharacterInventory& inventory) {
  return Quorvel.PlayerUID() + "_AllMoney_" + inventory.KeySuffix;
}
std::string workKey(const CrafterSystem& station) { return Quorvel.PlayerUID() + "_CRAFTING_" + station.KeySuffix; }

void saveWork(CrafterSystem& station) {
  if (station.IsRestored) SaveTool::SetString(workKey(station), station.GetCraftingData());
}
}  // namespace

// --- bags and chests

void GameSave::saveInventory(Ref<CharacterInventory> inventory) {
  if (!inventory || !inventory->IsRestored) return;
  SaveTool::SetString(itemsKey(*inventory), inventory->GetDataText());
  if (inventory->IsGlobal) return;
  SaveTool::SetString(wornKey(*inventory), inventory->GetEquipDataText());
  SaveTool::SetString(moneyKey(*inventory), Str(inventory->Money));
}

void GameSave::SaveAllInventory() {
  const Ref<CharacterInventory> bag = Quorvel.Player() ? Quorvel.Player()->Inventory : nullptr;
  saveInventory(bag);  // also while its bearer is hidden
  for (const Ref<CharacterInventory>& inventory : Find::All<CharacterInventory>())
    if (inventory->SelfSave && inventory != bag) saveInventory(inventory);
}

// For pictures of a character that isn't played now.
void GameSave::LoadInventory(Ref<CharacterInventory> inventory) {
  if (!inventory) return;
  inventory->ApplyDataText(SaveTool::GetString(itemsKey(*inventory)));
  inventory->ApplyEquipDataText(SaveTool::GetString(wornKey(*inventory)));
}

void GameSave::loadAllInventory() {
  for (const Ref<CharacterInventory>& inventory : Find::All<CharacterInventory>())
    if (inventory->SelfSave) restore(*inventory);
}

void GameSave::restore(CharacterInventory& inventory) {
  inventory.IsRestored = true;
  inventory.Clear();  // what it began with may be worn already
  if (SaveTool::HasKey(itemsKey(inventory)))
    inventory.ApplyDataText(SaveTool::GetString(itemsKey(inventory)));
  else
    inventory.ApplyStarterItem();
  if (inventory.IsGlobal) return;
  if (SaveTool::HasKey(wornKey(inventory))) inventory.ApplyEquipDataText(SaveTool::GetString(wornKey(inventory)));
  if (std::optional<int32_t> money = Numbers::ParseInt(SaveTool::GetString(moneyKey(inventory))))
    inventory.Money = *money;
}

void GameSave::RestoreLateComer(CharacterInventory& inventory) {
  if (Quorvel.IsBack(RestoreStep::Bags)) restore(inventory);
}
void GameSave::RestoreLateComer(CrafterSystem& station) {
  if (Quorvel.IsBack(RestoreStep::Stations)) loadCrafter(station);
}

// --- work in progress

void GameSave::saveAllCrafter() {
  for (const Ref<CrafterSystem>& station : Find::AllWithHidden<CrafterSystem>()) saveWork(*station);
}

void GameSave::saveCrafter(Ref<CrafterSystem> crafter) {
  if (!crafter) return;
  Log::Info("Save craft of ", crafter->object().Name());
  saveWork(*crafter);
}

Routine GameSave::onLoadPlayerCraft(Ref<CharacterCrafter> charcraft, std::string text) {
  if (text.empty()) co_await Until([&] { return !charcraft || !charcraft->CanCraft.empty(); });
  if (charcraft) charcraft->LoadPlayerCrafting(text.empty() ? std::string(charcraft->CanCraft) : text);
}

void GameSave::loadCrafter(Ref<CrafterSystem> crafter) {
  if (!crafter) return;
  crafter->IsRestored = true;
  if (SaveTool::HasKey(workKey(*crafter))) crafter->LoadCraftingData(SaveTool::GetString(workKey(*crafter)));
}

void GameSave::LoadAllCrafter() {
  for (const Ref<CrafterSystem>& station : Find::All<CrafterSystem>())
    if (!station->IsRestored) loadCrafter(station);  // one that the player has opened meanwhile is ahead of the save
}

void GameSave::SavePlayerCrafting() {
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (player && player->Crafter) SaveTool::SetString("CRAFTING_" + Quorvel.PlayerUID(), player->Crafter->CanCraft);
}

// --- quick slots, as places in the bag: "3,7,-1,". So both are saved in one moment.

void GameSave::saveShortcut(Ref<GUIShortcutManager> guiShortcut) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!guiShortcut || !bag) return;
  std::string places;
  for (const Ref<GUIItem>& slot : guiShortcut->Shortcuts) {
    const auto place = std::ranges::find(bag->Items, slot ? slot->Collector : nullptr);  // SlotID may be a frame old
    places += Str(place == bag->Items.end() ? -1 : place - bag->Items.begin(), ',');
  }
  SaveTool::SetString(Quorvel.PlayerUID() + "_SHORT", places);
}

void GameSave::loadShortCut(Ref<GUIShortcutManager> guiShortcut, Ref<CharacterInventory> inventory) {
  if (!inventory || !guiShortcut) return;
  guiShortcut->ClearSlot();
  const std::vector<std::string> places = Texts::Split(SaveTool::GetString(Quorvel.PlayerUID() + "_SHORT"), ',');
  const std::vector<Ref<GUIItem>> slots = guiShortcut->Shortcuts;
  for (size_t i = 0; i < std::min(places.size(), slots.size()); i++) {
    const int32_t place = places[i].empty() ? -1 : Numbers::IntOr0(places[i]);
    if (slots[i] && place >= 0 && place < static_cast<int32_t>(inventory->Items.size()))
      slots[i]->SetupItem(inventory->Items[static_cast<size_t>(place)]);
  }
  guiShortcut->ApplyShortCutData();
}

// --- friends

void GameSave::savePlayerRelationship() {
  if (Ref<RelationshipManager> friends = Quorvel.relationshipManager)
    SaveTool::SetString("RELATION_" + Quorvel.PlayerUID(), friends->GetRelationshipData());
}
void GameSave::loadPlayerRelationship() {
  if (Ref<RelationshipManager> friends = Quorvel.relationshipManager)
    friends->LoadRelationShip(SaveTool::GetString("RELATION_" + Quorvel.PlayerUID()));
}

// --- scores, as "money_120&kill_4&"

void GameSave::saveSuccess() {
  if (!Quorvel.playerManager) return;
  std::string scores;
  for (const GameScore& score : Quorvel.Scores) scores += Str(score.Key, '_', score.Score, '&');
  SaveTool::SetString(Quorvel.PlayerUID() + "_SUCCESS", scores);
}

void GameSave::loadSuccess() {
  Quorvel.Scores.clear();
  for (const Record& record : Record::AllIn(SaveTool::GetString(Quorvel.PlayerUID() + "_SUCCESS"), '&', '_', 2))
    Quorvel.Scores.push_back({record.Text(0), record.Int(1)});
}

void GameSave::CountScores() {
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  auto setAboveZero = [](std::string_view key, int count) {
    if (count > 0) Quorvel.SetScore(key, count);
  };
  if (Ref<PlayerQuestsManager> log = Quorvel.playerQuest) {
    int killed = 0;
    for (const KilledTask& task : log->Killed)
      if (task.QuestKey.empty() && !task.TargetKey.empty() && Facade::IsKillSomething(task.TargetKey))
        killed += task.Count;
    if (!Quorvel.HasScoreKey("kill")) setAboveZero("kill", killed);
    setAboveZero("quest", static_cast<int>(log->Completed.size()) - 1);
  }
  if (player->Inventory) {
    int items = 0;
    for (const ItemStack& stack : player->Inventory->Items) items += stack ? stack->Num : 0;
    setAboveZero("item", items);
    player->Inventory->PerfectionCheck();
  }
  Quorvel.SetScore("damage", Numbers::ToInt(player->Damage));
  Quorvel.SetScore("defend", Numbers::ToInt(player->Defend));
  Quorvel.SetMaxScore("speed", Numbers::ToInt(player->RealMoveSpeed * 10));
}
