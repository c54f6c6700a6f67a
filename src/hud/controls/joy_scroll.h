#pragma once
#include <string>

#include "engine/ui/controls.h"

class GUICraftLoader;
class GUICraftRecipe;
class GUIDetail;
class GUIItem;
class GUIItemsLoader;

// A row of a list, chosen by a pad. The names are those of Input; what has none is switched off. In the game the mark
// of the keys chooses the row (PadLists), so the axes have no names, and what they steer rests.
class JoyList {
 public:
  std::string TriggerY, PressSeeDetail, PressBack;
  int InventoryIndex = 0;

  void Tick();  // in every frame: a list that is left alone begins at its top again

 protected:
  static bool pressed(const std::string& button);
  static bool accepts(const std::string& button, float pause);  // not again within the pause, in any list
  static bool isAskingNumber();

  bool begin(const Ref<Object>& list);  // false: the list is not there
  static Ref<GUIDetail> detail();
  static bool isDetailShown();
  void stepIndex();
  Ref<Object> chosenOf(const Ref<UiRect>& content, int count);
  void scrollToward(const Object& row) const;
  float axis() const;

 private:
  float buttonTimeTmp_ = 0, timeTmp_ = 0;
};

// The bag, a chest or a shop by pad.
class JoyScroll : public JoyList {
 public:
  std::string PressDrop, PressUse, PressFavorite;
  Ref<GUIItemsLoader> ItemLoader;

  void InputInventoryScroll(Ref<Object> inventoryObj);
  void CloseInventory();

 private:
  void goBack() const;
  void steerDetail(const Ref<GUIItem>& cell) const;
  void steerList(GUIItem& cell);
  static void use(GUIItem& cell);
};

// The recipes of a station by pad.
class JoyScrollCrafter : public JoyList {
 public:
  std::string TriggerAdd, PressCraft, PressOpenNeed;
  Ref<GUICraftLoader> craftLoader;

  void InputScroll(Ref<Object> inventoryObj);
  void CloseInventory();

 private:
  void changeNumber(GUICraftRecipe& row) const;
  static void chooseIngredient(GUICraftRecipe& row);
  void craft(GUICraftRecipe& row) const;
};
