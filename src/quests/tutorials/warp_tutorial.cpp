#include "quests/tutorials/warp_tutorial.h"

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/time/clock.h"
#include "persistence/store/save_tool.h"

DESCRIBE(WarpTutorial, Component) {
  FIELDS(Tutorial, Delay)
  METHODS(OnEnableMap, IKnowThat)
}

static std::string Key() { return "MapWarp_" + Quorvel.PlayerUID(); }

void WarpTutorial::OnEnableMap() {
  knows_ = SaveTool::GetInt(Key()) == 1;
  Show(Tutorial, false);
  shownFor_ = 0;
}

void WarpTutorial::frame() {
  if (knows_) return;
  shownFor_ += Clock::FrameTime();
  if (shownFor_ >= Delay) Show(Tutorial);
}

void WarpTutorial::IKnowThat() {
  knows_ = true;
  SaveTool::SetInt(Key(), 1);
  Show(Tutorial, false);
}
