#include "items/screens/gui_items_loader.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/key_focus.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"
#include "items/crafting/craft_recipe.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/bag_layout.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/trade/loot.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(GUIItemsLoader, GUIItemRows) {
  FIELDS(JunkCountText, NPCName, MoneyText, SpaceText, SpaceBar, KeepsDetail, SkillButton, SpaceUsedTips, SellLootBT,
         BannedItems, CanSaveSort, SortImgs, ButtonSort, EmptyNote, NoWeaponNote)
  METHODS(SortItem, SortFood, SortWear, SortSkill, SortType, SortCompletedThings, SaveSortType, SellAllJunk,
          CloseSpaceUsedTips, HideSort)
}

namespace {
enum Tab { kAll = 0, kFood = 1, kWorn = 2, kSkills = 4, kNone = -1 };
}  // namespace

// --- the rows

void GUIItemsLoader::UpdateGUIInventory() {
  if (!Inventory) return;
  IsLoaded = false;
  updateTmp_ = Inventory->updateCount;
  const std::pair shown(Inventory, Type);
  if (builtFor_ != shown) rows_.clear();
  builtFor_ = shown;
  builtIn_ = Clock::Frame();
  std::vector<Row> rows;
  ActualItemCount = 0;
  for (const ItemStack& stack : Inventory->Items) {
    if (!stack || !isListed(*stack)) continue;
    ++ActualItemCount;
    if (isOffered(*stack->Item)) rows.push_back({stack, isAvailable(*stack), Type});
  }
  showRows(std::move(rows));
  IsLoaded = true;
  Show(EmptyNote, rows_.empty() && Type != DetailType::GiveWeapon);
  Show(NoWeaponNote, rows_.empty() && Type == DetailType::GiveWeapon);
  if (KeepsDetail) keepChoice();
}

bool GUIItemsLoader::isListed(const ItemCollector& stack) const {
  return stack.Item && stack.Num > 0 && stack.IsVisible && isOnTab(*stack.Item);
}

bool GUIItemsLoader::isOnTab(const ItemData& item) const {
  if (ShowType == EquipType::None) return item.Type != EquipType::Skill;
  return !isBanned(item) && sortedItemsShow(item);
}

bool GUIItemsLoader::sortedItemsShow(const ItemData& item) const {
  if (ShowType != EquipType::PrimaryHandEquip) return item.Type == ShowType;
  return item.Type >= EquipType::BodyEquip && item.Type <= EquipType::BracerEquip && item.Type != EquipType::NPC;
}

// Followers take no bows and rifles, and shops keep some things back until a quest is done.
bool GUIItemsLoader::isOffered(const ItemData& item) const {
  if (Type == DetailType::GiveWeapon) {
    const Ref<ItemData> ammunition = item.Mod.Consume;
    return item.Mod.UseType == DoActionType::Throw && item.Type == EquipType::PrimaryHandEquip &&
           item.ItemKey != "SLINGS" &&
           (!ammunition || (ammunition->ItemKey != "AMMO" && ammunition->ItemKey != "ARROW"));
  }
  if (Type != DetailType::Buying || item.NeedCompleteQuestKey.empty()) return true;
  const bool isOpen = Quorvel.playerQuest && Quorvel.playerQuest->IsCompleted(item.NeedCompleteQuestKey);
  if (!isOpen) Log::Info(item.ItemKey, " Not Completed!");
  return isOpen;
}

bool GUIItemsLoader::isBanned(const ItemData& item) const {
  return std::ranges::any_of(BannedItems,
                             [&](const Ref<ItemData>& banned) { return banned && banned->ItemKey == item.ItemKey; });
}

// What nobody can make anew would stay at the smith's for ever. What an errand asks for would be gone as a present.
bool GUIItemsLoader::isAvailable(const ItemCollector& stack) const {
  const bool isLost =
      Type == DetailType::MoveToRepair && Quorvel.crafter && !Quorvel.crafter->FindCraftByItem(stack.Item);
  const std::string& key = stack.Item->ItemKey;
  const bool isPromised = Type == DetailType::GiveToNPC &&
                          (key == "RING" || (Quorvel.playerQuest && Quorvel.playerQuest->IsItemKeyNeeded(key)));
  return !isBanned(*stack.Item) && !isLost && !isPromised;
}

// --- the paper beside the list

bool GUIItemsLoader::hasOtherChosen() const {
  return std::ranges::any_of(Find::All<GUIItemsLoader>(),
                             [&](const auto& list) { return list != this && list->chosen_; });
}

void GUIItemsLoader::keepChoice() {
  if (chosen_ || !hasOtherChosen()) choose();
}

// It stays with the stack it showed. When that is gone it closes until something else is touched, or the next press of
// a button would take what has come into its place.
void GUIItemsLoader::choose() {
  const Ref<GUIDetail> detail = Quorvel.HUD ? Quorvel.HUD->itemDetail : nullptr;
  if (!detail) return;
  if (rows_.empty()) {
    chosen_ = nullptr;
    return detail->object().Hide();
  }
  const auto same = std::ranges::find(rows_, chosen_, &Row::Stack);
  if (chosen_ && same == rows_.end()) return detail->object().Hide();
  const Ref<GUIItem> slot = slotAt(chosen_ ? static_cast<size_t>(same - rows_.begin()) : 0);
  detail->ShowDetail(slot);
  for (const Ref<GUIItemsLoader>& list : Find::All<GUIItemsLoader>()) list->rememberChoice();
}

void GUIItemsLoader::rememberChoice() {
  const Ref<GUIDetail> detail = Quorvel.HUD ? Quorvel.HUD->itemDetail : nullptr;
  if (!KeepsDetail || !IsOpen(detail)) return;
  const auto shown = std::ranges::find(slots_, detail->ItemShow);
  if (shown == slots_.end())
    chosen_ = nullptr;
  else if ((*shown)->Collector)  // a used-up stack has left its slot
    chosen_ = (*shown)->Collector;
}

// --- shown and hidden

void GUIItemsLoader::enabled() {
  Show(SellLootBT, Quorvel.CurrentTalked && Type == DetailType::Selling);
  ShowType = EquipType::None;
  chosen_ = nullptr;
  rows_.clear();
  if (CanvasLoader) CanvasLoader->SetPosition({0, 1});
  if (!CanSaveSort) UpdateGUIInventory();  // else its tab does
  if (Inventory && Type != DetailType::OnInventory) Show(SkillButton, false);
  if (CanSaveSort) {
    if (Quorvel.ShowItemType == kFood)
      SortFood(false);
    else if (Quorvel.ShowItemType == kWorn)
      SortWear(false);
    else
      SortItem(false);
  }
  Owner = Inventory ? Inventory->Get<NPCCharacter>() : nullptr;
  if (chosen_ && !IsOpen(Quorvel.HUD->crafter)) KeyFocus::Lead(Quorvel.HUD->itemDetail->ItemShow->Get<Control>());
}

void GUIItemsLoader::disabled() {
  if (Quorvel.ForceSaveInventory && Quorvel.gameData) Quorvel.gameData->ForceSaveDelay(0.2f);
  BannedItems.clear();
  chosen_ = nullptr;
}

// --- each frame

void GUIItemsLoader::frame() {
  if (!Inventory) return;
  if (Type == DetailType::Selling && JunkCountText) {
    const int32_t junk = getJunkCount();
    JunkCountText->SetText(junk > 0 ? Str("x", junk) : Tr("No", "ไม่มี"));
  }
  showSpace();
  SetText(MoneyText, Numbers::Grouped(Inventory->Money));
  if (!Inventory->OwnerName().empty())
    SetText(NPCName, Inventory->OwnerName());
  else
    SetText(NPCName, Owner ? Tr(Owner->NameENG, Owner->Name) : "");
  rememberChoice();
}

void GUIItemsLoader::showSpace() {
  constexpr float kUnlimited = 10000, kAlmostFull = 0.7f;
  const float used = Inventory->SpaceUsed, limit = Inventory->SpaceLimited;
  const bool isLimited = limit <= kUnlimited && Type != DetailType::Buying;
  const std::string text = Numbers::Grouped(Numbers::ToInt(used)) + " / " + Numbers::Grouped(Numbers::ToInt(limit));
  SetText(SpaceText, isLimited ? text : "");
  if (SpaceBar) {
    SpaceBar->object().Show(isLimited);
    SpaceBar->Value = used;
    SpaceBar->ValueMax = limit;
    SpaceBar->CustomText = text;
  }
  Show(SpaceUsedTips, Quorvel.Player() && isLimited && used >= kAlmostFull * limit);
}

void GUIItemsLoader::CloseSpaceUsedTips() {
  Quorvel.PlayButtonSound(false, "CloseSpaceUsedTips");
  Show(SpaceUsedTips, false);
}

void GUIItemsLoader::lateFrame() {
  if (Inventory && (Inventory->updateCount != updateTmp_ || builtFor_ != std::pair(Inventory, Type)))
    UpdateGUIInventory();
  else if (Clock::Frame() != builtIn_)
    followScrolling();
  if (KeepsDetail && Quorvel.HUD && !IsOpen(Quorvel.HUD->itemDetail)) keepChoice();
}

// --- the tabs

void GUIItemsLoader::sortBy(EquipType type, int32_t tab, const char* name, const char* button) {
  if (const Ref<BagLayout> layout = Get<BagLayout>()) layout->ShowMe(false);
  ShowType = type;
  if (CanvasLoader) CanvasLoader->SetPosition({0, 1});
  rows_.clear();
  chosen_ = nullptr;
  UpdateGUIInventory();
  Log::Info("Sort <color=", tab == kNone ? "#3dfc03" : "yellow", ">", name, "</color>");
  if (button) Quorvel.PlayButtonSound(false, button);
  if (CanSaveSort) ShowSorted(tab);
}

void GUIItemsLoader::SortItem(bool sound) { sortBy(EquipType::None, kAll, "Items", sound ? "SortItem" : nullptr); }
void GUIItemsLoader::SortFood(bool sound) { sortBy(EquipType::Eatable, kFood, "Food", sound ? "SortFood" : nullptr); }
void GUIItemsLoader::SortWear(bool sound) {
  sortBy(EquipType::PrimaryHandEquip, kWorn, "Wears", sound ? "SortWear" : nullptr);
}
void GUIItemsLoader::SortSkill(bool playButton) {
  sortBy(EquipType::Skill, kSkills, "Skills", playButton ? "SortSkill" : nullptr);
}
void GUIItemsLoader::SortType(int32_t type) {
  const EquipType kind = static_cast<EquipType>(type);
  sortBy(kind, kNone, NameOf(kind).c_str(), "SortType");
}

void GUIItemsLoader::SortCompletedThings(bool sound) {
  Log::Info("Sort <color=yellow>Completed Thnigs</color>");
  if (Quorvel.HUD) Quorvel.HUD->ActiveCompletedThings();
  if (sound) Quorvel.PlayButtonSound(false, "SortCompletedThings");
}

void GUIItemsLoader::SaveSortType(int32_t type) {
  if (CanSaveSort) Quorvel.ShowItemType = type;
}

void GUIItemsLoader::ShowSorted(int32_t index) {
  for (size_t i = 0; i < SortImgs.size(); ++i) Show(SortImgs[i], static_cast<int32_t>(i) == index);
}

// --- selling all loot in one go

int32_t GUIItemsLoader::getJunkCount() const {
  int32_t sum = 0;
  for (const ItemStack& stack : LootInTheBag()) sum += stack->Num;
  return sum;
}

void GUIItemsLoader::SellAllJunk() {
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp) return;
  constexpr size_t kRoom = 16;
  const std::vector<ItemStack> loot = LootInTheBag();
  std::string goods;  // what the player still has a use for would be gone without a look
  for (size_t i = 0; i < std::min(loot.size(), kRoom); ++i)
    goods += Str(i == 0 ? "<br><size=22>" : ", ", loot[i]->Item->NameNow(), " x", loot[i]->Num);
  if (loot.size() > kRoom) goods += " ...";
  Quorvel.HUD->PopUp->Asking(Tr("Do you want to sell all loot items?", "คุณต้องการขายขยะทั้งหมดใช่ไหม?") + goods,
                             [self = Ref<GUIItemsLoader>(this)] {
                               if (self) self->sellJunk();
                             });
}

void GUIItemsLoader::sellJunk() {
  const Ref<CharacterInventory> buyer =
      Quorvel.CurrentTalkingTo ? Quorvel.CurrentTalkingTo->Get<CharacterInventory>() : nullptr;
  if (!Played::Inventory() || !buyer) return;
  const BulkSale sale(LootInTheBag(),
                      [&](const ItemCollector& stack) { return stack.GetSellPriceNumber(buyer->PriceSellMult); });
  const int32_t sum = Numbers::ToInt(sale.Worth);
  if (sum <= 0) {
    Notice("You don't have any Junk left!", "คุณไม่เหลือขยะให้ขายแล้ว", Quorvel.MoneyIcon, "sellall", 10, false);
    return Quorvel.PlayErrorSound();
  }
  if (const Ref<GUIShortcutManager> slots = Quorvel.HUD->shortcuts)
    for (const BulkSale::Lot& lot : sale.Lots) slots->RemoveShortCut(lot.Stack->Item->ItemKey);
  sale.Close(sum);
  Quorvel.PlayButtonSound(false, "SellAllJunk");
  Quorvel.PlayMoneySpecialSound();
  const std::string text = "+" + Numbers::Grouped(sum);
  Notice(text, text, Quorvel.MoneyIcon, Str("sellall", Chance::Whole(0, 10)), 10);
}
