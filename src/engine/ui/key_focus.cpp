#include "engine/ui/key_focus.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/input/input_state.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/way_back.h"

DESCRIBE(KeyFocus, Component) {
  FIELDS(Mark, Sign, AxisX, AxisY, Confirm, GameAxisX, GameAxisY, GameConfirm, FirstLook, LastLook, Cross)
}

namespace {
struct Found {
  Ref<Control> control;
  Vec2 middle;
  bool isCut;                    // its list would have to move
  std::pair<float, float> cost;  // of going there
};

// The ring of signs to which a sign belongs.
Ref<Object> ringOf(const Object& sign) {
  const Ref<UiGroup> group = sign.Get<UiGroup>();
  return group && group->InFront && sign.Get<WayBack>() ? sign.Parent() : Ref<Object>();
}

class UncoveredControls : public UiVisitor {
 public:
  UncoveredControls() { VisitAll(); }
  std::vector<Found> all;

 private:
  void enter(const UiElement& element) override {
    const Ref<Object> ring = ringOf(*element.object);
    if (element.IsShade() || (ring && ring != ring_)) all.clear();
    if (ring) ring_ = ring;
    const Ref<Control> control = element.object->Get<Control>();
    if (!control || !control->Usable || !element.usable || !element.catches || As<PadButton>(control)) return;
    const Vec2 middle = element.place.Around().Center();
    all.push_back({control, middle, !element.clip.Contains(middle), {}});
  }

  Ref<Object> ring_;
};

bool comesIntoReach(const Object& object) {
  if (const Ref<ScrollView> list = object.GetUpward<ScrollView>()) list->BringIntoView(object);
  return HitTest::Reaches(object);
}

Ref<Control> cheapest(std::vector<Found>& controls, auto isInReach) {
  std::ranges::stable_sort(controls, {}, &Found::cost);
  const auto found = std::ranges::find_if(controls, [&](const Found& one) { return isInReach(one.control->object()); });
  return found == controls.end() ? Ref<Control>() : found->control;
}

// Around a ring one goes from sign to sign, also where it bends back.
Ref<Control> besideInRing(std::vector<Found> controls, const Ref<Control>& from, float way) {
  const Ref<Object> ring = ringOf(from->object());
  if (!ring) return {};
  std::erase_if(controls, [&](const Found& one) { return ringOf(one.control->object()) != ring; });
  const auto here = std::ranges::find(controls, from, &Found::control);
  if (here == controls.end()) return {};
  if (way < 0) return (here == controls.begin() ? here : here - 1)->control;
  return (here + 1 == controls.end() ? here : here + 1)->control;
}

// Where one comes upon a control from elsewhere: at the edge of the paper on which it stands.
Vec2 landmark(const Found& found, const Object& from, Vec2 at) {
  for (Ref<Object> above = found.control->object().Parent(); above; above = above->Parent()) {
    const Ref<Image> paper = above->Get<Image>();
    if (!paper || !paper->CatchesTouches || const_cast<Object&>(from).IsBelow(above)) continue;
    const Box box = UiPlaces::OnScreen(*above).Around();
    return {std::clamp(at.x, box.min.x, box.Max().x), std::clamp(at.y, box.min.y, box.Max().y)};
  }
  return found.middle;
}

// Of a long text, say: such a one lies at its edge, and between other things.
bool isUpright(const Control& control) {
  const Ref<UiRect> track = dynamic_cast<const Slider*>(&control) ? control.Get<UiRect>() : Ref<UiRect>();
  return track && track->Height() > track->Width();
}

// A caption that hangs below its button belongs into the mark, too.
Box withCaption(Box button, const Object& object) {
  for (const Ref<Label>& words : object.GetAllBelow<Label>()) {
    if (!words->object().IsActive()) continue;
    const float low = std::min(button.min.y, UiPlaces::OnScreen(words->object()).Around().min.y);
    button.size.y += button.min.y - low;
    button.min.y = low;
  }
  return button;
}
}  // namespace

Vec2 KeyFocus::readWay(bool withGames) const {
  constexpr float kPushed = 0.5f;
  Vec2 way{Input::Axis(AxisX), Input::Axis(AxisY)};
  if (withGames) way += Vec2{Input::Axis(GameAxisX), Input::Axis(GameAxisY)};
  if (way.Length() < kPushed) return {};
  return std::abs(way.x) > std::abs(way.y) ? Vec2{std::copysign(1.0f, way.x), 0} : Vec2{0, std::copysign(1.0f, way.y)};
}

bool KeyFocus::IsInWindow() const { return IsForced || !HitTest::IsStickFree(); }

void KeyFocus::frame() {
  followFingers();
  if (hasSteering_ && (!wasHeld_ || HitTest::IsStickFree())) claimSteering(false);  // a key that is still held walks on
  steer();
  for (const std::string& button : {Confirm, GameConfirm}) {
    if (!Input::WasPressed(button) || !(Focused() || IsInWindow())) continue;
    if (!KeyButton::Takes(button))
      confirm(button);
    else if (!Focused())
      begin();
  }
  press_.Follow();
}

void KeyFocus::followFingers() {
  if (touched_ && !touched_->IsActiveAndEnabled()) touched_ = {};  // its window has closed
  for (const Input::Finger& finger : Input::Touches()) {
    isShown_ = false;
    if (finger.phase != Input::Phase::Began) continue;
    const Ref<Object> met = HitTest(finger.position).Met();
    touched_ = met ? met->GetUpward<Control>() : Ref<Control>();
  }
}

void KeyFocus::steer() {
  constexpr float kFirstRepeat = 0.4f, kRepeat = 0.12f;
  const bool isHeld = readWay(true) != Vec2(), isNew = !std::exchange(wasHeld_, isHeld);
  repeatIn_ -= Clock::RealFrameTime();
  if (!isHeld || !(isNew || (isShown_ && repeatIn_ <= 0))) return;
  settlesIn_ = 0;
  repeatIn_ = isNew ? kFirstRepeat : kRepeat;
  if (const Ref<TextField> field = As<TextField>(focused_)) field->Deselect();
  const bool isStickCovered = !HitTest::IsStickFree();
  isWalking_ = Input::LastMeans() == Input::Means::Keys && readWay(false) == Vec2();
  const Vec2 way = readWay(IsForced || isStickCovered);
  if (isNew)
    hasOnlyShown_ = isWalking_ && !isShown_;
  else if (hasOnlyShown_ && way != Vec2())
    return;  // who is still walking moves no slider by holding on
  follow(way);
  if (isStickCovered && focused_) claimSteering(true);
}

void KeyFocus::claimSteering(bool on) {
  hasSteering_ = on;
  for (const std::string* axis : {&GameAxisX, &GameAxisY}) on ? Input::Claim(*axis) : Input::Unclaim(*axis);
}

// The first press only shows the mark, unless the window has said where it begins.
void KeyFocus::confirm(const std::string& button) {
  settlesIn_ = 0;
  const bool isFirst = !Focused();
  bool isMeant = !isFirst && focused_ && comesIntoReach(focused_->object());
  if (!isMeant) {
    if (touched_ && touched_->object().GetUpward<ScrollView>()) touched_ = {};  // who chose a thing now uses it
    begin();
    isMeant = isFirst && focused_ && focused_ == suggested_;
  }
  if (isMeant && !As<Slider>(focused_)) press_.Begin(focused_->object(), button);
  if (focused_) Input::Claim(button);
}

void KeyFocus::Suggest(Ref<Control> control) {
  suggested_ = control;
  touched_ = {};
  if (!isShown_ && Input::LastMeans() == Input::Means::Finger) return;
  if (!std::exchange(isShown_, true)) wasInWindow_ = false;
  focused_ = control;
  lostFor_ = 0;
}

void KeyFocus::follow(Vec2 way) {
  if (way == Vec2())
    isShown_ = false;  // the game goes on
  else if (!isShown_ || !focused_ || !comesIntoReach(focused_->object()))
    begin();
  else if (!slide(way))
    move(way);
}

// On what was touched last, where it was before a window came over it, what the window suggests, or the nearest of the
// likeliest. No list moves for that.
void KeyFocus::begin() {
  const bool isNew = !std::exchange(isShown_, true);
  if (isNew) {
    at_ = Screen::Size() / 2;
    wasInWindow_ = false;
  }
  lostFor_ = 0;
  const auto isSeen = [](const Object& control) { return HitTest::Reaches(control); };
  if (focused_ && focused_->IsActiveAndEnabled() && !isSeen(focused_->object())) covered_ = focused_;
  for (const Ref<Control>& likely : {touched_, covered_, suggested_}) {
    focused_ = likely;
    if (likely && isSeen(likely->object())) return;
  }
  std::vector<Found> controls = UncoveredControls().all;
  const Vec2 firstRow{0, Screen::Size().y};
  for (Found& one : controls) {
    const bool fromTop = isNew && one.control->object().GetUpward<ScrollView>();
    one.cost = {rank(*one.control), Distance(one.middle, fromTop ? firstRow : at_)};
  }
  focused_ = cheapest(controls, isSeen);
}

// To the nearest control that way, the straighter the better; what lies above a part of a wide button is straight above
// it. It leaves a list only at its end.
void KeyFocus::move(Vec2 way) {
  constexpr float kAside = 2.5f, kSteep = 10;
  covered_ = {};
  std::vector<Found> controls = UncoveredControls().all;
  if (const Ref<Control> beside = way.x != 0 ? besideInRing(controls, focused_, way.x) : Ref<Control>()) {
    focused_ = beside;
    return;
  }
  const Ref<ScrollView> list = focused_->object().GetUpward<ScrollView>();
  const auto isInList = [&](const Found& one) { return one.control->object().GetUpward<ScrollView>() == list; };
  const auto share = [&](const Found& one) { return Dot(one.middle - at_, way) / Distance(one.middle, at_); };
  const Vec2 half = UiPlaces::OnScreen(focused_->object()).Around().size / 2;
  const auto isBeyond = [&](const Found& one) {  // its edge, or a part of it
    const float edge = one.control->object().IsBelow(focused_->object()) ? 0 : way.x != 0 ? half.x : half.y;
    return Dot(one.middle - at_, way) > edge;
  };
  std::erase_if(controls, [&](const Found& one) {
    const Ref<Image> image = one.control->Get<Image>();
    const bool isCross = isWalking_ && Cross && image && image->Shown == Cross;
    const bool isAside = way.x != 0 && isUpright(*one.control);
    return !isBeyond(one) || isCross || isAside || !(share(one) >= 0.125f) || (one.isCut && !isInList(one));
  });
  const auto goesOn = [&](const Found& one) {  // a row ends where its last thing lies, a column with the last row
    return isInList(one) && (way.y != 0 || std::abs(one.middle.y - at_.y) < half.y);
  };
  const bool stays = list && std::ranges::any_of(controls, goesOn);
  if (stays || (list && way.x != 0)) std::erase_if(controls, [&](const Found& one) { return isInList(one) != stays; });
  for (Found& one : controls) {
    const Vec2 off = (list ? landmark(one, focused_->object(), at_) : one.middle) - at_;
    const float ahead = Dot(off, way), aside = way.x != 0 ? std::abs(off.y) - half.y : std::abs(off.x) - half.x;
    const float steep = aside - ahead / 2;
    one.cost = {ahead + kAside * std::max(aside, 0.0f) + kSteep * std::max(steep, 0.0f), Distance(one.middle, at_)};
  }
  if (const Ref<Control> next = cheapest(controls, comesIntoReach)) focused_ = next;
}

// Where the mark begins: the least first. Back is there for the way out.
float KeyFocus::rank(const Control& control) const {
  const Ref<Image> image = control.Get<Image>();
  if (image && FirstLook && image->Shown == FirstLook) return 0;
  const bool isLast = image && LastLook && image->Shown == LastLook;
  if (isLast || control.Get<WayBack>() || control.Get<Slider>()) return 3;
  return control.object().GetUpward<ScrollView>() ? 1 : 2;  // things before pages
}

bool KeyFocus::slide(Vec2 way) const {
  const Ref<Slider> slider = As<Slider>(focused_);
  if (!slider) return false;
  const float along = isUpright(*slider) ? way.y : way.x;
  if (isUpright(*slider) && slider->Value == (along > 0 ? slider->Max : slider->Min)) return false;  // read to the end
  const float step = (slider->Max - slider->Min) / (isUpright(*slider) ? 3 : 10);
  slider->Set(slider->Value + along * std::max(step, slider->WholeNumbers ? 1.0f : 0.1f));
  return along != 0;
}

// When what it marked has gone, the mark goes on to the next window, or away if the game goes on. It waits a moment:
// lists and papers are often hidden only to be filled anew.
void KeyFocus::followWindows() {
  constexpr float kPatience = 0.1f, kSettling = 1.2f;
  if (!isShown_) return;
  const bool isInWindow = IsInWindow();
  const bool isLost = !focused_ || !focused_->IsActiveAndEnabled() || !HitTest::Reaches(focused_->object());
  lostFor_ = isLost ? lostFor_ + Clock::RealFrameTime() : 0;
  if (lostFor_ > kPatience) settlesIn_ = kSettling;  // a window's main button may come a moment late
  if (!isInWindow && (wasInWindow_ || lostFor_ > kPatience))
    isShown_ = false;
  else if (lostFor_ > kPatience || (settlesIn_ > 0 && !isLost && focused_ != suggested_ && rank(*focused_) > 0))
    begin();
  settlesIn_ -= Clock::RealFrameTime();
  wasInWindow_ = isInWindow && isShown_;
}

void KeyFocus::lateFrame() {
  constexpr Vec2 kAround{12, 12};
  const Ref<Canvas> canvas = Mark ? Canvas::Of(Mark->object()) : Ref<Canvas>();
  if (!canvas) return;
  followWindows();
  const bool isSeen = isShown_ && focused_ && lostFor_ == 0;
  Vec2& pointer = InputState::Get().pointer;  // goes with the mark, so that what it is on tells its name
  if (!isSeen && pointer == at_) pointer = {-1, -1};
  Mark->object().Show(isSeen);
  if (!isSeen) return;
  if (Sign) Sign->Text = KeyButton::Takes(GameConfirm) ? Input::SignOf(Confirm) : "";
  Box box = UiPlaces::OnScreen(focused_->object()).Around();
  const Vec2 middle = box.Center();
  box = withCaption(box, focused_->object());
  if (std::exchange(at_, middle) != middle) pointer = at_;
  Mark->At = canvas->FromScreen(box.Center());
  Mark->Size = canvas->FromScreen(box.Max()) - canvas->FromScreen(box.min) + kAround;
}
