#include "engine/ui/key_ways.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/way_back.h"

// The ring of signs to which a sign belongs.
static Ref<Object> ringOf(const Object& sign) {
  const Ref<UiGroup> group = sign.Get<UiGroup>();
  return group && group->InFront && sign.Get<WayBack>() ? sign.Parent() : nullptr;
}

class KeyWays::Search : public UiVisitor {
 public:
  explicit Search(KeyWays& ways) : ways_(ways), found_(ways.found_) { VisitAll(); }

 private:
  void enter(const UiElement& element) override {
    const Ref<Object> ring = ringOf(*element.object);
    const bool covers = element.IsShade() || (ring && ring != ring_);
    if (covers) {
      found_.clear();
      ways_.window_ = {};
    }
    const Ref<Canvas> canvas = element.object->Get<Canvas>();
    if (covers || (canvas && !canvas->InWorld))
      ground_ = ring ? ring : Ref<Object>(const_cast<Object*>(element.object));
    if (ring) ring_ = ring;
    const Ref<Control> control = element.object->Get<Control>();
    if (!control || !element.usable || !element.catches || As<PadButton>(control)) return;
    const Vec2 middle = element.place.Around().Center();
    if (!ways_.window_) ways_.window_ = ground_;
    found_.push_back({control, middle, !element.clip.Contains(middle), {}});
  }

  KeyWays& ways_;
  std::vector<Found>& found_;
  Ref<Object> ring_, ground_;
};

KeyWays::KeyWays() { Search search(*this); }

bool KeyWays::IsRingOpen() {
  return std::ranges::any_of(Find::All<WayBack>(), [](const Ref<WayBack>& one) { return bool(ringOf(one->object())); });
}

bool KeyWays::ComesIntoReach(const Object& object) {
  if (const Ref<ScrollView> list = object.GetUpward<ScrollView>()) list->BringIntoView(object);
  return HitTest::Reaches(object);
}

bool KeyWays::IsUpright(const Control& control) {
  const Ref<UiRect> track = dynamic_cast<const Slider*>(&control) ? control.Get<UiRect>() : nullptr;
  return track && track->Height() > track->Width();
}

Ref<Control> KeyWays::cheapest(bool (*isInReach)(const Object&)) {
  std::ranges::stable_sort(found_, {}, &Found::cost);
  const auto found = std::ranges::find_if(found_, [&](const Found& one) { return isInReach(one.control->object()); });
  return found == found_.end() ? nullptr : found->control;
}

Ref<Control> KeyWays::First(const std::function<float(const Control&)>& rank) {
  const Vec2 firstRow{0, Screen::Size().y}, middle = Screen::Size() / 2;
  for (Found& one : found_) {
    const bool isInList = bool(one.control->object().GetUpward<ScrollView>());
    one.cost = {rank(*one.control), Distance(one.middle, isInList ? firstRow : middle)};
  }
  return cheapest([](const Object& control) { return HitTest::Reaches(control); });
}

Ref<Control> KeyWays::Nearest(const Ref<ScrollView>& list, Vec2 from) {
  for (Found& one : found_)
    one.cost = {one.control->object().GetUpward<ScrollView>() != list, Distance(one.middle, from)};
  return cheapest([](const Object& control) { return HitTest::Reaches(control); });
}

// --- that way

// Around a ring one goes from sign to sign, also where it bends back.
Ref<Control> KeyWays::besideInRing(const Ref<Control>& from, float way) const {
  const Ref<Object> ring = ringOf(from->object());
  if (!ring) return {};
  std::vector<Ref<Control>> signs;
  for (const Found& one : found_)
    if (ringOf(one.control->object()) == ring) signs.push_back(one.control);
  const auto here = std::ranges::find(signs, from);
  if (here == signs.end()) return {};
  if (way < 0) return here == signs.begin() ? from : *(here - 1);
  return here + 1 == signs.end() ? from : *(here + 1);
}

// From a list one goes over to the paper beside it, so a control there counts as lying at the nearest point of its
// paper.
static Vec2 landmark(const Control& control, Vec2 middle, Object& from, Vec2 at) {
  for (Ref<Object> above = control.object().Parent(); above; above = above->Parent()) {
    const Ref<Image> paper = above->Get<Image>();
    if (!paper || !paper->CatchesTouches || from.IsBelow(above)) continue;
    const Box box = UiPlaces::OnScreen(*above).Around();
    return {std::clamp(at.x, box.min.x, box.Max().x), std::clamp(at.y, box.min.y, box.Max().y)};
  }
  return middle;
}

// Drops all that doesn't lie in that direction: beyond the edge of `from`, or on it as a part of it. Within a list, the
// rest of the row or column comes first. Only where there is none does the mark leave the list.
void KeyWays::keepAhead(const Control& from, const Box& box, Vec2 way) {
  constexpr float kMostAside = 3;  // for each step ahead
  const Vec2 at = box.Center(), half = box.size / 2;
  const Ref<ScrollView> list = from.object().GetUpward<ScrollView>();
  const auto isInList = [&](const Found& one) { return one.control->object().GetUpward<ScrollView>() == list; };
  std::erase_if(found_, [&](const Found& one) {
    if (one.control.get() == &from) return true;
    const float edge = one.control->object().IsBelow(from.object()) ? 0 : way.x != 0 ? half.x : half.y;
    const Vec2 off = one.middle - at;
    const float ahead = Dot(off, way), aside = way.x != 0 ? std::abs(off.y) - half.y : std::abs(off.x) - half.x;
    const bool isAside = aside > kMostAside * ahead || (way.x != 0 && IsUpright(*one.control));
    return ahead <= edge || isAside || (one.isCut && !isInList(one));
  });
  if (!list) return;
  const auto isInRow = [&](const Found& one) {
    return isInList(one) && (way.y != 0 || std::abs(one.middle.y - at.y) < half.y);
  };
  if (std::ranges::any_of(found_, isInRow))
    std::erase_if(found_, std::not_fn(isInRow));
  else if (way.x != 0)
    std::erase_if(found_, isInList);
}

Ref<Control> KeyWays::Beside(const Ref<Control>& from, Vec2 way, const std::function<bool(const Control&)>& isClosed) {
  constexpr float kAside = 2.5f, kSteep = 10;
  if (const Ref<Control> next = way.x != 0 ? besideInRing(from, way.x) : nullptr) return next;
  std::erase_if(found_, [&](const Found& one) { return isClosed(*one.control); });
  const Box box = UiPlaces::OnScreen(from->object()).Around();
  keepAhead(*from, box, way);

  // What lies above a part of a wide button is straight above it.
  const Ref<ScrollView> list = from->object().GetUpward<ScrollView>();
  const Vec2 at = box.Center(), half = box.size / 2;
  for (Found& one : found_) {
    const bool leavesList = list && one.control->object().GetUpward<ScrollView>() != list;
    const Vec2 off = (leavesList ? landmark(*one.control, one.middle, from->object(), at) : one.middle) - at;
    const float ahead = Dot(off, way), aside = way.x != 0 ? std::abs(off.y) - half.y : std::abs(off.x) - half.x;
    const float steep = aside - ahead / 2;
    one.cost = {ahead + kAside * std::max(aside, 0.0f) + kSteep * std::max(steep, 0.0f), Distance(one.middle, at)};
  }
  return cheapest(ComesIntoReach);
}
