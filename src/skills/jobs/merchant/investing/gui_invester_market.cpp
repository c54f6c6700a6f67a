#include <algorithm>

#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "skills/jobs/merchant/investing/invest_widgets.h"

RECORD(CandlePoint) { FIELDS(Open, Close, H, L) }
RECORD(Investor) { FIELDS(Name, NameENG, Index, Icon, Points, Percent) }

namespace {
constexpr const char* kSkill = "BUSINESS8";  // opens the exchange
constexpr size_t kMostCandles = 16;
constexpr float kLowerLine = 20, kUpperLine = 150;
constexpr float GameData::*kDoings[] = {&GameData::VarFarm,  &GameData::VarMilitary, &GameData::VarPet,
                                        &GameData::VarHunt,  &GameData::VarFinding,  &GameData::VarTransport,
                                        &GameData::VarTravel};

std::string marketKey(std::string_view suffix) { return Str(Quorvel.PlayerUID(), suffix); }

float doingsOf(int32_t index) {
  return Quorvel.gameData && index >= 0 && index < std::ssize(kDoings) ? *Quorvel.gameData.*kDoings[index] : 0;
}
}  // namespace

std::string Investor::ShownName() const { return Tr(NameENG, Name); }

Investor* GUIInvester::Sector(int32_t index) {
  return index >= 0 && index < std::ssize(Investings) ? &Investings[static_cast<size_t>(index)] : nullptr;
}

bool GUIInvester::hasBets() const {
  return std::ranges::any_of(Investings, [](const Investor& inv) { return inv.State != Investor::kNone; });
}

// --- bets

void GUIInvester::bet(Investor::Bet direction) {
  Investor* const inv = Sector(LastLookingIndex);
  if (!inv || inv->State != Investor::kNone) return;
  if (const Ref<CharacterInventory> purse = Played::Inventory()) {
    if (!purse->CanPay(static_cast<float>(SellPrice))) {
      if (SellPrice != 0) tellLack();
      return Quorvel.PlayErrorSound();
    }
    purse->Pay(SellPrice);
    Quorvel.AddActionText(Str(inv->ShownName(), " <color=yellow>+", Numbers::Grouped(SellPrice), "</color>"), inv->Icon,
                          "", 5, false);
  }
  const bool up = direction == Investor::kUp;
  Quorvel.PlayButtonSound(false, up ? "PressUp" : "PressDown");
  if (AllIn) AllIn->SetAllIn(SellPrice, up, up ? SkillData.SkilledPointPlus : inv->Percent);
  inv->State = direction;
  inv->Price = SellPrice;
  Show(BackButton);
  UISaveGame();  // money is saved oftener than the market, and the two must agree
}

void GUIInvester::CancelAllIn() {
  Investor* const inv = Sector(LastLookingIndex);
  if (!inv || inv->State == Investor::kNone) return;
  Log::Info("<color=red>Cancel</color> All in");
  Quorvel.PlayButtonSound(false, "CancelAllIn");
  if (const Ref<CharacterInventory> purse = Played::Inventory()) purse->AddMoney(inv->Price);
  inv->State = Investor::kNone;
  if (AllIn) AllIn->Close();
  UISaveGame();
}

void GUIInvester::CheckNotification() {
  if (!hasBets()) return;
  Log::Info("Invested!");
  markSkill(true);
}

void GUIInvester::setCooldown() const {
  if (const Ref<CharacterInventory> purse = Played::Inventory(); purse && hasBets()) purse->SetCooldown(kSkill);
}

void GUIInvester::markSkill(bool hasNews) {
  if (const ItemStack skill = Played::Inventory() ? Played::Inventory()->GetCollector(kSkill) : nullptr)
    skill->Notification = hasNews;
}

void GUIInvester::tellLack() { Notice("Not Enough Money!", "เงินไม่พอ!", Quorvel.MoneyIcon, "", 5, false); }

// --- a new day

void GUIInvester::followCalendar() {
  if (!Quorvel.timer || Quorvel.timer->DayInMonth == LastDay) return;
  LastDay = Quorvel.timer->DayInMonth;
  Log::Info("Next <color=#3dfc03>Day!!!</color>");
  addMoreCandles();
}

void GUIInvester::AddMoreGraphInstance() {
  addMoreCandles();
  if (GraphLoader) GraphLoader->AddGraph();
}

void GUIInvester::addMoreCandles() {
  bool settled = false;
  for (Investor& inv : Investings) {
    if (inv.Points.empty()) continue;
    const bool up = drawCandle(inv);
    if (inv.State != Investor::kNone) settled |= checkWin(inv, up);
  }
  clearStateOnList();
  if (!settled) return;
  resetVar();
  UISaveGame();
}

bool GUIInvester::drawCandle(Investor& inv) {
  if (inv.Points.size() >= kMostCandles) inv.Points.erase(inv.Points.begin());
  const float doings = doingsOf(inv.Index), bias = doings * 0.5f;
  Log::Info(inv.NameENG, " has ", doings, ", bias ", bias);
  const float luck = static_cast<float>(Chance::Whole(0, 100));
  const float last = inv.Points.back().Close;
  const bool up = last < kLowerLine || (last <= kUpperLine && bias + 50 > luck);
  const float close = last + static_cast<float>(up ? Chance::Whole(10, 50) : Chance::Whole(-50, -10));
  const float above = static_cast<float>(Chance::Whole(5, 20));
  const float below = static_cast<float>(Chance::Whole(5, 20));
  inv.Points.push_back({last, close, std::max(last, close) + above, std::min(last, close) - below});
  return up;
}

bool GUIInvester::checkWin(Investor& inv, bool up) {
  playSound = true;
  if (inv.State != (up ? Investor::kUp : Investor::kDown)) {
    lose++;
    Log::Info("Investing lost <color=red>", inv.Price, "</color>");
    if (inv.InvestInstance) inv.InvestInstance->Lose();
    return true;
  }
  // The rate as it was written: 0.7 is a hair less as a float, and would pay 1,699 on 1,000.
  const double rate = Numbers::ParseDouble(Numbers::Shortest(inv.Percent)).value_or(0);
  const int32_t payout = Numbers::ToInt(rate * inv.Price + inv.Price);
  if (const Ref<CharacterInventory> purse = Played::Inventory()) {
    purse->AddMoney(payout);
    Quorvel.PlayMoneySound(false);
  }
  Quorvel.ShowText(Tr("Investing Success!", "การลงทุนสำเร็จ!"));
  if (inv.InvestInstance) inv.InvestInstance->Win();
  win++;
  Log::Info("Investing won <color=yellow>", payout, "</color>");
  Quorvel.AddActionText(
      Str(inv.ShownName(), " <color=#00ff22>+</color><color=yellow>", Facade::ToMoneyFormat(payout), "</color>"),
      inv.Icon, inv.Name, 5, true);
  return true;
}

void GUIInvester::soundResult() {
  if (!std::exchange(playSound, false)) return;
  Quorvel.Play2DSound(win < lose ? FailSound : SuccessSound);
  win = lose = 0;
}

void GUIInvester::clearStateOnList() {
  for (Investor& inv : Investings) inv.State = inv.Price = 0;
  Log::Info("Reset All <color=yellow>States</color>");
}

void GUIInvester::resetVar() {
  if (!Quorvel.gameData) return;
  for (float GameData::*doing : kDoings) *Quorvel.gameData.*doing = 0;
}

// --- saving

// The screen outlives the menu, and every character has a market of their own.
void GUIInvester::OnEnterGame() {
  if (std::exchange(firstLoaded, false)) Investings = unplayed_;
  for (Investor& inv : Investings) inv.State = Investor::kNone;
  LastLookingIndex = -1;
  SellPrice = 1;
}

void GUIInvester::loadMarket() {
  if (std::exchange(firstLoaded, true)) return;
  unplayed_ = Investings;
  LoadCandle();
  LastDay = SaveTool::GetInt(marketKey("_TDAY"));
  loadAllIn();
}

void GUIInvester::UISaveGame() {
  if (!firstLoaded) return;
  SaveTool::SetInt(marketKey("_TDAY"), LastDay);
  SaveAllIns();
  SaveCandles();
  if (Quorvel.Player()) Quorvel.playerManager->SaveAllInventoryAndEnvironment();
}

// "100/120/131/94&120/104/127/96&#80/92/99/71&#"
void GUIInvester::SaveCandles() const {
  std::string text;
  for (const Investor& inv : Investings) {
    for (const CandlePoint& point : inv.Points)
      text += Str(point.Open, "/", point.Close, "/", point.H, "/", point.L, "&");
    text += '#';
  }
  SaveTool::SetString(marketKey("_CANDLES"), text);
}

void GUIInvester::LoadCandle() {
  const std::vector<std::string> sectors = Texts::Split(SaveTool::GetString(marketKey("_CANDLES")), '#');
  for (size_t i = 0; i < std::min(sectors.size(), Investings.size()); i++) {
    std::vector<CandlePoint> points;
    for (const Record& candle : Record::AllIn(sectors[i], '&', '/', 4))
      points.push_back({candle.Float(0), candle.Float(1), candle.Float(2), candle.Float(3)});
    if (points.size() > kMostCandles) points.erase(points.begin(), points.end() - kMostCandles);
    if (!points.empty())
      Investings[i].Points = std::move(points);
    else if (!sectors[i].empty())
      Log::Warning("The saved candles of ", Investings[i].NameENG, " can't be read");
  }
}

// "0&1&0&" and "0&500&0&"
void GUIInvester::SaveAllIns() const {
  std::string states, prices;
  for (const Investor& inv : Investings) {
    states += Str(inv.State, "&");
    prices += Str(inv.Price, "&");
  }
  SaveTool::SetString(marketKey("_ALLINS"), states);
  SaveTool::SetString(marketKey("_TPRICES"), prices);
}

void GUIInvester::loadAllIn() {
  timeSaveTmp = 0;
  const Record states(SaveTool::GetString(marketKey("_ALLINS")), '&');
  const Record prices(SaveTool::GetString(marketKey("_TPRICES")), '&');
  if (states.Size() != prices.Size()) return;
  for (size_t i = 0; i < std::min(states.Size(), Investings.size()); i++) {
    if (states.Text(i).empty()) continue;
    Investings[i].State = states.Int(i);
    Investings[i].Price = std::max(0, prices.Int(i));
  }
}

void GUIInvester::loadStake() { SellPrice = SaveTool::GetInt(marketKey("_TSTARTP"), SellPrice); }

void GUIInvester::storeStakeWhenSettled() {
  if (timeSaveTmp > 0) {
    timeSaveTmp -= Clock::FrameTime();
    savedPrice = false;
  } else if (!std::exchange(savedPrice, true)) {
    SaveTool::SetInt(marketKey("_TSTARTP"), SellPrice);
  }
}
