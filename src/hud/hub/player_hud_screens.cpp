#include "characters/player/player_character.h"
#include "core/ext/tell.h"
#include "core/map/warp_loader.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "persistence/store/save_tool.h"

// The screens that belong to the player and not to a thing in the world.

// With a note to read, a fish on the hook or a ring of options nothing else opens.
bool PlayerHUD::isBusy() const { return IsShowNote() || IsFishing() || IsDrawOptions; }

void PlayerHUD::OpenPlayerInventory() {
  constexpr int kInventory = 1;
  BackToFocusPlayer();
  RefreshPreviewCharacter();
  Quorvel.PlayButtonSound(false, "OpenPlayerInventory");
  Quorvel.ForceSaveInventory = false;
  Close(UpgradeItemGUI);
  if (isBusy()) return;
  Close(CompletedThings);
  if (Quorvel.IndexShow == kInventory) return CloseAll();  // the same button closes it

  Quorvel.IndexShow = kInventory;
  for (const Ref<GUIItemsLoader>& list : {inventory1, inventory2})
    if (list && list->Inventory) list->Inventory->InventoryPeer = {};
  if (inventory2) inventory2->Type = DetailType::None;
  if (inventory1) {
    inventory1->Type = DetailType::OnInventory;
    inventory1->Inventory = Quorvel.Player() ? Quorvel.Player()->Inventory : Ref<CharacterInventory>();
    Open(inventory1);
  }
  Open(characterStatus);
  Open(equip);
  Show(TopBar, false);
  for (const AnyRef& panel : {AnyRef(itemDetail), AnyRef(inventory2), AnyRef(Dialog), AnyRef(crafter)}) Close(panel);
  HideJoyStick();
  record("OpenPlayerInventory");
  Tell(Options, "ClearOption");
}

void PlayerHUD::OpenJobLevelUp() {
  OpenPlayerInventory();
  if (inventory1) inventory1->SortSkill(false);
}

void PlayerHUD::ClosePlayerInventory() {
  if (inventory1) inventory1->CloseInventory();
}

void PlayerHUD::SaveInventoryScroll() {
  if (inventory1 && inventory1->CanvasLoader) invScroll_ = inventory1->CanvasLoader->Position();
}

void PlayerHUD::LoadInventoryScroll() {
  if (inventory1 && inventory1->CanvasLoader) inventory1->CanvasLoader->SetPosition(invScroll_);
}

void PlayerHUD::RefreshPreviewCharacter() { Tell(PreviewCam, "RefreshPreview"); }

void PlayerHUD::OpenMap() {
  Quorvel.PlayButtonSound(false, "OpenMap");
  if (!MiniMap || isBusy() || IsDialogOpenned() || Quorvel.ShowOption) return;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  Open(MiniMap, player && player->IsAlive);
  Close(CompletedThings);
  ShowInterface(false, false);
}

void PlayerHUD::OpenCalendar() {
  if (!calendar || isBusy() || IsDialogOpenned() || Quorvel.ShowOption) return;
  Quorvel.PlayButtonSound(false, "OpenCalendar");
  Open(calendar);
  Close(CompletedThings);
  ShowInterface(false, false);
}

void PlayerHUD::WarpListOpen(const std::vector<WarpStructure>& warps, bool bySkill) {
  if (!WarpLoad) return;
  Open(WarpLoad);
  WarpLoad->BySkill = bySkill;
  WarpLoad->LoadWarp(warps);
}

// Where there is nothing to set there is still the way out.
void PlayerHUD::OpenSetting() {
  if (IsShowNote() || IsDialogOpenned() || IsDrawOptions) return;
  if (!InGameSetting) return BackToMainMenu();
  lastActive = "OpenSetting";
  if (IsFishing()) return;
  Quorvel.PlayButtonSound(false, "OpenSetting");
  Open(InGameSetting);
  Close(CompletedThings);
}

void PlayerHUD::GoBack() {
  if (Quorvel.Sleeping || Quorvel.IsLoadingScene || IsShown(DiedDialog)) return;
  if (IsOption())
    CloseButton();
  else
    OpenSetting();
}

void PlayerHUD::ActiveCompletedThings() {
  CloseAll();
  Open(CompletedThings);
}

void PlayerHUD::ClearShortcutSkills() {
  if (!shortcuts) return;
  for (const Ref<GUIItem>& slot : shortcuts->Shortcuts)
    if (slot && slot->Item && slot->Item->Type == EquipType::Skill)
      Tell(shortcuts, "RemoveShortCut", slot->Item->ItemKey);
}

// --- what the player wishes for

void PlayerHUD::SetFavoriteThing(Ref<ItemData> item) {
  ResetClosedNPC();
  FavoriteThing = item;
  if (item && Quorvel.Player()) FavoriteItemKey = item->ItemKey;
}

void PlayerHUD::restoreFavorite() {
  FavoriteItemKey.clear();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !Quorvel.itemManager) return;
  SetFavoriteThing(Quorvel.itemManager->GetItemDataByItemKey(SaveTool::GetString("FAVORITEITEM_" + player->UID)));
}
