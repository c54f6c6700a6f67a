#include "engine/ui/ui_walk.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"

bool UiElement::IsShade() const {
  const Ref<Image> image = object->Get<Image>();
  if (!image || !image->IsEnabled() || !image->CatchesTouches || !catches) return false;
  const Vec2 covered = place.Around().Shared(clip).size, screen = Screen::SafeArea().size;
  return covered.x > screen.x - 1 && covered.y > screen.y - 1;
}

void UiVisitor::VisitAll() {
  std::vector<Ref<Canvas>> canvases = Find::All<Canvas>();
  auto isInner = [](const Ref<Canvas>& canvas) {
    Ref<Object> parent = canvas->object().Parent();
    return parent && Canvas::Of(*parent);
  };
  std::erase_if(canvases, isInner);
  std::ranges::stable_sort(canvases, [](const Ref<Canvas>& a, const Ref<Canvas>& b) {
    return a->InWorld != b->InWorld ? a->InWorld : a->Order < b->Order;
  });
  for (const Ref<Canvas>& canvas : canvases)
    if (wants(*canvas)) visitCanvas(*canvas);
}

void UiVisitor::visitCanvas(const Canvas& canvas) {
  UiElement top;
  top.object = &canvas.object();
  top.place.matrix = UiPlaces::ToScreen(&canvas);
  top.place.size = canvas.Size();
  top.clip = {{}, Screen::Size()};
  if (Ref<UiGroup> group = canvas.Get<UiGroup>()) {
    top.alpha = group->Alpha;
    top.catches = group->CatchesTouches;
    top.usable = group->Usable;
  }
  visit(top, 0);
  while (!inFront_.empty()) {  // what stands in front may hold something that stands in front of it
    std::vector<Waiting> next;
    next.swap(inFront_);
    for (const Waiting& waiting : next) visit(waiting.element, waiting.sunk);
  }
}

void UiVisitor::visit(const UiElement& element, float sunk) {
  enter(element);
  UiPlace within = element.place;
  if (sunk > 0) {
    Vec2 down = within.matrix.ApplyDirection({0, -sunk});
    within.matrix.tx += down.x;
    within.matrix.ty += down.y;
  }
  UiElement parent = element;
  if (element.cuts) parent.clip = element.clip.Shared(element.place.Around());
  for (int i = 0; i < element.object->ChildCount(); ++i)
    if (const Object& child = *element.object->Child(i); child.IsShown()) visitChild(parent, within, child);
  leave(element);
}

void UiVisitor::visitChild(const UiElement& parent, const UiPlace& within, const Object& child) {
  const UiRect* rect = nullptr;
  const UiGroup* group = nullptr;
  const Control* control = nullptr;
  UiElement element = parent;
  element.object = &child;
  element.cuts = false;
  child.EachComponent([&](const Component& component) {
    const ClassTable& table = component.Class();
    if (table.Is(ClassOf<UiRect>())) {
      rect = static_cast<const UiRect*>(&component);
      return;
    }
    if (!component.IsEnabled() || table.Is(ClassOf<Graphic>())) return;  // most are
    if (table.Is(ClassOf<UiGroup>())) group = static_cast<const UiGroup*>(&component);
    if (table.Is(ClassOf<Control>())) control = static_cast<const Control*>(&component);
    element.cuts |= table.Is(ClassOf<UiMask>()) || table.Is(ClassOf<ScrollView>());
  });
  element.place = UiPlaces::Below(within, child, rect);
  if (group) {
    element.alpha *= group->Alpha;
    element.catches &= group->CatchesTouches;
    element.usable &= group->Usable;
  }
  float sunk = control ? control->Sunk() : 0;
  if (!group || !group->InFront) return visit(element, sunk);
  element.clip = {{}, Screen::Size()};
  inFront_.push_back({element, sunk});
}
