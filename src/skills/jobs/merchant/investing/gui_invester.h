#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"
#include "skills/skill_data.h"

class GUIAllIn;
class GUIInvesterGraphLoader;
class GUIInvestingInstance;
class Image;
class InvestCandle;
class Label;
class TextField;

// One day of a sector, in price points.
struct CandlePoint {
  float Open = 0, Close = 0, H = 0, L = 0;
};

// A sector of the market, and the player's bet on it.
struct Investor {
  enum Bet : int32_t { kNone = 0, kUp = 1, kDown = 2 };

  std::string Name, NameENG;
  int32_t Index = 0;  // which of the player's doings push it up
  Picture Icon;
  std::vector<CandlePoint> Points;  // oldest first
  int32_t State = kNone;
  int32_t Price = 0;  // the stake
  float Percent = 0;  // a winning bet brings the stake and this share of it
  Ref<GUIInvestingInstance> InvestInstance;

  std::string ShownName() const;
};

// The merchant's exchange. The player bets whether a sector will close higher or lower; each day on which the screen is
// opened draws one more candle for every sector and settles the bets. What the player does all day bends the odds.
//
// The market and its saving stand in gui_invester_market.cpp, the screen in this file's namesake.
class GUIInvester : public Component {
 public:
  // --- the market
  std::vector<Investor> Investings;  // saved texts go by this order
  int32_t LastLookingIndex = -1;     // the sector that bets are about
  int32_t SellPrice = 1;             // the stake in the input
  SkilledValuesData SkillData;       // of the skill that opened the screen
  int32_t LastDay = 0;               // of the month, when the last candles were drawn
  Sound SuccessSound, FailSound;

  void OnEnterGame();
  void UISaveGame();
  void CheckNotification();
  void PressUp() { bet(Investor::kUp); }
  void PressDown() { bet(Investor::kDown); }
  void CancelAllIn();
  void Backbutton() { CancelAllIn(); }
  void AddMoreGraph() { addMoreCandles(); }
  void AddMoreGraphInstance();

  // --- the screen
  Ref<GUIInvestingInstance> Instance;  // template of a row
  Ref<Object> Canvas, Loader;          // where the rows go, and their page
  Ref<GUIInvesterGraphLoader> GraphLoader;
  Ref<Label> HeaderText, MoneyText, NameText;
  Ref<TextField> InputPrice;
  Ref<Object> InputPanel, BackButton;  // one or the other: to bet, or to take the bet back
  Ref<Image> BackButtonIcon;
  Picture UpIcon, DownIcon;
  Ref<GUIAllIn> AllIn;
  Ref<InvestCandle> Candle;

  void OpenInvestor();
  void CloseTrader();
  void OpenList();
  void LookGraph(int32_t lookIndex);
  void CloseGraph();
  void GoBack();  // from a chart to the sectors, and from there out
  void ShowInput(bool s);
  void EndEdited();
  void OnSelected();
  void AddPrice(int32_t val);
  Investor* Sector(int32_t index);  // none outside the list

  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  bool hasBets() const;
  void bet(Investor::Bet direction);
  void followCalendar();
  void addMoreCandles();
  static bool drawCandle(Investor& inv);  // true: it went up
  bool checkWin(Investor& inv, bool up);
  void soundResult();
  void clearStateOnList();
  static void resetVar();
  void setCooldown() const;
  static void markSkill(bool hasNews);
  static void tellLack();
  void loadMarket();
  void LoadCandle();
  void SaveCandles() const;
  void loadAllIn();
  void SaveAllIns() const;
  void loadStake();
  void storeStakeWhenSettled();

  bool capStake();  // true: it was more than the player has
  void showStake();
  void showTexts(const Investor* looked);

  bool firstLoaded = false, savedPrice = true, playSound = false;
  float timeSaveTmp = 0;
  int32_t win = 0, lose = 0;
  std::vector<Investor> unplayed_;  // the sectors before any character's market was read
};
