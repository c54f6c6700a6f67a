#include "menus/start/preloader.h"

#include "core/quorvel.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/feedback/notices.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"

DESCRIBE(Preloader, Component) {
  FIELDS(LoadBar, PreLoader, TextDetail)
  METHODS(SuddenLoad)
}
DESCRIBE(TravelCover, Component) { FIELDS(While, Cover, Seconds) }
DESCRIBE(PreloadGUI, Component) { FIELDS(PreloadColor, MainPreloader) }
DESCRIBE(PreloadSetup, Component) { FIELDS(Rotater) }
RECORD(TextLoader) { FIELDS(Text, TextENG) }
DESCRIBE(FakeLoader, Component) { FIELDS(TextLoaderDetail, TextAll, ShowTime) }
DESCRIBE(StartingWarning, Component) { FIELDS(WarnText, TimeMaximumToWait) }

void Preloader::created() { QuorvelPreloader::preloader = *this; }

void Preloader::SetBar(float value, float valueMax) {
  counter += 1;
  if (!LoadBar) return;
  LoadBar->SetBar(value, valueMax);
  SetText(TextDetail, GetDataDetail(counter));
}

void Preloader::SuddenLoad(bool show) {
  counter = 0;
  Show(PreLoader, show);
  Quorvel.IsLoadingLevel = show;
  if (LoadBar) LoadBar->SetBar(0, 1);
}

std::string Preloader::GetDataDetail(float kb) const { return kb < 1000 ? Str(kb, " KB.") : Str(kb / 1000, " MB."); }

// Each step forward counts.
void Preloader::followJourney() {
  if (!LoadBar || !Quorvel.sceneLoader) return;
  const float way = Quorvel.sceneLoader->processBarValue;
  if (way > LoadBar->Value) SetBar(way, 1);
  LoadBar->Value = way;
}

void Preloader::frame() {
  followJourney();
  if (!Atmosphere)
    Atmosphere = Find::Named("Atmosphere");
  else
    Atmosphere->Show(!Quorvel.IsLoadingLevel);
  if (!Quorvel.IsLoadingLevel) counter = 0;
  Show(PreLoader, Quorvel.IsLoadingLevel);
}

void TravelCover::lateFrame() {
  if (!Cover) return;
  const float step = Clock::RealFrameTime() / Seconds;
  const Ref<Image> dark = Quorvel.HUD ? Quorvel.HUD->BlackTexture : nullptr;
  const bool isOnTheWay = std::ranges::any_of(While, [](const Ref<Object>& sign) { return IsShown(sign); });
  const bool isOver = !isOnTheWay && !(dark && dark->object().IsActive() && dark->Tint.a >= 1);
  if (isOnTheWay) Cover->Alpha = Quorvel.IsLoadingLevel ? 1 : std::min(1.0f, Cover->Alpha + step);
  if (isOver) Cover->Alpha = std::max(0.0f, Cover->Alpha - step);
  Cover->object().Show(Cover->Alpha > 0);
}

void PreloadGUI::enabled() {
  if (MainPreloader) MainPreloader->Tint = PreloadColor;
}

void FakeLoader::showTip() {
  timeTmp = 0;
  if (TextAll.empty()) return;
  const TextLoader tip = Chance::Pick(TextAll);
  SetText(TextLoaderDetail, Tr(tip.TextENG, tip.Text));
}

void FakeLoader::frame() {
  if (!TextLoaderDetail) return;
  timeTmp += Clock::FrameTime();
  if (timeTmp >= ShowTime) showTip();
}

void StartingWarning::enabled() {
  timeCounter = 0;
  SetText(WarnText, Tr("Starting...", "กำลังเริ่มเกม..."));
}

void StartingWarning::frame() {
  timeCounter += Clock::FrameTime();
  if (timeCounter >= TimeMaximumToWait)
    SetText(WarnText, Tr("Something <color=red>wrong</color>, \nshould reopen again.",
                         "มี <color=red>ข้อผิดพลาด</color> ควร ปิด/เปิด เกมใหม่"));
}
