#include <cstdio>

#include "core/ext/effects.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"

// What the game root fetches from outside, and the sweeping of the save at the start.

// The host is a setting of whoever publishes the game. Without one the game plays on by itself.
Routine GameData::GetWelcomeText() {
  const int today = Clock::Today().day;
  const std::string saved = SaveTool::GetString("WELCOMETEXT");
  const std::string host = Storage::Setting("webHost");
  const bool isFresh = !saved.empty() && SaveTool::GetInt("WELCOMEDAY") == today;
  Quorvel.WelcomeText = saved;
  if (isFresh || host.empty()) co_return;
  if (!Quorvel.IsInternetReached()) {
    Log::Info("Load From <color=yellow>Tmp</color>");
    co_return;
  }

  Waiting waiting("welcome");
  const Web::Fields query{{"rand", Str(Chance::Whole(0, 1000))},
                          {"type", Device::TypeName()},
                          {"id", Device::Id()},
                          {"language", IsEnglish() ? "EN" : "TH"}};
  const WebAnswer answer = co_await Web::Get(host + "/Quorvel/Welcome.php", query);
  if (!answer.ok) {
    Log::Warning("<color=red>", answer.error, "</color>");
    Quorvel.StopWaiting("all");
    co_return;
  }
  Quorvel.WelcomeText = answer.body;
  SaveTool::SetString("WELCOMETEXT", answer.body);
  SaveTool::SetInt("WELCOMEDAY", today);
}

void GameData::InternetChecking() {
  const std::string page = Storage::Setting("speedPage");
  if (!page.empty()) Run(CheckInternetSpeed(page));
}

Routine GameData::CheckInternetSpeed(std::string url) {
  InternetSlow = false;
  timeCounterForInternet = 0;
  const WebAnswer answer = co_await Web::Get(url);
  if (!answer.ok) {
    Log::Warning("Error: <color=red>", answer.error, "</color>");
    Quorvel.StopWaiting("all");
    co_return;
  }
  timeCounterForInternet = answer.seconds;
  InternetSlow = answer.seconds > LimitConntectSec;
}

bool Facade::IsInternetReached() const { return !(gameData && gameData->InternetSlow) && Web::IsReachable(); }

void Facade::TellConnection() {
  enum { kSlow = 1, kGood, kLost };
  const int state = IsInternetReached() ? kGood : gameData && gameData->InternetSlow ? kSlow : kLost;
  if (std::exchange(IsInternetWarning, state) == state) return;
  if (state == kSlow) {
    Log::Info("Internet too <color=red>Slow</color>");
    Notice("Your Internet too <color=red>Slow</color>", "Internet ของคุณ <color=red>ช้าเกินไป</color>",
           GameIcon(&GameData::LostConnectionIcon), "tooSlow", 5);
  } else if (state == kGood) {
    Notice("Your Internet is <color=green>Good</color>", "สัญญาน Internet ของคุณ <color=green>ดี</color>",
           GameIcon(&GameData::ConnectionIcon), "goodInternet", 5);
  } else {
    Notice("Your Internet <color=red>Lost</color> Connected", "Internet ของคุณ <color=red>ขาด</color> การเชื่อมต่อ",
           GameIcon(&GameData::LostConnectionIcon), "lostconnection", 5);
  }
}

namespace {
void tellStatus(std::string_view english, std::string_view thai) {
  const Ref<Object> line = Find::Named("LoadingStatus");
  if (line) SetText(line->Get<Label>(), Tr(english, thai));
}
}  // namespace

Routine GameData::clearLostUID() {
  clearLosted = false;
  tellStatus("Clearing Unused Save Keys", "กำลังกวาดล้างขยะในไฟล์บันทึก");
  co_await EndOfFrame();
  co_await Seconds(1);
  SaveTool::ClearLostUID();
  co_await Seconds(1);
  clearLosted = true;
  const std::string count = Numbers::Grouped(static_cast<int64_t>(SaveTool::JunkFound));
  if (SaveTool::JunkFound <= 0)
    tellStatus("<color=green>No Junk!</color>", "<color=green>ไม่พบขยะ</color>");
  else
    tellStatus("Junk found <color=red>" + count + "</color>", "พบขยะ <color=red>" + count + "</color> ไฟล์");
  SaveTool::PreloadCharacters();
}

float GameData::CalculateSpeed(uint64_t bytes, int64_t milliseconds) {
  return milliseconds > 0 ? static_cast<float>(bytes) * 8 / (static_cast<float>(milliseconds) / 1000) / 1e6f : 0;
}

// The store's own place for a save, before the game named one. It goes only when the new file holds all of it.
Routine GameData::getOldLocationSaveFirst() {
  const Facade::SaveFileSettings settings = Facade::GetSaveFileSettings();
  const std::string old = Storage::Folder() + "Save";
  Log::Info("Copy Old Save to new Location :<color=yellow>", settings.Path, "</color>");
  SaveStore before;
  if (before.Open(old, settings.Password) != SaveStore::State::Good) co_return;
  co_await EndOfFrame();
  if (!SaveTool::ApplySaveData(before.Export()) || !SaveTool::WriteNow()) co_return;
  Log::Info("<color=red>Delete</color> Old Location!!!");
  std::remove(old.c_str());
  Log::Info("Copied <color=#3dfc03>Success!</color>");
}
