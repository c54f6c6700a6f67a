#include "quests/tutorials/warp_tutorial.h"

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/time/clock.h"

DESCRIBE(WarpTutorial, Component) {
  FIELDS(Tutorial, Delay, DirectlyClose)
  METHODS(OnEnableMap, StartWarp, IKnowThat, ApplyOnSaveGame, ResetOnMenuLoad)
}

static std::string warpKey() { return "MapWarp_" + Quorvel.PlayerUID(); }

void WarpTutorial::hide() {
  Show(Tutorial, false);
  timeTmp = 0;
}

void WarpTutorial::OnEnableMap() {
  if (!std::exchange(loaded, true)) knowThat = SaveTool::HasKey(warpKey());
  if (!knowThat) Log::Info("I still <color=red>don't</color> know how to warp");
  hide();
}

void WarpTutorial::frame() {
  if (knowThat || DirectlyClose) return;
  timeTmp += Clock::FrameTime();
  if (timeTmp >= Delay) Show(Tutorial);
}

void WarpTutorial::StartWarp() {
  Log::Info("I <color=#00ff33>Know</color> by Warp");
  knowThat = true;
  hide();
}

void WarpTutorial::IKnowThat() {
  knowThat = DirectlyClose = true;
  hide();
  Quorvel.PlayButtonSound(false, "IKnowThat");
}

void WarpTutorial::ApplyOnSaveGame() {
  if (knowThat || DirectlyClose) SaveTool::SetInt(warpKey(), 1);
  loaded = false;
}

void WarpTutorial::ResetOnMenuLoad() {
  loaded = knowThat = DirectlyClose = false;
  hide();
}
