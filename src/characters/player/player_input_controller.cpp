#include "characters/player/player_input_controller.h"

#include "characters/body/layers.h"
#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/ext/later.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/double_tap.h"
#include "engine/ui/hit_test.h"
#include "hud/controls/gui_interactive.h"
#include "hud/player_hud.h"
#include "menus/settings/gui_setting.h"

DESCRIBE(PlayerInputController, Component) {
  METHODS(MustStop, DirectlyControl, FlipTo)
  ORDER(100)  // the player's last word in a frame, when every other step has run
}

void PlayerInputController::started() {
  character = Get<PlayerCharacter>();
  constexpr float kLookedAround = 6;  // whoever taps slowly now has seen the place, and means its signs
  Run(Later(kLookedAround, [this] { pause_ = std::min<float>(pause_, DoubleTap::kSeconds); }));
}

void PlayerInputController::lateFrame() {
  listenForPause();
  runDash();
  if (!Quorvel.HUD) return;
  pauseGame();
  if (const Ref<GUISetting> settings = Quorvel.HUD->InGameSetting;
      settings && settings->ConsoleObj && settings->ConsoleObj->IsActive())
    return;
  if (Quorvel.HUD->IsFishingGUI()) Input::ShowPointer(true);
  if (delayPress > 0) delayPress -= Clock::FrameTime();
  readStick();
  if (!character) {
    character = Get<PlayerCharacter>();
    return;
  }
  if (Quorvel.HUD->IsFishing() || Quorvel.HUD->IsSelling()) return;

  // What was let go of in the last frame still has to be told.
  touching_ = Input::IsTouching() || touchedBefore_;
  touchedBefore_ = Input::IsTouching();
  if (touching_ && !pressButtons()) return;
  if (object().Parent())
    steer();
  else
    walk();
  if (!Input::Touches().empty() && !Quorvel.HUD->IsCovered()) pick();
}

void PlayerInputController::runDash() {
  if (timeDashed <= 0)
    dashPower = {};
  else
    timeDashed -= Clock::FrameTime();
}

void PlayerInputController::pauseGame() {
  const PlayerHUD& hud = *Quorvel.HUD;
  const bool paused =
      hud.IsDialogOpenned() || hud.IsDrawOptions || (Quorvel.gameData && IsOpen(Quorvel.gameData->WaitingIcon));
  Quorvel.TimeScale = paused ? 0 : 1;
}

void PlayerInputController::readStick() {
  targetAxis = Input::Axis("Horizontal");
  if (IsMustStop) {
    targetAxis = 0.01f;
    IsMustStop = false;
  } else if (std::abs(targetAxis) > 0.5f && timeDelayInput <= 0 && Quorvel.TimeScale > 0) {
    walkAwayFromOptions();
  }
  if (timeDelayInput > 0) timeDelayInput -= Clock::FrameTime();
}

void PlayerInputController::walkAwayFromOptions() {
  PlayerHUD& hud = *Quorvel.HUD;
  if (!hud.IsDrawOptionSomething) return;
  hud.ClearInspected();
  Quorvel.ResetOptions();
  hud.BackToFocusPlayer();
  hud.IsShowOption = false;
  Quorvel.CurrentTalkingTo = {};
}

// --- buttons

bool PlayerInputController::pressButtons() {
  const PlayerHUD& hud = *Quorvel.HUD;
  const auto isFree = [&] { return !hud.IsDrawOptions && !hud.IsCovered(); };
  if (Input::WasPressed("Sit") && isFree()) {
    if (character->Status.RestLevel > 0) {
      character->Rest(0);
      return false;
    }
    character->SitRest(true);
  }
  if (Input::WasPressed("Reload") && isFree()) character->Reload();
  if (Input::WasPressed("Recent") && isFree()) character->UseRecentlyItem();
  if (Input::IsHeld("JumpUp") && delayPress <= 0 && isFree()) jump();
  hit();
  return true;
}

// The same button stands up, leaves the stall, gets off, and jumps.
void PlayerInputController::jump() {
  if (character->Status.RestLevel > 0) {
    character->Rest(0);
    delayPress = 0.2f;
  } else if (character->IsSelling) {
    character->StopSelling();
    timeDelayInput = 0.2f;
  } else if (timeDelayInput <= 0) {
    character->Jump();
  }
  if (Ref<Object> ride = object().Parent()) ride->SendUpward("Pop");
}

void PlayerInputController::hit() {
  if (!Input::IsHeld("Hit") || Quorvel.HUD->IsDrawOptions) return character->UnAttack();
  if (Quorvel.HUD->IsCovered()) return;
  if (Input::WasPressed("Hit")) character->GetUp();
  character->Attack();
}

// --- ways

// A vehicle follows the stick in steps and rolls out in between, but sets off and turns at once.
void PlayerInputController::steer() {
  Ref<Object> ride = object().Parent();
  float time = Clock::FrameTime();
  ride->SendUpward("DesirControl", targetAxis);
  delayFlip += time;
  if (delayFlip >= 0.25f || (targetAxis != 0 && targetAxis * axis.x <= 0)) {
    axis.x = targetAxis;
    delayFlip = 0;
  } else {
    axis.x -= axis.x * time;
    targetAxis -= targetAxis * time;
  }
  if (Quorvel.HUD->IsOption()) axis = {};
  if (ride) ride->SendUpward("Control", axis);
}

void PlayerInputController::walk() {
  if (touching_) axis = {Input::Axis("Horizontal"), 0};
  if (axis.x != 0 && character->IsPicking) {
    Log::Info("Moving, Stop <color=yellow>Pick</color>");
    Quorvel.StopPickings = true;
  }
  if (Quorvel.HUD->IsOption()) {
    closeNpcPanels();
    axis = {};
  }
  standUp();
  character->Move(axis + AxisAddmore + dashPower);
}

// Whoever sits and wants to go gets up.
void PlayerInputController::standUp() {
  if (std::abs(axis.x) > 0.5f) character->GetUp();
}

// Whoever keeps walking has had enough of the talk, but not who has only just come. In a ring the keys choose, and a
// thumb may stray while the other one does.
void PlayerInputController::closeNpcPanels() {
  const PlayerHUD& hud = *Quorvel.HUD;
  if (!hud.IsShowOption || IsOpen(hud.Dialog)) return;
  const bool isByThumb = Input::PlayedWith() == Input::Means::Finger;
  const bool pushes = hud.IsDrawOptions ? isByThumb && std::abs(axis.x) > 0.5f : axis.x != 0;
  bool leaves = pushes && timeDelayInput <= 0 && !IsOpen(hud.SetNamePanel);
  timeTmpMoveToClose = leaves ? timeTmpMoveToClose + Clock::FrameTime() : 0;
  if (timeTmpMoveToClose < 0.2f) return;
  timeTmpMoveToClose = 0;
  Quorvel.HUD->NPCCloseAll();
}

// --- taps on the world

static Ref<Object> underPointer(int layer) {
  for (const Ref<PickArea>& area : PickArea::Under(Input::Pointer()))
    if (area->object().Layer() == layer) return area->object();
  return {};
}

template <typename Kind>
static bool isOn(Vec2 screen) {
  const Ref<Object> met = HitTest(screen).Met();
  return met && met->GetUpward<Kind>();
}

bool PlayerInputController::IsTappingOn() const {
  return sinceTap_ < pause_ && !Input::WasPressed("Pick");  // that key has its own rule
}

void PlayerInputController::OnUsed() { pause_ = DoubleTap::kSeconds; }

void PlayerInputController::listenForPause() {
  sinceTap_ += Clock::RealFrameTime();
  const auto goesOn = [](const Input::Finger& finger) { return DoubleTap::IsSameSpot(finger.position, signTappedAt_); };
  if (!Input::IsHeld("Enter") && std::ranges::none_of(Input::Touches(), goesOn)) return;
  if (sinceTap_ >= pause_) pause_ = 0;
  sinceTap_ = 0;
}

void PlayerInputController::noteSign(Vec2 screen) {
  if (!DoubleTap::IsSameSpot(screen, signTappedAt_)) pause_ = 0;
  signTappedAt_ = screen;
}

void PlayerInputController::pick() {
  const std::vector<Input::Finger> fingers = Input::Touches();
  for (const Input::Finger& finger : fingers) {
    const bool begins = finger.phase == Input::Phase::Began;
    if (begins) beginTouch(finger);
    if (finger.phase == Input::Phase::Held || !Ext::Has(freeFingers_, finger.id)) continue;
    if (DoubleTap::HasClosedWindow(finger.position)) continue;
    const Ref<Object> meant = thingAt(finger.position);
    if (!meant && begins) tapNothing(finger);
    if (!meant) continue;
    if (meant->Get<GUIInteractive>()) {
      noteSign(finger.position);
      std::erase(freeFingers_, finger.id);
    }
    Log::Info("Touch Picking <color=yellow>", meant->Name(), "</color>");
    meant->SendUpward("Select", object());
    if (meant) meant->SendUpward("TouchPick", object());
  }
}

// Whoever presses a button means nothing behind it. The stick's wide field is no button: things that lie there can be
// tapped.
void PlayerInputController::beginTouch(const Input::Finger& finger) {
  std::erase(freeFingers_, finger.id);
  if (!finger.overInterface || !isOn<Control>(finger.position))
    freeFingers_.push_back(finger.id);
  else if (!isOn<PadButton>(finger.position))
    noteSign(finger.position);  // it may be a sign's icon beside the thumb
}

// Of all that lies under a finger, a sign is meant, for it is drawn on top; or else the thing nearest to the player.
Ref<Object> PlayerInputController::thingAt(Vec2 screen) const {
  const Ref<PickArea> meant = Ext::MinBy(PickArea::Under(screen), [&](const Ref<PickArea>& area) {
    return area->Get<GUIInteractive>() ? -1 : Distance(area->object().Position(), object().Position());
  });
  return meant ? Ref(meant->object()) : nullptr;
}

// Closes an open menu. But whoever taps on and on at a sign opens one with the first tap, and then finds the sign gone:
// that leaves the menu open.
void PlayerInputController::tapNothing(const Input::Finger& finger) {
  const bool hasJustOpened = timeDelayInput > 0;
  if ((IsTappingOn() || hasJustOpened) && DoubleTap::IsSameSpot(finger.position, signTappedAt_)) return;
  if (Quorvel.HUD->IsDrawOptions) std::erase(freeFingers_, finger.id);  // the sign comes back under it, and isn't meant
  walkAwayFromOptions();
}

bool PlayerInputController::IsPointerOverUIElement() {
  return ClickOnUI() || underPointer(kOverlayLayer) || Input::IsPointerOverInterface();
}

Ref<Object> PlayerInputController::GetClickAtUI() { return underPointer(kSignsLayer); }

// --- told from outside

void PlayerInputController::ApplyDash(Vec2 power, float time) {
  dashPower = power;
  timeDashed = time;
}

void PlayerInputController::SetAxis(Vec2 dir) {
  if (character) character->Move(dir);
  axis = dir;
}

void PlayerInputController::MustStop() {
  IsMustStop = true;
  timeDelayInput = 1;
}

void PlayerInputController::DirectlyControl(Vec2 newAxis) {
  if (character) character->flipAfterAttackDelay = 0;
  axis = newAxis;
  targetAxis = newAxis.x;
}

void PlayerInputController::FlipTo(int dir) {
  Vec3 scale = object().Scale();
  if (dir != 0) object().SetScale({std::abs(scale.x) * static_cast<float>(dir), scale.y, scale.z});
}
