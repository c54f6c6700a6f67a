#include "hud/widgets/signs_and_switches.h"

#include "core/quorvel.h"
#include "engine/base/numbers.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui_place.h"
#include "hud/player_hud.h"
#include "quests/log/npc_quest_list.h"

DESCRIBE(WaitingAsk, Component) { FIELDS(MyQuest, ProcessImg, MyRenderer) }

DESCRIBE(PositionIfDisable, Component) { FIELDS(PositionDisable, PositionEnable, Target, Self, Above) }

DESCRIBE(UIEventTrigger, Component) {
  FIELDS(MethodName)
  METHODS(Select)
}

DESCRIBE(UISplingFX, Component) { FIELDS(Rect, SpeedUp, SpeedDown, Min, Max) }

DESCRIBE(VisibleChecker, Component) { FIELDS(IsVisible, VisibleObject, CanvasInside, SeeYOffset) }

void WaitingAsk::SetEnabled(bool ena) {
  if (ena == isEnabled_) return;
  isEnabled_ = ena;
  if (!ena) show(0);
}

void WaitingAsk::show(int index) {
  if (MyRenderer && index >= 0 && index < static_cast<int>(ProcessImg.size()))
    MyRenderer->Image = ProcessImg[static_cast<size_t>(index)];
}

void WaitingAsk::lateFrame() {
  if (!isEnabled_) return;
  if (MyRenderer) MyRenderer->SetEnabled(Quorvel.TimeScale > 0);
  if (!MyQuest) {
    object().Destroy();
    return;
  }
  const float passed = Ratio(MyQuest->timeAskingFirstDelayTmp, MyQuest->AskingDelay);
  show(Numbers::ToInt(passed * static_cast<float>(ProcessImg.size())));
  if (MyRenderer) MyRenderer->object().Show(MyQuest->object().IsShown());
}

void PositionIfDisable::frame() {
  if (!Self) return;
  const bool isAside = Target && Target->object().IsActive();
  Self->At = isAside ? PositionEnable : PositionDisable;
  if (!isAside || !Above) return;
  const UiPlace parent = UiPlaces::OnCanvas(*Self->object().Parent());
  const Vec2 corner{parent.Around().min.x, parent.Around().Max().y};
  Self->At += (Above->CanvasBox().min - corner) / parent.matrix.d;
}

void UIEventTrigger::Select() {
  if (Quorvel.HUD) Quorvel.HUD->object().Send(MethodName, object());
}

void UISplingFX::started() {
  if (Rect) baseSize_ = Rect->Size;
}

void UISplingFX::frame() {
  if (!Rect) return;
  size_ += (up_ ? SpeedUp : -SpeedDown) * Clock::FrameTime();
  if (size_ >= Max) up_ = false;
  if (size_ <= Min) up_ = true;
  Rect->Size = baseSize_ * std::clamp(size_, Min, Max);
}

bool VisibleChecker::Check() {
  const Ref<UiRect> row = VisibleObject ? VisibleObject : Get<UiRect>();
  const Ref<ScrollView> list = object().GetUpward<ScrollView>();
  const Ref<UiRect> view = list ? list->Get<UiRect>() : nullptr;
  return IsVisible = !row || !view || view->CanvasBox().Contains(row->CanvasBox().Center() - Vec2(0, SeeYOffset));
}
