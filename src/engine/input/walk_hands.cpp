#include "engine/input/walk_hands.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/input/inject.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/ui_place.h"

namespace {
constexpr std::array<Vec2, 4> kMarkWays{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}}};

struct Hands {
  std::string_view name;
  std::array<std::string_view, 4> inWindow, inPlay;  // the keys of kMarkWays
  std::string_view confirm;
};
constexpr Hands kHands[] = {{"touch"},
                            {"mouse"},
                            {"keys", {"Left", "Right", "Down", "Up"}, {"Delete", "PageDown", "End", "Home"}, "Return"},
                            {"pad",
                             {"Pad dpleft", "Pad dpright", "Pad dpdown", "Pad dpup"},
                             {"Pad rightx-", "Pad rightx+", "Pad righty+", "Pad righty-"},
                             "Pad a"}};
const Hands* hands = kHands;

using Done = std::function<void(std::string)>;

Routine passing(double seconds) {
  const double end = Clock::RealNow() + seconds;
  co_await Until([end] { return Clock::RealNow() >= end; });
}

Routine clicking(Vec2 pixel, double seconds, Done done) {
  Inject::MouseButton(pixel, true);
  co_await passing(seconds);
  Inject::MouseButton(pixel, false);
  done("");
}

Routine striking(std::string_view key, double seconds) {
  constexpr double kBetweenKeys = 0.03;
  Inject::HoldKey(key);
  co_await passing(seconds);
  Inject::ReleaseKey(key);
  co_await passing(kBetweenKeys);
}

Vec2 middleOf(const Ref<Control>& control) { return UiPlaces::OnScreen(control->object()).Around().Center(); }

// Of the ways that were taken least often from here, the one that leads most toward the goal.
size_t nextWay(const Ref<Control>& from, const Ref<Control>& goal,
               std::vector<std::pair<Ref<Control>, size_t>>& taken) {
  const Vec2 toGoal = from ? middleOf(goal) - middleOf(from) : Vec2();
  const bool slidesAcross = As<Slider>(from) && from->Get<UiRect>()->Width() > from->Get<UiRect>()->Height();
  std::vector<size_t> ways = !As<Slider>(from) ? std::vector<size_t>{0, 1, 2, 3}
                             : slidesAcross    ? std::vector<size_t>{2, 3}
                                               : std::vector<size_t>{0, 1};
  const size_t way = std::ranges::min(ways, {}, [&](size_t i) {
    return std::pair(std::ranges::count(taken, std::pair(from, i)), -Dot(toGoal, kMarkWays[i]));
  });
  taken.emplace_back(from, way);
  return way;
}

Routine marking(Ref<KeyFocus> mark, Ref<Control> goal, double seconds, Done done) {
  constexpr size_t kMostMoves = 200;
  constexpr double kStroke = 0.03, kRest = 0.55;
  co_await passing(kRest);  // a window may just have come
  std::vector<std::pair<Ref<Control>, size_t>> taken;
  while (mark && goal && mark->Focused() != goal && taken.size() < kMostMoves) {
    const size_t way = nextWay(mark->Focused(), goal, taken);
    co_await striking((mark->IsInWindow() ? hands->inWindow : hands->inPlay)[way], kStroke);
  }
  const bool isThere = mark && goal && mark->Focused() == goal;
  if (isThere) co_await striking(hands->confirm, seconds);
  done(isThere ? "" : "the mark doesn't get there");
}
}  // namespace

bool WalkHands::Choose(const std::string& how) {
  const Hands* chosen = std::ranges::find(kHands, how, &Hands::name);
  if (chosen != std::end(kHands)) hands = chosen;
  return chosen != std::end(kHands);
}

bool WalkHands::Press(Ref<Object> element, Vec2 pixel, double seconds, std::function<void(std::string)> done) {
  const Ref<Control> control = element ? element->Get<Control>() : nullptr;
  if (hands->name == "mouse")
    RunLasting(clicking(pixel, seconds, std::move(done)));
  else if (!hands->confirm.empty() && control && !As<PadButton>(control))
    RunLasting(marking(Find::First<KeyFocus>(), control, seconds, std::move(done)));
  else
    return false;
  return true;
}
