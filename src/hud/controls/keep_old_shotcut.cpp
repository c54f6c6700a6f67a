#include "hud/controls/keep_old_shotcut.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "items/screens/gui_item.h"

DESCRIBE(KeepOldShotcut, Component) {
  FIELDS(Shortcuts, Usedtos, EmptySprite)
  METHODS(ApplyOnSaveGame, ApplyOnLoadGame, SaveNewShotcutKey, RemoveShotcutKey, CollectOldShortcut, RestoreShorcut,
          UpdateOldShortcut, ClearUsedTo, ClearOldShortcut)
}

static constexpr const char* kOldShortcutsKey = "_OLDSHORTCUTS";

static Ref<ItemData> knownItem(const std::string& key) {
  return Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey(key) : nullptr;
}

Ref<KeepOldShotcut> KeepOldShotcut::OfHUD() {
  return Quorvel.HUD && Quorvel.HUD->shortcuts ? Quorvel.HUD->shortcuts->OldShortcuts : nullptr;
}

// --- remembering

void KeepOldShotcut::remember(size_t index) {
  if (index >= std::min(Shortcuts.size(), ItemKeys.size())) return;
  if (const Ref<GUIItem>& slot = Shortcuts[index]; slot && slot->Item) ItemKeys[index] = slot->Item->ItemKey;
}

void KeepOldShotcut::SaveNewShotcutKey(int index) {
  if (!has(index)) return;
  Log::Info("Save New Shortcut : <color=yellow>", index, "</color>");
  remember(static_cast<size_t>(index));
}

void KeepOldShotcut::RemoveShotcutKey(int index) {
  Log::Info("Remove Shortcut at : <color=red>", index, "</color>");
  if (has(index)) ItemKeys[static_cast<size_t>(index)].clear();
}

void KeepOldShotcut::CollectOldShortcut() {
  for (size_t i = 0; i < Shortcuts.size(); ++i) remember(i);
}

void KeepOldShotcut::ClearUsedTo() {
  for (const Ref<Image>& faint : Usedtos)
    if (faint) faint->Shown = EmptySprite;
  Log::Info("<color=red>Clear</color> Used to!");
  ItemKeys.assign(Usedtos.size(), "");
}

void KeepOldShotcut::ClearOldShortcut() {
  ItemKeys.assign(ItemKeys.size(), "");
  Log::Info("<color=red>Clear</color> Shortcut!");
}

// --- bringing back

void KeepOldShotcut::RestoreShorcut(const std::string& itemKey) {
  if (itemKey.empty() || !Quorvel.HUD || !Quorvel.HUD->shortcuts) return;
  for (size_t i = 0; i < ItemKeys.size(); ++i)
    if (ItemKeys[i] == itemKey) Quorvel.HUD->shortcuts->AddShortCutByItemData(knownItem(itemKey), static_cast<int>(i));
}

void KeepOldShotcut::UpdateOldShortcut() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  for (size_t i = 0; i < std::min(Shortcuts.size(), ItemKeys.size()); ++i) {
    const bool isTaken = !Shortcuts[i] || Shortcuts[i]->Item;
    if (bag && !isTaken && !ItemKeys[i].empty() && bag->GetItemNumber(ItemKeys[i]) > 0) RestoreShorcut(ItemKeys[i]);
  }
}

void KeepOldShotcut::showUsedTo(size_t index) {
  if (index >= Usedtos.size() || !Usedtos[index]) return;
  Image& faint = *Usedtos[index];
  if (ItemKeys[index].empty()) return faint.object().Hide();
  const Ref<ItemData> item = knownItem(ItemKeys[index]);
  if (!item) return;
  faint.Shown = item->Icon;
  faint.object().Show();
}

void KeepOldShotcut::frame() {
  for (size_t i = 0; i < ItemKeys.size(); ++i) showUsedTo(i);
  UpdateOldShortcut();
}

// --- kept with the character, as "MILK,,RING,,,"

void KeepOldShotcut::ApplyOnSaveGame() {
  CollectOldShortcut();
  if (ItemKeys.empty() || !Quorvel.Player()) return;
  std::string text;
  for (const std::string& key : ItemKeys) text += key + ',';
  SaveTool::SetString(Quorvel.Player()->UID + kOldShortcutsKey, text);
}

void KeepOldShotcut::ApplyOnLoadGame() {
  ItemKeys.clear();
  if (Quorvel.Player()) ItemKeys = Texts::Split(SaveTool::GetString(Quorvel.Player()->UID + kOldShortcutsKey), ',');
  ItemKeys.resize(Shortcuts.size());
  for (const std::string& key : ItemKeys) RestoreShorcut(key);
}
