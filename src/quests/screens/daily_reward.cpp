#include "quests/screens/daily_reward.h"

#include <algorithm>

#include "characters/status/character_status.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/net/web.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/key_focus.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_item.h"
#include "quests/unasked.h"
#include "skills/skill_manager.h"

RECORD(Rewards) { FIELDS(MoneyReward, ItemReward, ItemNum, HappynessReward) }
RECORD(JobMoneyRate) { FIELDS(JobIndex, RewardGive) }
DESCRIBE(DailyReward, Component) {
  FIELDS(BlankIcon, Frame, HeaderText, DetailText, GoldText, Num, JobRate, ItemFrame, Take, SFX)
  METHODS(OnFirstStartGame, GetReward, OpenFrame, CloseFrame)
}

namespace {
constexpr int kMoneyAJobLevel = 8;

int dayOfLastGift(const std::string& uid) { return SaveTool::GetInt("LAST_RDAY_" + uid); }

std::string nameOfJob() {
  return Played::Status() && Quorvel.gameData && Quorvel.gameData->Skills ? Quorvel.gameData->Skills->GetJobName() : "";
}

Picture iconOfJob(int jobIndex) {
  const size_t index = static_cast<size_t>(jobIndex - 1);
  return Quorvel.gameData && index < Quorvel.gameData->JobIcon.size() ? Quorvel.gameData->JobIcon[index] : Picture();
}
}  // namespace

// --- which day is it?

void DailyReward::enabled() {
  Show(Frame, false);
  if (!std::exchange(Checked, true)) Run(checking());
}

Routine DailyReward::checking() {
  co_await Until([] { return Unasked::MaySpeak; });
  co_await Seconds(2);
  const std::string clockPage = Storage::Setting("clockPage");
  if (!clockPage.empty() && !Quorvel.IsInternetReached()) {
    Log::Info("<color=red>No Internet!!!</color> Can't give Daily Reward!!!");
    co_return;
  }
  co_await Until([] { return Quorvel.IsPlayerLoaded() && Played::Status(); });
  if (Played::Status()->JobIndex == 0) co_return;
  if (clockPage.empty())
    tryGiveReward(Clock::Today().day, Quorvel.PlayerUID());
  else
    co_await GetTime(Str(clockPage, "?rand=", Chance::Whole(0, 1000)));
}

Routine DailyReward::GetTime(std::string uri) {
  const WebAnswer answer = co_await Web::Get(uri);
  if (!answer.ok)
    Log::Info("<color=red>", answer.error, "</color>");
  else if (const std::optional<int> day = DayOfPage(answer.body))
    tryGiveReward(*day, Quorvel.PlayerUID());
}

std::optional<int> DailyReward::DayOfPage(std::string_view page) {
  constexpr std::string_view opening = "<span id=t1>";
  std::string_view date = page.substr(0, page.find("</span>"));
  if (const size_t begin = date.rfind(opening); begin != date.npos) date.remove_prefix(begin + opening.size());
  return Numbers::ParseInt(date.substr(0, date.find('/')));
}

// --- the offer

void DailyReward::tryGiveReward(int day, const std::string& suffix) {
  Day = day;
  NowIndexReward = std::clamp(SaveTool::GetInt("INDEX_REWARD_" + suffix), 0, 1'000'000);
  const CharacterStatus* status = Played::Status();
  if (!status || day == dayOfLastGift(suffix)) return;
  Log::Info("Give Daily <color=#3dfc03>Reward</color>");
  const Rewards gift = getJobReward(status->JobIndex, NowIndexReward);
  freeItem = gift.ItemReward;
  freeItemNum = gift.ItemNum;
  moneyReward = Numbers::ToInt(gift.MoneyReward + kMoneyAJobLevel * static_cast<double>(status->JobLevel));
  if (ItemFrame) {
    ItemFrame->Type = DetailType::None;
    ItemFrame->SetupItem(freeItem);
  }
  Show(BlankIcon, !freeItem);
  OpenFrame();
  directSaveGame();
}

Rewards DailyReward::getJobReward(int jobIndex, int level) const {
  Rewards gift;
  for (const JobMoneyRate& job : JobRate) {
    const int rows = static_cast<int>(job.RewardGive.size());
    if (job.JobIndex != jobIndex || level < 0 || rows == 0) continue;
    if (level >= rows) Log::Info("<color=red>Reached Maximum of Rewards</color>");
    gift = job.RewardGive[static_cast<size_t>(level < rows ? level : Chance::Whole(0, rows - 1))];
  }
  return gift;
}

void DailyReward::OpenFrame() { Run(opening()); }

Routine DailyReward::opening() {
  co_await Seconds(2);
  co_await Until(Unasked::CanSpeakNow);
  Show(Frame);
  KeyFocus::Lead(Take);
}

void DailyReward::CloseFrame() {
  Quorvel.PlayButtonSound(false, "CloseFrame");
  Show(Frame, false);
  Checked = false;
}

void DailyReward::frame() {
  if (!IsShown(Frame)) return;
  const std::string job = Str("<color=yellow>", nameOfJob(), "</color>");
  const std::string level = Str("<color=yellow>", Played::Status() ? Played::Status()->JobLevel : 0, "</color>");
  SetText(HeaderText, Tr("Daily Money", "ของขวัญรายวัน"));
  SetText(DetailText, Tr(job + " level " + level, "อาชีพ " + job + " ระดับ " + level));
  SetText(GoldText, "+" + Facade::ToMoneyFormat(moneyReward));
  SetText(Num, freeItemNum > 0 ? Str("x", freeItemNum) : "");
}

// --- taking it

void DailyReward::GetReward() {
  if (!Played::Inventory() || dayOfLastGift(Quorvel.PlayerUID()) == Day) return CloseFrame();
  give();
  directSaveGame();
  CloseFrame();
  if (const Sound sound = Chance::Pick(SFX)) Quorvel.Play2DSound(sound);
  const std::string job = Str("<color=yellow>", nameOfJob(), "</color>");
  Notice("Receive " + job + " Daily Rewarded", "ได้รับรางวัลของ " + job + " รายวันแล้ว",
         iconOfJob(Played::Status()->JobIndex), "dailyreward", 5);
}

void DailyReward::give() {
  CharacterInventory& bag = *Played::Inventory();
  bag.AddMoney(moneyReward);
  Quorvel.AddActionText("+" + Facade::ToMoneyFormat(moneyReward), GameIcon(&GameData::MoneyIcon), "", 3, true);
  ++NowIndexReward;
  saveDate(Day, Quorvel.PlayerUID());
  if (!freeItem) return;
  freeItemNum = std::max(freeItemNum, 1);
  bag.AddItemByItemData(freeItem, freeItemNum, "", {}, false);
  Quorvel.AddActionText(freeItem->NameNow(), freeItem->Icon, "", 3, true);
}

void DailyReward::saveDate(int day, const std::string& suffix) const {
  SaveTool::SetInt("INDEX_REWARD_" + suffix, NowIndexReward);
  SaveTool::SetInt("LAST_RDAY_" + suffix, day);
  Log::Info("Daily gift ", NowIndexReward, " taken on day ", day);
}

void DailyReward::directSaveGame() {
  if (Quorvel.playerManager) Quorvel.playerManager->SaveOnlyInventory();
  Log::Info("<color=yellow>Direct</color> save game!!!");
}
