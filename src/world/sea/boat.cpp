#include "world/sea/boat.h"

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "hud/widgets/item_need_gui.h"
#include "skills/skill_manager.h"
#include "world/building/needs.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(BuildBoat, Component) { METHODS(Build) }
DESCRIBE(GUIBuildBoat, Component) {
  FIELDS(itemsNeed, Header, DrawCanvas, ButtonUpgrade, ItemNeed, BuildSounds)
  METHODS(Building, Close)
}
DESCRIBE(RaftController, Component) {
  FIELDS(Warps, SpecialWarps, UsedToWarp)
  METHODS(OpenRaftController)
}
DESCRIBE(BoatObject, Component) { FIELDS(TeleportorTrigger) }

namespace {
constexpr const char* kBoatBuilt = "BUILDBOAT";
}

// --- building it

// The events of a character who wakes up here come a moment after the scene.
void BuildBoat::frame() {
  if (HasHappened(kBoatBuilt)) object().Destroy();
}

void BuildBoat::Build() {
  if (Quorvel.HUD && Quorvel.HUD->BuilderBoat) Quorvel.HUD->BuilderBoat->StartBuild(this);
}

void GUIBuildBoat::StartBuild(Ref<BuildBoat> builder) {
  currentBuilder = builder;
  object().Show();
}

void GUIBuildBoat::enabled() {
  Rows::Build(DrawCanvas, ItemNeed, itemsNeed, [](ItemNeedGUI& row, const ItemFree& need) { row.Item = need; });
  SetText(Header, Tr("Build Boat", "สร้างเรือ"));
  KeyFocus::Surprise(0.5f);  // the second of two quick presses would pay
  frame();
}

void GUIBuildBoat::frame() { Show(ButtonUpgrade, Needs::AreHeld(itemsNeed)); }

void GUIBuildBoat::Building() {
  if (!currentBuilder || !Quorvel.playerManager || !Needs::Pay(itemsNeed)) return;
  if (!BuildSounds.empty()) Quorvel.PlayAtPlayerSound(Chance::Pick(BuildSounds), Quorvel.SFXVolume);
  Quorvel.playerManager->SetEvented(kBoatBuilt);
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  std::exchange(currentBuilder, {})->object().Destroy();
}

void GUIBuildBoat::Close() {
  Quorvel.PlayButtonSound(false, "Close");
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
}

// --- sailing it

void RaftController::started() { skill = SkillManager::Find("CAPTAIN_2"); }

void RaftController::frame() {
  for (int i = 0; skill && skill->Aviarable && i < skill->Level && i < std::ssize(SpecialWarps); ++i)
    offer(SpecialWarps[static_cast<size_t>(i)]);
  for (const WarpStructure& warp : UsedToWarp)
    if (Quorvel.playerManager && Quorvel.playerManager->IsReached(warp.Map)) offer(warp);
}

void RaftController::offer(const WarpStructure& warp) {
  auto same = [&](const WarpStructure& offered) {
    return offered.Map == warp.Map && offered.SceneKey == warp.SceneKey;
  };
  if (std::ranges::none_of(Warps, same)) Warps.push_back(warp);
}

void RaftController::OpenRaftController() {
  if (Quorvel.HUD) Quorvel.HUD->WarpListOpen(Warps, false);
}

void BoatObject::enabled() {
  if (TeleportorTrigger) TeleportorTrigger->IsReady = true;
}

void BoatObject::disabled() {
  if (TeleportorTrigger) TeleportorTrigger->IsReady = false;
}
