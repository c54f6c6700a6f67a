#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "items/definitions/item_collector.h"
#include "skills/skill_data.h"

class ValueBar;

// One item on the screen, everywhere: in a bag or a shop, among what is worn, in a recipe, in the quick slots. It shows
// a stack, or a bare definition, and carries what can be done with it. Any part of it may be missing.
class GUIItem : public Component {
 public:
  Ref<ItemData> Item;
  ItemStack Collector;
  DetailType Type = DetailType::OnInventory;
  bool Available = true;  // false: listed, but of no use here

  // --- what it shows
  Ref<Image> Icon, ActiveIcon, AlphaActive;
  bool Alphaindependent = false, CanHideIcon = true;
  Ref<Label> Name, Num, Price, ModText, NumHaveInShop, SpecialData, AmmoText, DataText, DataTextPlus, InNeedText;
  Ref<Object> Coin;  // beside a price
  float DataVal = 0;
  Color UpgradedColor = Colors::Yellow;
  bool ShowSpaceUsed = true;
  Ref<ValueBar> DurabilityBar;
  Ref<Image> Unable;       // behind what the player can't use...
  Ref<Object> UnableMark;  // ... and over it
  Ref<Object> FavoriteIcon, Notification, InNeed, PassiveObject, AutoUseIcon, UseIcon, EatIcon, BetterObj;
  Ref<Object> Selected;  // while the detail panel shows this slot
  Ref<Object> Worn;      // on what the player wears

  // --- what it offers
  Ref<Object> Options;
  std::vector<Ref<Object>> ButtonOptions;  // sell, buy, transfer, use, -, give, raise a skill
  Ref<Object> EatButton;
  Ref<Button> UseButton;

  // --- skills
  Ref<Image> CooldownImg;
  Ref<Label> CooldownTime;
  Ref<Object> PauseImage;  // over a skill that waits for the game to go on
  Picture EnergyIcon;
  std::shared_ptr<SkillData> skilled;

  void SetupItem(const ItemStack& collector);
  void SetupItem(Ref<ItemData> item);
  virtual void ShowOption(DetailType type);
  void UpdateItem();  // name and pictures, at once
  bool IsCanUse() const;
  bool CanBeRaised() const;  // a skill, by a point that the player has
  bool onVisible() const;    // above the lower and below the upper edge of the screen
  void PlayEquipSound();
  void RemoveShortcut();

  // --- actions (gui_item_actions.cpp)
  void Use();
  void Equip();
  void GiveNPC();
  void Drop();
  void Transfer();
  void Buy();
  void Sell();
  void Move();
  void UnEquip();
  void DirectEat();
  void DirectTransfer(int32_t num);
  void UpgradeSkill();
  void GetDetail();
  void Marked();  // by keys: a list shows its paper beside it
  void GetCanUseOnPause();

  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  // --- first pass
  void showUpgradeLevel();
  void showQuestNeeds();
  void compareWithBag();
  void showUnable(bool unable);
  void showSkillState();
  int offeredButton(DetailType type, bool canUse) const;

  // --- late pass
  void showCooldown();
  void clear();
  void showStack();
  void showIcons();
  Picture activePicture() const;
  void showPrice();
  void showName();
  std::string upgradeMark() const;

  bool isSkill() const;
  void ask(const char* header, bool atMaximum, std::function<void(int32_t)> answer, Ref<CharacterInventory> peer = {});
  bool refuseUse();
  void useSkill();
  void useThing();
};

// Picks the look of an option button by the kind of item: "Eat", "Wear", or none for what is only carried.
class GUIItemTypeOption : public Component {
 public:
  std::vector<Ref<Object>> Button;  // usual, of loot; and where there are more: of food, of clothes, of what is held
  EquipType Type = EquipType::None;

  void Show(int32_t index);
  void enabled() override;
};
