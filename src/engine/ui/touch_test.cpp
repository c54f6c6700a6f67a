#include "engine/ui/touch_test.h"

#include <algorithm>

#include "engine/base/texts.h"
#include "engine/drawing/shapes.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"
#include "engine/ui/double_tap.h"
#include "engine/ui/hit_test.h"

namespace {
std::string shownText(const Object& object) {
  Ref<Label> label = object.Get<Label>();
  if (!label || !label->IsEnabled()) return "";
  std::string text = label->Rich ? Texts::WithoutTags(label->Text) : label->Text;
  if (label->VisibleCharacters >= 0) text = Texts::Part(text, 0, static_cast<size_t>(label->VisibleCharacters));
  return Texts::Trim(text);
}

// Everything on the interface that has a name or shows a text.
class Search : public UiVisitor {
 public:
  explicit Search(std::string_view wanted) : wanted_(wanted) { VisitAll(); }
  std::vector<UiElement> named, labelled, containing;

 private:
  void enter(const UiElement& element) override {
    if (element.object->Name() == wanted_) named.push_back(element);
    std::string text = shownText(*element.object);
    if (text.empty() || element.alpha < 0.05f) return;
    if (text == wanted_)
      labelled.push_back(element);
    else if (Texts::Contains(text, wanted_))
      containing.push_back(element);
  }
  std::string_view wanted_;
};

TouchTest::Target targetOf(const UiElement& element) {
  constexpr float kLeast = 4;  // pixels that must be seen
  TouchTest::Target target;
  Ref<Object> object = const_cast<Object*>(element.object);
  Box seen = element.place.Around().Shared(element.clip);
  target.middle = seen.Center();
  Ref<Object> taker = HitTest::Taker(object, Wants::Press, target.middle);
  target.object = taker ? taker : object;
  if (seen.size.x < kLeast || seen.size.y < kLeast) {
    if (object->GetUpward<ScrollView>()) target.hidden = object;
    target.obstacle = target.hidden ? "scrolled out of sight" : "outside the screen";
    return target;
  }
  Ref<Control> control = target.object->Get<Control>();
  if (control && !control->CanBeUsed()) target.obstacle = "switched off";
  Ref<Object> met = HitTest(target.middle).Met();
  if (!met)
    target.obstacle = "not made to be touched";
  else if (!met->IsBelow(target.object))
    target.obstacle = "covered by " + met->Name();
  else if (DoubleTap::HasBrought(*target.object, target.middle))
    target.obstacle = "where a touch has just brought it";
  return target;
}
}  // namespace

std::vector<TouchTest::Target> TouchTest::Find(std::string_view nameOrText, size_t wanted) {
  if (nameOrText.empty()) return {};
  Search search(nameOrText);
  std::vector<UiElement> found = search.named;
  found.insert(found.end(), search.labelled.begin(), search.labelled.end());
  if (found.empty()) found = search.containing;
  std::vector<Target> targets;
  for (const UiElement& element : found) {
    Target target = targetOf(element);
    auto isSame = [&](const Target& other) { return other.object == target.object; };
    if (std::ranges::none_of(targets, isSame)) targets.push_back(target);
  }
  std::stable_partition(targets.begin(), targets.end(), [](const Target& t) { return t.obstacle.empty(); });
  if (wanted < targets.size())
    if (const Ref<Object>& hidden = targets[wanted].hidden) hidden->GetUpward<ScrollView>()->BringIntoView(*hidden);
  return targets;
}

Ref<Object> TouchTest::At(Vec2 pixel) { return HitTest(pixel).Met(); }

bool TouchTest::IsTextSeen(std::string_view text) {
  if (text.empty()) return false;
  Search search(text);
  if (!search.labelled.empty() || !search.containing.empty()) return true;
  std::vector<Ref<WorldText>> all = Find::All<WorldText>();
  return std::ranges::any_of(all, [&](const Ref<WorldText>& shown) {
    return Texts::Contains(Texts::WithoutTags(shown->Text), text) && shown->IsSeen();
  });
}
