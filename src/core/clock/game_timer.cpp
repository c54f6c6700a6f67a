#include "core/clock/game_timer.h"

#include <algorithm>
#include <cmath>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/feedback/notices.h"
#include "hud/player_hud.h"
#include "npcs/registry/npc_manager.h"
#include "quests/achievements/achievement_system.h"
#include "world/farming/plant.h"
#include "world/placed/object_placed_manager.h"

RECORD(MonthPreset) { FIELDS(Day, RainRate, Temperature, MonthName, MonthNameENG) }
RECORD(GameDate) { FIELDS(Preset) }
DESCRIBE(GameTimer, Component) {
  FIELDS(StartGameTime, SecPerDay, WorldDate, StartYears, ChikenSound, SecText, MinText, DayText, HourText, UseTime)
  METHODS(OnNextDay, OnStartGame, NextDay, NextMonth, SleepHours, TimeTravel)
}

const std::string& MonthPreset::NameNow() const { return IsEnglish() ? MonthNameENG : MonthName; }

std::string GameDate::Clock() const {
  return Str(Numbers::Padded(Numbers::ToInt(deltaHour) % 24, 2), ':',
             Numbers::Padded(Numbers::ToInt(deltaMinute) % 60, 2));
}

bool IsNight() {
  const float hour = Quorvel.timer ? Quorvel.timer->WorldDate.deltaHour : 12;
  return hour > 18 || hour < 6;
}

void GameTimer::started() { MaxDayOfYear = GetMaxDayOfYear(); }

void GameTimer::frame() {
  if (Scenes::Current() == "menu" || !Quorvel.IsPlaying || Quorvel.TimeScale <= 0 || Clock::Now() < lastTick_ + 1)
    return;
  ++GameTime;
  lastTick_ = Clock::Now();
  DateUpdate();
}

// All in single precision: the boundaries of the days depend on it.
void GameTimer::DateUpdate() {
  if (MaxDayOfYear <= 0 || SecPerDay <= 0) return;  // a world without months has no date
  TotalDays = static_cast<float>(GameTime) / SecPerDay;
  TotalYears = GetYear(GameTime);
  DayInYear = Numbers::ToInt(std::fmod(TotalYears, 1.0f) * static_cast<float>(MaxDayOfYear));
  MonthInYear = GetMonth(DayInYear);
  DayInMonth = GetDayInMonth(DayInYear, MonthInYear);
  WorldDate.Time = TotalDays - std::ceil(TotalDays) + 1;

  if (Quorvel.npcManger) Quorvel.npcManger->UpdateAllNPC(1);

  WorldDate.Day = DayInMonth;
  WorldDate.deltaHour = WorldDate.Time * 24;
  WorldDate.deltaMinute = (WorldDate.deltaHour - std::ceil(WorldDate.deltaHour) + 1) * 60;
  WorldDate.Month = MonthInYear;
  WorldDate.Year = Numbers::ToInt(StartYears + TotalYears);
  // In whole days: a fraction slips to another weekday at midnight.
  const int days = Numbers::ToInt(TotalYears) * MaxDayOfYear + DayInYear;
  WorldDate.FirstDayOnMonth = std::max(0, days - DayInMonth) % 7;
  if (DayInMonth != lastDay) announceNextDay();  // with the new date: also a month or a year may have ended
}

void GameTimer::announceNextDay() {
  object().SendUpward("OnNextDay");
  if (Quorvel.Player()) Quorvel.Player()->object().SendUpward("OnNextDay");
  lastDay = DayInMonth;
}

int GameTimer::GetMonth(int day) const {
  const std::vector<MonthPreset>& months = WorldDate.Preset;
  int days = 0;
  for (size_t i = 0; i < months.size(); ++i)
    if ((days += months[i].Day) >= day) return static_cast<int>(i);
  return std::max(0, static_cast<int>(months.size()) - 1);
}

int GameTimer::GetDayInMonth(int totalDay, int month) const {
  for (int i = 0; i < month && i < static_cast<int>(WorldDate.Preset.size()); ++i)
    totalDay -= WorldDate.Preset[static_cast<size_t>(i)].Day;
  return totalDay;
}

int GameTimer::GetMaxDayOfYear() const {
  int days = 0;
  for (const MonthPreset& month : WorldDate.Preset) days += month.Day;
  return days;
}

float GameTimer::GetYear(int64_t totalsec) const {
  const float days = static_cast<float>(totalsec) / SecPerDay;
  return days > 1 && MaxDayOfYear > 0 ? days / static_cast<float>(MaxDayOfYear) : 0;
}

void GameTimer::skip(float amount) {
  GameTime += Numbers::ToInt64(amount);
  TimePassed += amount;
  TimePassedFC(amount);
}

// Who lives with the player grows twice as much over a skipped night as over a journey.
void GameTimer::skipAndAgeNPCs(float amount) {
  skip(amount);
  if (Quorvel.npcManger) Quorvel.npcManger->UpdateAllNPC(amount);
}

void GameTimer::TimePassedFC(float time) {
  for (const Ref<Plant>& plant : Find::All<Plant>()) plant->TimePassed(Numbers::ToInt64(time));
  if (Quorvel.objectManager)
    for (ObjectPlacedSaved& placed : Quorvel.objectManager->Objects) placed.Time += Numbers::ToInt64(time);
  if (Quorvel.npcManger) Quorvel.npcManger->UpdateAllNPC(time);
}

void GameTimer::TimeTravel(float time) { skip(time); }

void GameTimer::NextDay() { skipAndAgeNPCs(SecPerDay * (1.285f - WorldDate.Time)); }

void GameTimer::NextMonth() { skipAndAgeNPCs(SecPerDay * 32); }

void GameTimer::SleepHours() {
  constexpr float kShortest = 333, kLongest = 450;  // game seconds
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const float strength = player ? static_cast<float>(player->Status.STR) / 50 : 1;  // the strong are rested sooner
  const float sleep = std::clamp(Chance::Real(kShortest - strength, kLongest), kShortest, kLongest);
  Log::Info(SecPerDay, " : sec perday Strong is <color=yellow>", strength, "</color> sleep time is <color=#12b8ff>",
            sleep, "</color>");
  skipAndAgeNPCs(sleep);
  const int hours = Numbers::ToInt(sleep / (SecPerDay / 24));
  Notice(Str("Time Passed ", hours, " hours"), Str("เวลาผ่านไป ", hours, " ชั่วโมง"), GameIcon(&GameData::TimeIcon),
         "sleep");
}

void GameTimer::OnNextDay() {
  const MonthPreset* month = MonthInYear < static_cast<int>(WorldDate.Preset.size())
                                 ? &WorldDate.Preset[static_cast<size_t>(MonthInYear)]
                                 : nullptr;
  if (month && Quorvel.HUD && Quorvel.HUD->Boardcast)
    Quorvel.HUD->Boardcast->ShowText(Str(WorldDate.ShownDay(), " ", month->NameNow(), " ", WorldDate.Year),
                                     Colors::White, 5);
}

void GameTimer::OnStartGame() {
  if (Quorvel.Achievements) Quorvel.Achievements->SetFirstPassedLoaded();
}

void GameTimer::ChickenCall() {
  if (Quorvel.SceneConfig && Quorvel.SceneConfig->HasChickenCall) Run(chickenCall());
}

Routine GameTimer::chickenCall() {
  co_await Seconds(2);
  if (WorldDate.deltaHour >= 4 && WorldDate.deltaHour < 7) Quorvel.Play2DSound(Chance::Pick(ChikenSound));
}

std::string GameTimer::SecToRealDate(float second) const {
  const int whole = std::max(0, Numbers::ToInt(second));
  const int minutes = whole / 60, seconds = whole % 60;
  const std::vector<std::string>& words = minutes > 0 ? MinText : SecText;
  const size_t language = IsEnglish() ? 0 : 1;
  const std::string word = language < words.size() ? words[language] : "";
  return minutes > 0 ? Str(minutes, seconds < 10 ? ":0" : ":", seconds, " ", word) : Str(seconds, " ", word);
}

void GameTimer::SaveTime(float later) {
  if (!Quorvel.playerManager) return;
  const std::string& uid = Quorvel.playerManager->PlayerUID;
  SaveTool::SetString("GAMETIME_SEC_" + uid, Str(GameTime + Numbers::ToInt64(later)));
  SaveTool::SetInt("LAST_DAY_" + uid, lastDay);
}

bool GameTimer::LoadTime() {
  const std::string uid = Quorvel.PlayerUID();
  const std::string key = "GAMETIME_SEC_" + uid;
  GameTime = SaveTool::HasKey(key) ? Numbers::Int64Or0(SaveTool::GetString(key, "")) : StartGameTime;
  constexpr int64_t kLatest = 1'000'000'000;  // thirty years of play without a break
  GameTime = std::clamp<int64_t>(GameTime, 0, kLatest);
  lastDay = SaveTool::GetInt("LAST_DAY_" + uid, 1);
  return true;
}
