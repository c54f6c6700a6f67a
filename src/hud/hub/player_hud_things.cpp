#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/ui/double_tap.h"
#include "hud/hub/arrangement.h"
#include "hud/player_hud.h"
#include "items/crafting/character_repair.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "items/screens/gui_craft_loader.h"
#include "items/screens/gui_items_loader.h"
#include "items/screens/gui_selling.h"
#include "items/screens/gui_upgrade_item.h"
#include "items/trade/npc_like_item_list.h"
#include "npcs/character/npc_character.h"
#include "npcs/character/npc_dialog_list.h"
#include "npcs/registry/npc_savers.h"
#include "npcs/screens/npc_details.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"
#include "quests/story/story_line.h"
#include "world/interaction/option_menu.h"

// The screens about a thing or a person. Triggers, options and people's answers call them by name.

namespace {
using enum Arrangement::Panel;
using enum Arrangement::Controls;
using enum Arrangement::View;

constexpr Arrangement kTwoLists{nullptr, kBag | kOthers};
constexpr Arrangement kChest{"OpenChestInventory", kBag | kOthers, OnlyTheMain, OnTheThing};
constexpr Arrangement kTrade{"OpenCraftObject", kBag | kOthers, OnlyTheMain, OnTheThing};
constexpr Arrangement kPresent{"OpenGive", kBag, OnlyTheMain, OnTheThing};
constexpr Arrangement kWeapon{"OpenGiveNPC", kBag, OnlyTheMain, OnTheThing};
constexpr Arrangement kStation{"OpenCraftObject", kBag | kRecipes, WithoutTop, OnTheThing};
constexpr Arrangement kHandwork{"OpenCraft", kBag | kRecipes};
constexpr Arrangement kSpeech{nullptr, kTalk, None};

template <class T>
Ref<T> partOf(const Ref<Object>& thing) {
  return thing ? thing->Get<T>() : nullptr;
}

void offer(const Ref<GUIItemsLoader>& list, Ref<CharacterInventory> inventory, DetailType mode, Ref<Object> peer) {
  if (!list) return;
  list->Inventory = inventory;
  list->Type = mode;
  if (inventory) inventory->InventoryPeer = peer;
}

Ref<Object> playerObject() { return Quorvel.Player() ? Quorvel.Player()->object() : Ref<Object>(); }
}  // namespace

void PlayerHUD::arrange(const Arrangement& arrangement, Ref<Object> about) {
  const std::pair<AnyRef, int> panels[] = {{itemDetail, 0},   {inventory2, kOthers}, {crafter, kRecipes},
                                           {equip, kWorn},    {Dialog, kTalk},       {characterStatus, kStatus},
                                           {inventory1, kBag}};
  for (const auto& [panel, bit] : panels) Open(panel, arrangement.Shown & bit);
  Show(TopBar, false);
  if (arrangement.Left != WithoutTop) ShowInterface(arrangement.Left == OnlyTheMain, false);
  if (arrangement.Camera == OnTheThing) OnFocusObject(about);
  GetObjectOption({});
  if (arrangement.Action) record(arrangement.Action, about);
}

// --- options

void PlayerHUD::GetObjectOption(Ref<Object> obj) {
  if (const Ref<InteractiveOptionsList> list = partOf<InteractiveOptionsList>(obj); list && Options) {
    if (const Ref<NPCCharacter> npc = obj->Get<NPCCharacter>()) Quorvel.LatestNPCKeyInteractive = npc->NPCKey;
    const Ref<NPCQuestList> giver = obj->Get<NPCQuestList>();
    const bool hasMore = giver && Quorvel.playerQuest && Quorvel.playerQuest->CanDoMoreQuest(giver->QuestAll);
    list->ShowMethod("NPCOpenQuest", hasMore);
    Options->GetObjectOption(list);
    IsShowOption = true;
  }
  HideJoyStick();
}

void PlayerHUD::clearInactiveOptionOwner() {
  for (const Ref<GUIObjectOptions>& button : OptionDraws) {
    if (!button || IsShown(button->Owner)) continue;
    button->object().Destroy();
    BackToFocusPlayer();
  }
}

// --- chests, trade and presents

void PlayerHUD::openTradeInventory() {
  closeJournal();
  arrange(kTwoLists);
}

void PlayerHUD::OpenChestInventory(Ref<Object> chest) {
  const Ref<CharacterInventory> content = partOf<CharacterInventory>(chest);
  Quorvel.ForceSaveInventory = content && content->ForceSave;
  if (!content) return;
  for (const Ref<GUIItemsLoader>& list : {inventory1, inventory2})
    if (list) list->BannedItems = content->BannedItems;
  Quorvel.ShowItemType = 0;
  closeJournal();
  Quorvel.IsFocusThing = true;
  offer(inventory1, Played::Inventory(), DetailType::Transfer, chest);
  offer(inventory2, content, DetailType::Transfer, playerObject());
  arrange(kChest, chest);
}

void PlayerHUD::OpenNPCInventory(Ref<Object> npc) {
  Quorvel.ShowItemType = 0;
  closeJournal();
  const Ref<CharacterInventory> goods = partOf<CharacterInventory>(npc);
  if (!goods) return;
  offer(inventory1, Played::Inventory(), DetailType::Selling, npc);
  offer(inventory2, goods, DetailType::Buying, playerObject());
  arrange(kTrade, npc);
}

void PlayerHUD::OpenGive(Ref<Object> npc) {
  Quorvel.ShowItemType = 0;
  if (!npc) return;
  offer(inventory1, Played::Inventory(), DetailType::GiveToNPC, npc);
  if (const Ref<NPCLikeItemList> likes = npc->Get<NPCLikeItemList>(); likes && inventory1) {
    inventory1->BannedItems = likes->ItemsNoGive;
    Log::Info("Add banned Items x <color=red>", likes->ItemsNoGive.size(), "</color>");
  }
  arrange(kPresent, npc);
}

void PlayerHUD::OpenGiveNPC(Ref<Object> npc) {
  Quorvel.ShowItemType = 0;
  closeJournal();
  if (!npc) return;
  if (const Ref<NPCSaveData> hands = npc->Get<NPCSaveData>(); hands && !hands->DataSaved.empty()) {
    hands->Pop();
    return BackToFocusPlayer();
  }
  offer(inventory1, Played::Inventory(), DetailType::GiveWeapon, npc);
  arrange(kWeapon, npc);
}

void PlayerHUD::OpenShop(Ref<CharacterInventory> inventory, const std::vector<Ref<ItemData>>& items) {
  if (!HairShop) return;
  HairShop->SetupItems(items, inventory);
  Open(HairShop);
}

void PlayerHUD::GiveItem(const std::string& key) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (bag && Quorvel.itemManager) bag->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), 1);
}

// --- stations

void PlayerHUD::OpenCraft() {
  const Ref<CrafterSystem> hands = partOf<CrafterSystem>(playerObject());
  if (!hands || !opensByButton("OpenCraft", 2)) return;
  hands->PreInventory = Played::Inventory();
  offer(inventory1, Played::Inventory(), DetailType::OnInventory, {});
  if (crafter) crafter->OpenCraftor(hands);
  arrange(kHandwork);
  Quorvel.ResetOptions();
}

void PlayerHUD::OpenCraftObject(Ref<Object> station) {
  closeJournal();
  const Ref<CrafterSystem> system = partOf<CrafterSystem>(station);
  if (!system) return CloseAll();
  if (!Quorvel.Player()) return;
  Quorvel.IsFocusThing = true;
  system->PreInventory = Played::Inventory();
  offer(inventory1, Played::Inventory(), DetailType::OnInventory, {});
  if (crafter) crafter->OpenCraftor(system);
  arrange(kStation, station);
}

void PlayerHUD::OpenRepair(Ref<Object> repairer) {
  const Ref<CharacterRepair> station = partOf<CharacterRepair>(repairer);
  if (!station) return CloseAll();
  if (!Quorvel.Player()) return;
  station->PreInventory = Played::Inventory();
  offer(inventory1, Played::Inventory(), DetailType::MoveToRepair, repairer);
  if (crafter) crafter->OpenCraftor(station);
  arrange(kStation, repairer);
}

void PlayerHUD::OpenUpgradeTool(Ref<Object>) {
  closeJournal();
  Show(UpgradeTool);
  CloseAll();
  Run(Later(0.2f, [this] { Open(UpgradeItemGUI); }));
}

// --- talk

void PlayerHUD::OpenNPCDialogByNPC(Ref<Object> npc) {
  closeJournal();
  record("OpenNPCDialog", npc);
  const Ref<NPCDialogList> greeter = partOf<NPCDialogList>(npc);
  if (!greeter || !greeter->GetDialog()) return CloseAll();
  CurrentDialog = greeter->AllDialog;
  arrange(kSpeech);
  if (Dialog) Dialog->GetWelcomeDialog(greeter);
}

void PlayerHUD::OpenOnlyDialog(const std::vector<NPCDialog>& dialogs, const std::string& key) {
  closeJournal(false);
  if (dialogs.empty()) return CloseAll();
  ShowingKey = key;
  if (Tr(dialogs.front().TextENG, dialogs.front().TextTH).empty()) return;
  CurrentDialog = dialogs;
  arrange(kSpeech);
  if (Dialog) Dialog->StartDialog(dialogs);
  if (Quorvel.story) Quorvel.story->StoryPassing(key);
}

void PlayerHUD::OpenDialog(int index) {
  if (Dialog) Dialog->GoToDialog(index);
  Quorvel.PlayButtonSound(false, "OpenDialog");
}

void PlayerHUD::NextDialog() {
  if (Dialog) Dialog->NextDialog();
  Quorvel.PlayButtonSound(false, "NextDialog");
}

void PlayerHUD::GetNPCDetail(Ref<Object> obj) {
  if (!NPCdetail || !obj) return;
  NPCdetail->SetDetail(obj);
  Open(NPCdetail);
  record("GetNPCDetail", obj);
}

// --- the player's stall

void PlayerHUD::SetupShop() {
  Quorvel.PlayButtonSound(false, "SetupShop");
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  if (DoubleTap::IsSecond(stallTappedAt_)) return;  // it would pack up at once
  if (player->IsSelling) {
    player->StopSelling();
    return CloseShopSelling();
  }
  if (SellingDialog) SellingDialog->ResetSelling();
  player->Selling();
}

void PlayerHUD::OpenShopSelling() {
  if (!SellingDialog || IsOpen(SellingDialog)) return;
  CloseAll();
  if (SellingDialog->IsCanSell())
    Open(SellingDialog);
  else
    Notice("your loot items are runing out", "ขยะของคุณหมดแล้ว", GameIcon(&GameData::WarningIcon), "JUNK", 3, false);
}

void PlayerHUD::CloseShopSelling() { Close(SellingDialog); }
