#include "engine/ui/way_back.h"

#include "engine/input/input.h"
#include "engine/time/engine_part.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui_walk.h"

DESCRIBE(WayBack, Component) { FIELDS(OnBack) }

namespace {
class FrontmostWay : public UiVisitor {
 public:
  FrontmostWay() { VisitAll(); }
  Ref<WayBack> found;

 private:
  void enter(const UiElement& element) override {
    const Ref<WayBack> way = element.object->Get<WayBack>();
    if (way && way->IsEnabled() && element.usable)
      found = way;
    else if (found && element.IsShade() && !element.object->IsBelow(found->object()))
      found = {};
  }
};

[[maybe_unused]] const bool wayBackPart = EnginePart::Add([] {
  EnginePart part("way back", PartPlace::WayBack);
  part.input = [] {
    if (!Input::WasPressed("Back")) return;
    if (const Ref<WayBack> way = WayBack::Topmost()) way->Take();
  };
  return part;
}());
}  // namespace

Ref<WayBack> WayBack::Topmost() { return FrontmostWay().found; }

void WayBack::Take() {
  if (!OnBack.IsEmpty()) return OnBack.Call();
  if (const Ref<Button> button = Get<Button>()) button->Click();
}
