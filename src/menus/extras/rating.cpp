#include "menus/extras/rating.h"

#include "core/game_data.h"
#include "engine/device/device.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "menus/extras/web_screens.h"
#include "menus/gui_mainmenu.h"

DESCRIBE(RatingDialog, Component) {
  FIELDS(Icon)
  METHODS(Rate, Cancel)
}
DESCRIBE(GameRating, Component) { METHODS(RatingGame) }
DESCRIBE(RatingAfterFinished, Component) { FIELDS(FlagSuccess, RatingDelay, WelcomDia) }

void RatingDialog::enabled() {
  for (size_t i = 0; i < Icon.size(); i++) Show(Icon[i], i == 1);
}

void RatingDialog::Rate() {
  if (const std::string store = Storage::Setting("storePage"); store.empty())
    Log::Info("No storePage in the settings: nothing is opened");
  else
    Device::OpenWebPage(store + "com.tellowmarch.quorvel");
  Cancel();
}

void RatingDialog::Cancel() {
  Quorvel.PlayButtonSound();
  object().Hide();
}

void GameRating::RatingGame() {
  Log::Info("<color=#00ff33>Rating...</color>");
  if (const Ref<GUIMainmenu> menu = Find::First<GUIMainmenu>(); menu && menu->Rater) menu->Rater->object().Show();
}

void RatingAfterFinished::lateFrame() {
  if (!WelcomDia) {
    WelcomDia = Find::First<WelcomeDialog>();
    delay_ = 0;
    return;
  }
  if (flagChecked || !WelcomDia->DialogWasClosed || Storage::Setting("storePage").empty()) return;
  if (delay_ < RatingDelay) {
    delay_ += Clock::FrameTime();
    return;
  }
  if (!Quorvel.gameData || std::ranges::none_of(FlagSuccess, [](const Ref<Object>& flag) { return IsShown(flag); }))
    return;
  Log::Info("Rating game after finished the game!");
  Quorvel.gameData->RateWhenSuccessGame();
  flagChecked = true;
}
