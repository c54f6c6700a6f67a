#include <cmath>

#include "engine/drawing/camera.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_place.h"

DESCRIBE(Slider, Control) {
  FIELDS(Min, Max, Value, WholeNumbers, Knob, Filled, OnChange)
  METHODS(Set)
}

namespace {
// The way of the knob's middle along the rectangle.
struct Track {
  bool stands = false;
  float from = 0, length = 0;  // from the rectangle's pivot
  float whole = 0, knob = 0;

  explicit Track(const Slider& slider) {
    Vec2 size = UiPlaces::SizeOf(slider.object()), knobSize;
    Ref<UiRect> rect = slider.Get<UiRect>();
    Vec2 pivot = rect ? rect->Pivot : Vec2{0.5f, 0.5f};
    if (slider.Knob) knobSize = slider.Knob->DrawnSize();
    stands = size.y > size.x;
    whole = stands ? size.y : size.x;
    knob = std::min(whole, stands ? knobSize.y : knobSize.x);
    from = knob / 2 - whole * (stands ? pivot.y : pivot.x);
    length = whole - knob;
  }
};
}  // namespace

void Slider::Set(float value) {
  value = std::clamp(value, std::min(Min, Max), std::max(Min, Max));
  if (WholeNumbers) value = std::round(value);
  if (value == Value || std::isnan(value)) return;
  Value = value;
  OnChange.Call(WholeNumbers ? Argument(Numbers::ToInt(value)) : Argument(value));
}

void Slider::place() {
  Track track(*this);
  float share = Max != Min ? std::clamp((Value - Min) / (Max - Min), 0.0f, 1.0f) : 0;
  if (Filled) Filled->Amount = (track.knob / 2 + share * track.length) / std::max(track.whole, 1.0f);
  if (!Knob) return;
  Vec2 position = Knob->LocalPosition(), toMiddle = Knob->DrawnSize() * (Vec2{0.5f, 0.5f} - Knob->Pivot);
  float along = track.from + share * track.length;
  Knob->SetLocalPosition(track.stands ? Vec2{position.x, along - toMiddle.y} : Vec2{along - toMiddle.x, position.y});
}

void Slider::follow(Vec2 screen) {
  UiPlace own = UiPlaces::OnScreen(object());
  if (!CanBeUsed() || own.matrix.Determinant() == 0) return;
  Vec2 point = own.matrix.Inverse().Apply(screen);
  Track track(*this);
  float share = ((track.stands ? point.y : point.x) - track.from) / std::max(track.length, 1.0f);
  Set(Min + std::clamp(share, 0.0f, 1.0f) * (Max - Min));
}

void Slider::enabled() { place(); }
void Slider::lateFrame() {
  place();
  showState();
}
void Slider::pointerPressed(const PointerPress& press) {
  Control::pointerPressed(press);
  pressedAt_ = press.screen;
  valueBefore_ = Value;
  isDecided_ = false;
  drawn_ = {};
  follow(press.screen);
}
void Slider::pointerDragged(const PointerPress& press) {
  if (drawsList(press))
    drawn_->pointerDragged(press);
  else
    follow(press.screen);
}

bool Slider::drawsList(const PointerPress& press) {
  constexpr float kSlack = 14;  // at a height of 720
  const Vec2 way = press.screen - pressedAt_;
  if (isDecided_ || way.Length() < kSlack * Screen::Size().y / 720) return bool(drawn_);
  isDecided_ = true;
  const bool isAcross = Track(*this).stands == (std::abs(way.x) > std::abs(way.y));
  if (isAcross) drawn_ = object().GetUpward<ScrollView>();
  if (drawn_) Set(valueBefore_);
  return bool(drawn_);
}
