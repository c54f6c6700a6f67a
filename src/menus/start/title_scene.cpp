#include "menus/start/title_scene.h"

#include <algorithm>

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/data/scenes.h"
#include "engine/time/clock.h"
#include "menus/settings/settings.h"

DESCRIBE(TitleScene, Component) { FIELDS(Sound, Delay, Logo, SpeedCurve, AlphaSpeed) }
DESCRIBE(LoadingScene, Component) { FIELDS(LoadingSceneDelay, MenuIndex, Active) }
DESCRIBE(SureMaker1, Component) { FIELDS(SceneLoader) }
DESCRIBE(SureMaker2, Component) { FIELDS(SceneLoader) }
DESCRIBE(LoadingToMainmenu, Component) { FIELDS(BackDelay, MainmenuIndex) }

static std::string sceneAt(int index) {
  const std::vector<std::string>& scenes = Scenes::List();
  return index >= 0 && index < static_cast<int>(scenes.size()) ? scenes[static_cast<size_t>(index)] : "menu";
}

void TitleScene::created() {
  Settings::LoadLanguage();
  constexpr int kPictures = 30;  // enough for a logo
  Clock::SetPicturesPerSecond(kPictures);
  if (Logo) startSize = Logo->Get<UiRect>()->Size;
  Run(playSound());
  Log::Info("Start FPS <color=yellow>", kPictures, "</color>");
}

Routine TitleScene::playSound() {
  co_await Seconds(Delay);
  if (!Sound) co_return;
  Sound->Volume *= SaveTool::GetFloatWithin("SFX_V", 1, 0, 1);  // the settings are loaded later
  Sound->Play();
}

float TitleScene::sizeAt(float time) const {
  constexpr float kStep = 0.5f;
  if (SpeedCurve.empty()) return 1;
  const float place = std::clamp(time / kStep, 0.0f, static_cast<float>(SpeedCurve.size() - 1));
  const size_t from = static_cast<size_t>(place), to = std::min(from + 1, SpeedCurve.size() - 1);
  const float share = place - static_cast<float>(from);
  return Lerp(SpeedCurve[from], SpeedCurve[to], share * share * (3 - 2 * share));
}

void TitleScene::frame() {
  if (Logo) {
    Logo->Get<UiRect>()->Size = startSize * sizeAt(indexFrame);
    Logo->Tint = Lerp(Logo->Tint, Colors::White, AlphaSpeed * Clock::FrameTime());
  }
  indexFrame += Clock::FrameTime() * 0.5f;
}

void LoadingScene::created() {
  Quorvel.SetVolumeListener(0, true);
  Run(loadMenu());
}

// The title is gone by the time the menu stands.
static Routine endLoading() {
  co_await Until([] { return !Scenes::IsLoading(); });
  Quorvel.IsLoadingScene = false;
}

Routine LoadingScene::loadMenu() {
  co_await Seconds(LoadingSceneDelay);
  co_await Until([this] { return Active; });
  Quorvel.IsLoadingScene = true;
  Scenes::LoadInBackground(sceneAt(MenuIndex));
  RunLasting(endLoading());
  while (Scenes::IsLoading()) {
    Process = Scenes::Progress();
    co_await NextFrame();
  }
}

void SureMaker1::frame() {
  if (SceneLoader && Quorvel.gameData) SceneLoader->Active = true;
}
void SureMaker2::frame() {
  if (SceneLoader && Quorvel.HUD) SceneLoader->Active = true;
}

void LoadingToMainmenu::created() { Run(goBack()); }

Routine LoadingToMainmenu::goBack() {
  co_await Seconds(BackDelay);
  Scenes::Load(sceneAt(MainmenuIndex));
}
