#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Control;
class GUIItem;
class ItemData;
class Label;

// The gift of one day.
struct Rewards {
  int MoneyReward = 0;
  Ref<ItemData> ItemReward;
  int ItemNum = 0;
  float HappynessReward = 0;
};

// The gifts of a job, in their order. The last is given once; after it one of the others is drawn.
struct JobMoneyRate {
  int JobIndex = 0;
  std::vector<Rewards> RewardGive;
};

// Offers a character with a job one gift on every real day. The day is that of the settings' clock page, or the
// device's where there is no such page.
class DailyReward : public Component {
 public:
  Ref<Object> BlankIcon, Frame;
  Ref<Label> HeaderText, DetailText, GoldText, Num;
  int Day = 0;  // of the month
  std::vector<JobMoneyRate> JobRate;
  Ref<GUIItem> ItemFrame;
  Ref<Control> Take;  // where keys begin
  int NowIndexReward = 0;  // gifts taken so far
  bool Checked = false;
  std::vector<Sound> SFX;

  void OnFirstStartGame() { Checked = false; }
  void tryGiveReward(int day, const std::string& suffix);
  Rewards getJobReward(int jobIndex, int level) const;
  void GetReward();
  void OpenFrame();
  void CloseFrame();
  static std::optional<int> DayOfPage(std::string_view page);

  void enabled() override;
  void frame() override;
  void disabled() override { Checked = false; }  // a door ends the check, and takes an open offer away

 private:
  Routine checking();
  Routine GetTime(std::string uri);
  Routine opening();
  void give();
  void saveDate(int day, const std::string& suffix) const;
  static void directSaveGame();

  int moneyReward = 0, freeItemNum = 0;
  Ref<ItemData> freeItem;
};
