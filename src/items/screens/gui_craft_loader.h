#pragma once
#include <vector>

#include "engine/ui/controls.h"
#include "items/crafting/crafting.h"
#include "items/screens/gui_item.h"

class CrafterSystem;
class GUICraftItemNeed;
class GUICraftRecipe;
class ValueBar;
class VisibleChecker;

// One of the things that would do for an ingredient, with how many it takes and how many the bag holds.
class GUIItemOptional : public GUIItem {
 public:
  CraftJob Crafter;  // tells how many are to be made
  Ref<GUICraftItemNeed> GUIItemNeed;
  Ref<Label> NeedNum, ActualNum;
  int32_t Need = 0;  // for one
  Ref<CharacterInventory> Inventory;
  Ref<Object> Checked;
  int32_t Index = 0;

  void lateFrame() override;
};

// One ingredient of a recipe: all that would do for it, side by side.
class GUICraftItemNeed : public Component {
 public:
  Ref<GUICraftRecipe> GUIRecipe;
  std::shared_ptr<ItemInNeed> Need;
  Ref<UiRect> Canvas;
  Ref<GUIItemOptional> GuiItem;  // template
  Ref<Object> Ok, NotEnough, Selector, SwitchButton, ToolMark;
  bool IsSelectedNeed = false;

  void SetOptionalItem(std::shared_ptr<ItemInNeed> slot);
  void SwitchOption();
  void Clear();

  void frame() override;
};

// The buttons of a recipe's row in one of its states.
class GUICraftMode : public Component {
 public:
  Ref<Button> ButtonCraft;
  Picture CanMake, CannotMake;  // its looks
  Ref<Label> NumInput;
  Ref<Object> NumObject;
  Ref<Label> LabelNormal, LabelPrice;
  CraftMode Mode = CraftMode::Crafting;
};

// One recipe: what it makes, how many, for how much, and how far the station has come with it. It unfolds to show the
// ingredients.
class GUICraftRecipe : public Component {
 public:
  int CraftLimit = 999;
  bool IsSelected = false;  // by keys or pad
  Ref<UiRect> JoySelector;
  Ref<VisibleChecker> VisibleCheck;
  int NeedIndex = 0;
  Ref<Label> CraftText, CostPrice, Number;
  CraftOffer RecipeInstance;
  int Price = 0;
  Ref<CrafterSystem> Crafter;
  Ref<CharacterInventory> Inventory;
  int CraftNum = 1, MaxCraftNum = 1;
  float needhigh = 0;
  bool IsShowNeed = false, RepairMode = false;
  Ref<UiRect> CanvasNeed;
  Ref<GUICraftItemNeed> ItemNeedObject;  // template
  Ref<ValueBar> ProcessBar;
  Ref<Object> ProcessPanel, RestoreButton;
  Ref<Label> InfoText, NeedsText;  // the time left; the ingredients in one line
  Ref<GUIItem> Item;
  std::vector<Ref<GUICraftMode>> Mode;  // 0 ready, 3 finished
  Ref<Label> NumResText, NumberResultText;
  float NumResScale = 1;  // of the letters
  Color NumResOutline;
  bool IsCrafting = false, IsFinished = false;
  std::vector<Ref<GUICraftItemNeed>> Needs;

  void LoadRecipe(CraftOffer instance);
  void ReLoadRecipe() { LoadRecipe(RecipeInstance); }
  void NumberConfig();
  void NumberChange(int delta);
  void NumberChangeMax() { CraftNum = CraftLimit; }
  void NumberChangeOut();
  int getMaximumCraft(const CraftOffer& instance) const;
  void Craft(bool openNeed);
  void CancelCraft();
  void GetComplateCraft();
  void RestoreCraft();
  void OpenNeed();
  void GetCraftState();

  void enabled() override;
  void frame() override;

 private:
  CraftRecipe* recipe() const { return RecipeInstance ? RecipeInstance->Recipe.record.get() : nullptr; }
  void chooseWhatIsThere();
  void showWhatLacks(bool openNeed);
  void buildNeeds();
  Routine reveal();
  void showResultCount();
  void showPrice();
  std::string whichGoes(const ItemInNeed& need) const;
  void showIngredients();
  Ref<GUICraftMode> showJob(const Crafting& job);
  Ref<GUICraftMode> showReady();
  void showProgress(float share, const std::string& text);
  Ref<GUICraftMode> chooseMode(int index);

  int builtFor_ = 0;  // the count that the open list of ingredients was made for
};

// The crafting window: a row for each recipe that its station offers.
class GUICraftLoader : public Component {
 public:
  Ref<GUICraftRecipe> RecipeObject;  // template
  Ref<UiRect> RecipeBlack, Canvas;
  Ref<CrafterSystem> Crafter;
  std::vector<CraftOffer> Recipes;
  std::vector<Ref<GUICraftRecipe>> recipesdisplay;
  int ShowSlot = 7;
  Ref<ScrollView> CanvasLoader;
  Ref<Object> EmptyNote;
  float Spacing = 8;

  void OpenCraftor(Ref<CrafterSystem> station);
  void LoadRecipes();
  void Closing();

  void enabled() override;
  void lateFrame() override;

 private:
  void stackRows();

  int lastupdate_ = 0;
};
