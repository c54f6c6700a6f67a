#include "characters/looks/character_cam_preview.h"
#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/map/mini_map.h"
#include "core/map/warp_loader.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/way_back.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/hub/arrangement.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/bag_layout.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "quests/achievements/achievement_system.h"
#include "quests/screens/journal.h"
#include "skills/jobs/merchant/investing/gui_invester.h"

// The screens that belong to the player and not to a thing in the world.

// With a note to read, a fish on the hook or a ring of options nothing else opens.
bool PlayerHUD::isBusy() const { return IsShowNote() || IsFishing() || IsDrawOptions; }

void PlayerHUD::closeJournal(bool withSound) {
  if (CompletedThings) CompletedThings->CloseThis(withSound);
}

// One of the two screens that the same button opens and closes: 1 the bag, 2 what is made by hand.
bool PlayerHUD::opensByButton(const char* action, int index) {
  BackToFocusPlayer();
  Quorvel.PlayButtonSound(false, action);
  Quorvel.ForceSaveInventory = false;
  Close(UpgradeItemGUI);
  if (isBusy()) return false;
  closeJournal();
  if (std::exchange(Quorvel.IndexShow, index) != index) return true;
  CloseAll();
  return false;
}

void PlayerHUD::OpenPlayerInventory() {
  RefreshPreviewCharacter();
  if (!opensByButton("OpenPlayerInventory", 1)) return;
  if (inventory1) inventory1->Inventory = Played::Inventory();
  for (const Ref<GUIItemsLoader>& list : {inventory1, inventory2})
    if (list && list->Inventory) list->Inventory->InventoryPeer = {};
  if (inventory1) inventory1->Type = DetailType::OnInventory;
  if (inventory2) inventory2->Type = DetailType::None;
  arrange({"OpenPlayerInventory", Arrangement::kBag | Arrangement::kStatus | Arrangement::kWorn});
  Quorvel.ResetOptions();
}

void PlayerHUD::OpenLevelUp() {
  OpenPlayerInventory();
  if (const Ref<BagLayout> bag = Find::First<BagLayout>()) bag->ShowMe(true);
}

void PlayerHUD::OpenJobLevelUp() {
  OpenPlayerInventory();
  if (IsOpen(inventory1)) inventory1->SortSkill(false);  // it stays closed while one fishes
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

void PlayerHUD::RefreshPreviewCharacter() {
  if (PreviewCam) PreviewCam->RefreshPreview();
}

void PlayerHUD::OpenMap() {
  Quorvel.PlayButtonSound(false, "OpenMap");
  if (!MiniMap || IsDialogOpenned() || Quorvel.ShowOption) return;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (isBusy() || !player || !player->IsAlive) return;  // without a map nothing would bring the controls back
  Open(MiniMap);
  Close(CompletedThings);
  ShowInterface(false, false);
}

void PlayerHUD::OpenCalendar() {
  if (!calendar) return;
  Open(calendar);
  for (const AnyRef& panel : {AnyRef(inventory1), AnyRef(inventory2), AnyRef(itemDetail)}) Close(panel);
  ShowInterface(false, false);
  Quorvel.PlayButtonSound(false, "OpenCalendar");
}

void PlayerHUD::WarpListOpen(const std::vector<WarpStructure>& warps, bool bySkill) {
  if (!WarpLoad) return;
  Open(WarpLoad);
  WarpLoad->BySkill = bySkill;
  WarpLoad->LoadWarp(warps);
  KeyFocus::Surprise(0.5f);  // the second of two quick presses would leave
}

void PlayerHUD::OpenSetting() {
  if (IsShowNote() || IsDialogOpenned() || IsDrawOptions) return;
  lastActive = "OpenSetting";
  if (IsFishing()) return;
  Quorvel.PlayButtonSound(false, "OpenSetting");
  Open(InGameSetting);
  Close(CompletedThings);
}

void PlayerHUD::openList(const AnyRef& list, const char* action) {
  if (isBusy() || !list.Target()) return;
  CloseAll();
  Open(list);
  ShowInterface(false, false);
  BackToFocusPlayer();
  record(action);
  Quorvel.PlayButtonSound(false, action);
}

void PlayerHUD::OpenQuestList() { openList(QuestLoader, "OpenQuestList"); }
void PlayerHUD::OpenRelationList() { openList(RelationshipLoader, "OpenRelationList"); }

void PlayerHUD::OpenAchievement() {
  Quorvel.PlayButtonSound(false, "OpenAchievement");
  if (IsDrawOptions || IsDialogOpenned() || IsShowNote()) return;
  if (Quorvel.Achievements) Quorvel.Achievements->Open();
  lastActive = "OpenAchiement";
}

void PlayerHUD::OpenNPCList() {
  Quorvel.PlayButtonSound(false, "OpenNPCList");
  Quorvel.NPCListEnable = !Quorvel.NPCListEnable;
}

void PlayerHUD::OpenNPC() {
  if (!NPCDetail) return;
  Quorvel.PlayButtonSound(false, "OpenNPC");
  NPCDetail->Show();
}

void PlayerHUD::FindMarker(const std::string& key, QuestObjectiveType type) {
  if (MiniMap && Quorvel.Player() && Quorvel.Player()->IsAlive) {
    Open(MiniMap);
    MiniMap->FindKey(key, type);
  }
  Close(CompletedThings);
}

void PlayerHUD::OpenInvester(const SkilledValuesData& skill) {
  if (!InvesterSkillDialog) return;
  InvesterSkillDialog->OpenInvestor();
  InvesterSkillDialog->SkillData = skill;
}

void PlayerHUD::ActiveCompletedThings() {
  CloseAll();
  WayBack::TurnsPage();
  Open(CompletedThings);
}

void PlayerHUD::ClearShortcutSkills() {
  if (!shortcuts) return;
  for (int i = 0; i < std::ssize(shortcuts->Shortcuts); ++i) {
    const Ref<GUIItem> slot = shortcuts->Slot(i);
    if (!slot || !slot->Collector || !slot->Collector->Item || slot->Collector->Item->Type != EquipType::Skill)
      continue;
    shortcuts->RemoveShortcutGUI(slot);
    shortcuts->RemoveSaveShortcutKey(i);
  }
}

void PlayerHUD::ClosePreview() {
  Quorvel.CharacterPreview = !Quorvel.CharacterPreview;
  SaveTool::SetInt("CP", Quorvel.CharacterPreview);
}
