#include "core/spare/timed.h"

#include "core/quorvel.h"
#include "engine/data/scenes.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"

DESCRIBE(ShowDelay, Component) {
  FIELDS(Delay, Duration, Show)
  METHODS(Ending)
}
DESCRIBE(Fliping, Component) { FIELDS(Delay) }
DESCRIBE(ClickToSkipScene, Component) {
  FIELDS(SceneToGo)
  METHODS(ClckToSkip)
}

void ShowDelay::frame() {
  if (!Show || passed_) return;
  float& left = Show->IsShown() ? Duration : Delay;
  if (left > 0) {
    left -= Clock::RealFrameTime();
  } else {
    passed_ = Show->IsShown();
    Show->Show(!passed_);
  }
}
void ShowDelay::Ending() {
  Duration = 0;
  passed_ = true;
  ::Show(Show, false);
}

void Fliping::created() { image_ = Get<Image>(); }
void Fliping::frame() {
  if (timeTmp_ > Delay) {
    if (image_) image_->SetEnabled(!image_->IsEnabled());
    timeTmp_ = 0;
  }
  timeTmp_ += Clock::FrameTime();
}

void ClickToSkipScene::ClckToSkip() {
  if (!skipping_.IsRunning()) skipping_ = Run(skip());
}
Routine ClickToSkipScene::skip() {
  co_await Until([] { return Quorvel.gameData && Quorvel.character && Quorvel.world; });
  if (SceneToGo.empty()) {
    Log::Info("Scene to go is <color=red>Null!</color>");
    co_return;
  }
  Log::Info("<color=#00ff33>Skipped</color>");
  Scenes::Load(SceneToGo);
}
