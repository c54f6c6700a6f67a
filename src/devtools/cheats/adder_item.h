#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/objects/component.h"

class ItemData;
class TextField;

struct ItemFreeForCraft {
  Ref<ItemData> Item;
  int32_t Number = 0;
};

// The developers' cheat panel: its controls hand out things, move the clock and finish quests. It is seen only while
// Quorvel.Cheated is on, which takes the tester's name or a code.
class AdderItem : public Component {
 public:
  Ref<TextField> ItemKey, Number, Money, EXP, SaveKey, MyUID, FreeCount, NumJobNext, NumLevelNext;
  std::vector<Ref<Object>> CheatElement;
  std::vector<ItemFreeForCraft> ItemFreeCraft;
  bool Cheated = false;

  // --- the panel
  void Show(bool show);
  void EnableCheat();
  void EnableShowCheated();
  void CloseCheat();
  void ClearLog();
  void CheckSaveKey();
  void Reload();

  // --- the player
  void AddMoney();
  void FreeEXP();
  void NextLevel();
  void NextJobLevel();
  void AddSkillJob(int32_t index);
  void BuffTest();
  void GodToggle();
  void GoTraveller();
  void Full();
  void FullAll();
  void Dead();

  // --- the world
  void ToDay();
  void ToNight();
  void NextHour();
  void NextDay();
  void NextMonth();
  void ToggleRain();
  void ReturnNPC();
  void FocusNextQuest();
  void ResetAllAchievements();
  void AddKill();

  // --- things (adder_item_things.cpp)
  void AddItem();
  void AddAllItems();
  void AddAllLoot();
  void FreeAllItem();
  void FreeEquipAll();
  void FreeEatableAll();
  void AddFreeItems();
  void FreeHat();
  void FreeCraftItem();
  void FreeBuilderItem();
  void FreeGoodItem();
  void ForWedding();
  void AddCraftItems();
  void GiveAllObjective();

  void created() override;
  void enabled() override;
  void frame() override;

 private:
  static int32_t numberIn(const Ref<TextField>& field);  // 0 for what is no number
  static void turnClockTo(float shareOfDay);
};

// Shows what only developers shall see.
class ShowWhenCheated : public Component {
 public:
  std::vector<Ref<Object>> CheatElement;

  void frame() override;
};

// Writes its object's name on a developer's button.
class CaptionFromName : public Component {
 public:
  void created() override;
};
