#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "items/definitions/item_types.h"

class GUIItem;
class ItemCollector;
class ItemData;
class ParagraphText;
class ShortcutTutorial;
class SkillData;

// One item, large: what it is, what it does, what it costs, and the one thing that can be done with it here. It belongs
// to a slot, and its buttons act on that slot.
class GUIDetail : public Component {
 public:
  Ref<GUIItem> ItemShow;

  // --- what it tells
  Ref<Image> BigIcon;  // fades in
  Ref<Label> Name;
  Ref<Label> Description;  // the story, the stats, what building it needs
  Ref<Label> OptionMod;    // the stats alone
  Ref<Label> Price, Weight, AmmoText;
  Ref<Object> Costs;  // of a skill
  Ref<Label> ManaUse, HealthUse, MoneyUse, CoolDownText, CanAnywhere;
  Ref<UiRect> ContentFrame;
  Ref<ScrollView> DetailScrollRect;

  // --- what it offers
  // Use, take off, buy, sell, transfer, hand in, use a skill, give, information.
  std::vector<Ref<Object>> ButtonOptions;
  std::vector<Ref<Object>> AddShortcut;
  Ref<Object> BuyBT, DropButton, WishButton, EatButton, RaiseButton;
  Ref<Object> PausedButton;  // in place of a skill's own while it waits for the game to go on: tells why
  Ref<ParagraphText> Paragraph;
  Ref<ShortcutTutorial> ShortcutTips;

  void ShowDetail(Ref<GUIItem> item);
  void ShowDetail(Ref<GUIItem> item, DetailType type, bool moneyLeft);
  void ShowDetail(Ref<GUIItem> itemShow, Ref<ItemData> item, DetailType type);
  void ShowDetailOnPause(Ref<GUIItem> item);
  bool IsShowing(const GUIItem& slot) const;
  void LeadKeysToButton() const;

  void Use();
  void Equip();
  void UnEquip();
  void Buy();
  void Sell();
  void Drop();
  void Transfer();
  void Give();
  void Move();
  void DirectEat();
  void UpgradeSkill();
  void GetCanUseOnPause();
  void Favorite();
  void Favorite(Ref<ItemData> item);
  void AddShortCut();
  void CloseGUI();
  void Close();
  void CloseDetail();

  void enabled() override;
  void frame() override;

 private:
  void open();
  void begin();
  void showOption(DetailType type, bool moneyLeft);
  void showPrice(DetailType type, bool moneyLeft);
  Ref<Object> ButtonOf(DetailType type) const;
  void showShortcut(bool show);
  void showSkill();
  void ShowCooldown(const SkillData& skill);
  void showCosts(const SkillData& skill);
  void describe();
  std::string descriptionText() const;
  std::string storyText() const;
  std::string buildNeeds() const;
  std::string statsText() const;
  void act(void (GUIItem::*action)());

  float anywhereTimeTmp_ = 0;
  bool updated_ = false, showsLack_ = false;
  Ref<ItemData> begun_;
  std::shared_ptr<ItemCollector> begunStack_;
};
