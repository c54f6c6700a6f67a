#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "items/definitions/item_types.h"

class GUIItem;
class GUIUpgradeItem;
class ItemData;
class ItemNeedGUI;
class VisibleChecker;

struct ItemUpgradeNeeded {
  Ref<ItemData> Item;
  int32_t Count = 0;
};

// What one step at the forge costs.
struct ItemNeedList {
  std::vector<ItemUpgradeNeeded> ItemsNeeded;
};

// Three sliders that mix the glow of the next upgrade.
class ColorPicker : public Component {
 public:
  Ref<Image> Result;
  Ref<GUIUpgradeItem> Upgrader;
  Ref<Slider> RSlide, GSlide, BSlide;

  void OnSelectColor();
};

// One thing that could go to the forge, and whether the materials for its next step are there.
class GUIItemUpgrade : public Component {
 public:
  ItemStack MyItem;
  Ref<Image> Icon;
  Ref<Label> Name;
  Ref<GUIUpgradeItem> Upgrader;
  Ref<GUIItem> ItemGUI;
  std::vector<Ref<Image>> ButtonColor;
  Ref<Object> PassedIcon, NotPassIcon;
  bool IsSelected = false;  // by keys or pad
  Ref<Object> JoySelected;
  Ref<VisibleChecker> Visible;

  void Upgrading();
  void GetDetail();

  void disabled() override;
  void frame() override;
  void lateFrame() override;
};

// The forge: makes an item stronger, or breaks it. It shows the list of what can be forged, or what one step needs.
class GUIUpgradeItem : public Component {
 public:
  static constexpr int kLevelsPriced = 10;  // higher ones cost as much as the last

  Ref<ColorPicker> ColorPick;
  Ref<Image> ColorResult;
  bool Made = false;  // the player's own forge: less risk, and a skill to wait for
  Ref<Label> MaximumLevelText;
  int MaximumLevel = 10;
  ItemStack ItemUpgrading;
  std::vector<ItemNeedList> ItemsNeededs;  // from level 0 on
  std::vector<Sound> BreakSounds, SoundForce;
  Sound InsUsedSound, SoundSuccess, SoundFail;
  Ref<GUIItemUpgrade> Items;  // template
  Ref<UiRect> Canvas;
  Ref<ItemNeedGUI> ItemNeed;  // template
  Ref<UiRect> CanvasUpgrading;
  bool Upgrading = false;  // the second view
  ItemStack MyItem;
  Ref<Object> UpgradeButton, BackButton, CloseButton, UpgradeViewPort, NormalViewPort, EmptyNote;
  Ref<Label> RateText, INSNumText;
  Ref<GUIItem> INSItem, ChosenItem;
  Color ColorUpgraded{0, 0, 0, 0};  // the chosen glow
  std::vector<Ref<GUIItemUpgrade>> GUIUpgradeItems;
  Ref<ScrollView> ItemsScroll;
  std::string CallBackAfterFinished;  // told to the player when the work begins
  std::vector<Ref<ItemNeedGUI>> itemNeeds;

  void OpenUpgrade();
  void SelectUpgrade(const ItemStack& stack);
  bool IsReadyForge(const ItemStack& stack) const;
  float SuccessChance() const;  // in percent, above 100 at first
  void Upgrade();
  void Back();
  void Close();
  void OpenColorPicker();
  void CloseColorPicker();
  void GetINSDetail();

  void enabled() override;
  void frame() override;

 private:
  void listItems();
  void listMaterials();
  void choose(const ItemStack& stack);
  const std::vector<ItemUpgradeNeeded>& materials() const;
  bool canUpgrade() const;
};
