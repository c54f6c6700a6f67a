#include "engine/ui/hit_test.h"

#include <algorithm>

#include "engine/objects/find.h"
#include "engine/ui/controls.h"

static bool Catches(const Component& component, Vec2 point) {
  const ClassTable& table = component.Class();
  if (!component.IsEnabled()) return false;
  if (table.Is(ClassOf<Label>()) && !static_cast<const Label&>(component).LinkAt(point).empty()) return true;
  if (table.Is(ClassOf<Graphic>())) return static_cast<const Graphic&>(component).CatchesTouches;
  return table.Overrides(Wants::Drag);  // lists and sticks have empty places that can be drawn along too
}

void HitTest::enter(const UiElement& element) {
  if (!element.catches || !element.clip.Contains(point_) || !element.place.Contains(point_)) return;
  bool catches = false;
  element.object->EachComponent([&](const Component& component) { catches = catches || Catches(component, point_); });
  if (catches) met_ = const_cast<Object*>(element.object);
}

bool HitTest::Reaches(const Object& element) {
  const Ref<Object> met = HitTest(UiPlaces::OnScreen(element).Around().Center()).Met();
  return met && met->IsBelow(const_cast<Object&>(element));
}

// Asked at its home, for over the thumb that has taken it along may lie a button that has come since.
bool HitTest::IsStickFree() {
  return std::ranges::any_of(Find::All<Joystick>(), [](const Ref<Joystick>& stick) {
    const Ref<Object> met = HitTest(stick->Home()).Met();
    return met && met->IsBelow(stick->object());
  });
}

Ref<Object> HitTest::Taker(Ref<Object> met, Wants what, Vec2 point) {
  for (Ref<Object> object = met; object; object = object->Parent()) {
    bool takes = false;
    object->EachComponent([&](const Component& component) {
      bool isLabel = component.Class().Is(ClassOf<Label>());  // these want their links only
      takes = takes || (component.Class().Overrides(what) &&
                        (!isLabel || !static_cast<const Label&>(component).LinkAt(point).empty()));
    });
    if (takes) return object;
  }
  return {};
}
