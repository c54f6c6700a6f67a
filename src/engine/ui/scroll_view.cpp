#include <cmath>

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_place.h"

DESCRIBE(ScrollView, Component) {
  FIELDS(Content, Horizontal, Vertical, Bar)
  METHODS(SetPosition, SetContentHeight)
}

// The upright box of an element within the space of one of its ancestors.
static Box boxWithin(const Object& ancestor, const Object& element) {
  UiPlace place = UiPlaces::OnCanvas(element);
  place.matrix = UiPlaces::OnCanvas(ancestor).matrix.Inverse() * place.matrix;
  return place.Around();
}

// By how much the content is larger than the window.
static Vec2 excess(const ScrollView& view) {
  return view.Content->DrawnSize() * view.Content->object().Scale().xy() - UiPlaces::SizeOf(view.object());
}

Vec2 ScrollView::room() const {
  if (!Content) return {};
  const Vec2 beyond = excess(*this);
  return {Horizontal ? std::max(0.0f, beyond.x) : 0, Vertical ? std::max(0.0f, beyond.y) : 0};
}

Vec2 ScrollView::scrolled() const {
  Box own = UiPlaces::OnCanvas(object()).Own(), content = boxWithin(object(), Content->object());
  return {own.min.x - content.min.x, content.Max().y - own.Max().y};
}

// A list that is shorter than its window begins at its top; a sheet that moves both ways lies in the middle.
void ScrollView::scrollTo(Vec2 way) {
  const Vec2 most = room(), now = scrolled();
  Vec2 to{std::clamp(way.x, 0.0f, most.x), std::clamp(way.y, 0.0f, most.y)};
  if (Horizontal && Vertical) to += {std::min(0.0f, excess(*this).x / 2), std::min(0.0f, excess(*this).y / 2)};
  const Vec2 change = to - now;
  if (Horizontal) Content->At.x -= change.x;
  if (Vertical) Content->At.y += change.y;
}

Vec2 ScrollView::Position() const {
  if (!Content) return {0, 1};
  Vec2 most = room(), now = scrolled();
  return {most.x > 0 ? std::clamp(now.x / most.x, 0.0f, 1.0f) : 0,
          most.y > 0 ? 1 - std::clamp(now.y / most.y, 0.0f, 1.0f) : 1};
}

void ScrollView::SetPosition(Vec2 share) {
  if (!Content) return;
  speed_ = {};
  scrollTo({room().x * share.x, room().y * (1 - share.y)});
}

void ScrollView::SetContentHeight(float height) {
  if (!Content) return;
  float top = scrolled().y;
  Content->SetHeight(height);
  Content->At.y += top - scrolled().y;
  scrollTo(scrolled());
}

void ScrollView::BringIntoView(const Object& element) {
  if (!Content || !const_cast<Object&>(element).IsBelow(Content->object())) return;
  Box own = UiPlaces::OnCanvas(object()).Own(), box = boxWithin(object(), element);
  Vec2 way = scrolled();
  way.y += std::max(0.0f, own.min.y - box.min.y) - std::max(0.0f, box.Max().y - own.Max().y);
  way.x += std::max(0.0f, box.Max().x - own.Max().x) - std::max(0.0f, own.min.x - box.min.x);
  scrollTo(way);
}

void ScrollView::started() {
  if (Content) SetPosition({0, 1});
  if (Bar) barValue_ = Bar->Value = 1;
}

// After a finger has let go, the content runs on for a while.
void ScrollView::frame() {
  constexpr float kRunsOn = 0.94f, kStops = 0.2f, kWheel = 60;
  if (!Content) return;
  Vec2 way = scrolled();
  if (!held_) {
    way += speed_;
    speed_ *= kRunsOn;
    if (speed_.Length() < kStops) speed_ = {};
  }
  held_ = false;
  if (float wheel = Input::Wheel(); wheel != 0 && Horizontal != Vertical && Interface::IsUnderPointer(object()))
    (Vertical ? way.y : way.x) -= wheel * kWheel;
  scrollTo(way);  // rows may have gone, too
  followBar();
}

void ScrollView::followBar() {
  if (!Bar) return;
  Vec2 view = UiPlaces::SizeOf(object()), content = Content->DrawnSize();
  bool isMoved = Bar->Value != barValue_;
  if (isMoved) SetPosition(Vertical ? Vec2{Position().x, Bar->Value} : Vec2{Bar->Value, Position().y});
  barValue_ = Bar->Value = Vertical ? Position().y : Position().x;
  Bar->object().Show(room() != Vec2());
  if (!Bar->Knob) return;
  Vec2 track = Bar->Get<UiRect>() ? Bar->Get<UiRect>()->DrawnSize() : Vec2{};
  constexpr float kLeastKnob = 48;
  float share = Vertical ? view.y / std::max(content.y, 1.0f) : view.x / std::max(content.x, 1.0f);
  float whole = Vertical ? track.y : track.x;
  float knob = std::clamp(whole * share, std::min(kLeastKnob, whole), whole);
  Vertical ? Bar->Knob->SetHeight(knob) : Bar->Knob->SetWidth(knob);
}

void ScrollView::pointerPressed(const PointerPress&) { speed_ = {}; }

void ScrollView::pointerDragged(const PointerPress& press) {
  UiPlace own = UiPlaces::OnScreen(object());
  const bool isZoomed = Horizontal && Vertical && Interface::FingersOn(object()).size() > 1;
  if (!Content || own.matrix.Determinant() == 0 || isZoomed) return;
  Vec2 moved = own.matrix.Inverse().ApplyDirection(press.moved);
  Vec2 way{Horizontal ? -moved.x : 0, Vertical ? moved.y : 0};
  speed_ = Lerp(speed_, way, 0.4f);  // a finger often rests for a moment before it is lifted
  held_ = true;
  scrollTo(scrolled() + way);
}
