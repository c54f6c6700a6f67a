#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "items/definitions/item_types.h"

class CharacterInventory;
class GUIItem;
class ItemData;
class NPCCharacter;
class ValueBar;

// A scroll list of item slots, made from templates and filled up with blank ones. A slot is made when the list is first
// scrolled near it, and rests while it is out of sight: a long list costs no more than a short one.
class GUIItemRows : public Component {
 public:
  DetailType Type = DetailType::OnInventory;  // of every slot
  Ref<CharacterInventory> Inventory;
  Ref<UiRect> Canvas;           // holds the slots
  Ref<UiRect> Item, ItemBlank;  // templates
  float Spacing = 3;
  int32_t Columns = 1;
  int32_t ShowSlot = 8;  // at least so many, blank ones included
  Ref<ScrollView> CanvasLoader;

  void CloseInventory();
  Ref<GUIItem> SlotOf(std::string_view key);  // the first with this item, also far down the list

 protected:
  struct Row {
    ItemStack Stack;
    bool Available;
    DetailType Type;
  };

  GUIItemRows() = default;
  void showRows(std::vector<Row> rows);  // slots that are there already are used again
  void followScrolling();
  Ref<GUIItem> slotAt(size_t index);
  Routine closeDelayed();

  std::vector<Row> rows_;
  std::vector<Ref<GUIItem>> slots_;  // of the first rows

 private:
  Ref<UiRect> copyOf(const Ref<UiRect>& original) const;
  void place(UiRect& row, size_t index) const;
  void bind(size_t index);
  bool AddItemToRaw();  // a slot for the next row; false: there is no template
  bool AddItemBlankRaw();
  int32_t lineCount() const;
  void fillWithBlanks();
  void fitHeight();
  void showSlots(size_t linesBeyond);

  std::vector<Ref<UiRect>> blanks_;
};

// A bag, a chest or a shop as a list. It follows every change of the inventory.
class GUIItemsLoader : public GUIItemRows {
 public:
  Ref<Label> JunkCountText, NPCName, MoneyText, SpaceText;
  Ref<NPCCharacter> Owner;
  Ref<ValueBar> SpaceBar;
  EquipType ShowType = EquipType::None;  // the tab; PrimaryHandEquip stands for everything that is worn
  bool KeepsDetail = false;              // the detail panel is part of this window: something is always chosen
  Ref<Object> SkillButton, SpaceUsedTips, SellLootBT;
  std::vector<Ref<ItemData>> BannedItems;  // listed, but of no use here
  bool CanSaveSort = false;
  std::vector<Ref<Object>> SortImgs;  // the highlights of the tabs: all, food, worn, none, skills
  std::vector<Ref<UiRect>> ButtonSort;
  Ref<Object> EmptyNote, NoWeaponNote;
  int32_t ActualItemCount = 0;
  bool IsLoaded = false;  // its rows are whole

  void UpdateGUIInventory();
  void SortItem(bool sound);
  void SortFood(bool sound);
  void SortWear(bool sound);
  void SortSkill(bool playButton);
  void SortType(int32_t type);
  void SortCompletedThings(bool sound);
  void SaveSortType(int32_t type);
  void ShowSorted(int32_t index);
  void HideSort() { ShowSorted(-1); }
  void SellAllJunk();
  void CloseSpaceUsedTips();
  int32_t getJunkCount() const;

  void enabled() override;
  void disabled() override;
  void frame() override;
  void lateFrame() override;

 private:
  void sortBy(EquipType type, int32_t tab, const char* name, const char* button);
  bool isListed(const ItemCollector& stack) const;
  bool isOnTab(const ItemData& item) const;
  bool isOffered(const ItemData& item) const;
  bool sortedItemsShow(const ItemData& item) const;
  bool isBanned(const ItemData& item) const;
  bool isAvailable(const ItemCollector& stack) const;
  void rememberChoice();
  void keepChoice();
  void choose();
  bool hasOtherChosen() const;
  void showSpace();
  void sellJunk();

  int32_t updateTmp_ = 0;
  std::pair<Ref<CharacterInventory>, DetailType> builtFor_;
  uint64_t builtIn_ = 0;  // that frame has done enough
  ItemStack chosen_;
};

// Chosen things of a shop, as a grid.
class GUISpecificItemsLoader : public GUIItemRows {
 public:
  std::vector<Ref<ItemData>> Items;
  Ref<Label> MoneyVar;

  void SetupItems(const std::vector<Ref<ItemData>>& items, Ref<CharacterInventory> inv);
  void frame() override;
};

// What the player wears, slot by slot, and what it adds up to.
class GUIEquipPanel : public Component {
 public:
  std::vector<Ref<GUIItem>> guiEquips;
  Ref<Label> AttackNum, DefendNum;

  void frame() override;
};
