#include "engine/ui/windows.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/engine_part.h"
#include "engine/ui/controls.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/ui_walk.h"

namespace {
class Shades : public UiVisitor {
 public:
  Shades() { VisitAll(); }
  std::vector<Ref<Object>> all;

 private:
  void enter(const UiElement& element) override {
    if (element.IsShade()) all.emplace_back(const_cast<Object*>(element.object));
  }
};

std::vector<Ref<Object>> shades;
bool wasStickFree = true;

// A window covers the stick, or all that was there.
void lookForWindows() {
  const bool isStickFree = Windows::IsStickFree();
  std::vector<Ref<Object>> now = Shades().all;
  const bool isNew = !now.empty() && std::ranges::find(shades, now.back()) == shades.end();
  if (isNew || (wasStickFree && !isStickFree)) Input::BeginWindow();
  shades = std::move(now);
  wasStickFree = isStickFree;
}

const bool windowsPart = EnginePart::Add([] {
  EnginePart part("windows", PartPlace::Windows);
  part.input = lookForWindows;
  part.stop = [] {
    shades.clear();
    wasStickFree = true;
  };
  return part;
}());
}  // namespace

bool Windows::IsStickFree() {
  return std::ranges::any_of(Find::All<Joystick>(), [](const Ref<Joystick>& stick) {
    return HitTest::Reaches(stick->Ring ? stick->Ring->object() : stick->object(), stick->object());
  });
}
