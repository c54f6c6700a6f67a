#include "engine/ui/way_back.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/time/engine_part.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui_walk.h"

DESCRIBE(WayBack, Component) { FIELDS(OnBack) }

namespace {
class Windows : public UiVisitor {
 public:
  Windows() { VisitAll(); }
  std::vector<Ref<Object>> shades;  // the frontmost last
  Ref<WayBack> way;                 // that no shade covers

 private:
  void enter(const UiElement& element) override {
    const Ref<Object> object = const_cast<Object*>(element.object);
    const bool isShade = element.IsShade();
    if (isShade) shades.push_back(object);
    const Ref<WayBack> own = object->Get<WayBack>();
    if (own && own->IsEnabled() && element.usable)
      way = own;
    else if (way && isShade && !object->IsBelow(way->object()))
      way = {};
  }
};

std::vector<Ref<Object>> shades;
std::vector<Component*> controls;  // of the frame before, only to be compared

// What a key has opened from the running game, or the page that has taken its place. The same key closes it, when it is
// let go: the button that lies behind would take the press itself.
struct {
  std::string button;
  uint64_t frame = 0;
  Ref<Object> shade;
} opened;

bool isClosedByItsKey() {
  return opened.shade && !shades.empty() && opened.shade == shades.back() && Input::WasReleased(opened.button);
}

// Tells the input when a window comes, so that keys which were meant for the game do nothing in it. Every window brings
// controls, so this looks closer only when there are others than before.
void lookForWindows() {
  const std::vector<Component*>& now = Find::ActiveOf(ClassOf<Control>());
  const auto isThere = [](const Ref<Object>& shade) { return shade && shade->IsActive(); };
  if (controls == now && std::ranges::all_of(shades, isThere)) return;
  controls = now;
  const std::vector<Ref<Object>> before = std::exchange(shades, Windows().shades);
  if (shades.empty()) opened.shade = {};
  if (shades.empty() || std::ranges::find(before, shades.back()) != before.end()) return;
  Input::BeginWindow();
  const bool isFromGame = before.empty() || before.back() == opened.shade;
  if (isFromGame && Clock::Frame() <= opened.frame + 1) opened.shade = shades.back();
}

[[maybe_unused]] const bool wayBackPart = EnginePart::Add([] {
  EnginePart part("way back", PartPlace::WayBack);
  part.input = [] {
    lookForWindows();
    if (!Input::WasPressed("Back") && !isClosedByItsKey()) return;
    if (const Ref<WayBack> way = WayBack::Topmost()) way->Take();
  };
  part.stop = [] {
    shades.clear();
    controls.clear();
    opened = {};
  };
  return part;
}());
}  // namespace

Ref<WayBack> WayBack::Topmost() { return Windows().way; }

void WayBack::OpensBy(const std::string& button) { opened = {button, Clock::Frame()}; }

void WayBack::TurnsPage() {
  if (opened.shade) opened.frame = Clock::Frame();
}

void WayBack::Take() {
  if (!OnBack.IsEmpty()) return OnBack.Call();
  if (const Ref<Button> button = Get<Button>()) button->Click();
}
