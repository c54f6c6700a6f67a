#include "engine/ui/ui_drawing.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"
#include "engine/time/engine_part.h"
#include "engine/ui/ui_walk.h"

namespace {
// Draws the interface over the finished picture of the world.
class UiDrawing : public UiVisitor {
 public:
  explicit UiDrawing(bool belowAlwaysTop) : belowAlwaysTop_(belowAlwaysTop) {}

 private:
  bool wants(const Canvas& canvas) const override { return canvas.BelowAlwaysTop == belowAlwaysTop_; }

  void enter(const UiElement& element) override {
    element.object->EachComponent([&](const Component& component) {
      if (!component.IsEnabled() || !component.Class().Is(ClassOf<Graphic>())) return;
      const Graphic& graphic = static_cast<const Graphic&>(component);
      bool isOutside = !cuts_.empty() && component.Class().Is(ClassOf<Image>()) &&
                       static_cast<const Image&>(graphic).Mask == Masking::Outside;
      isOutside ? drawOutside(graphic, element) : graphic.draw(element);
    });
    if (!element.cuts) return;
    cuts_.push_back(element.place);
    Painter::PushClip(element.place.Around());
  }
  void leave(const UiElement& element) override {
    if (!element.cuts) return;
    Painter::PopClip();
    cuts_.pop_back();
  }

  // What is drawn around the mask above it, as the darkness around a spot that a lesson points at.
  void drawOutside(const Graphic& graphic, const UiElement& element) {
    const UiPlace& cut = cuts_.back();
    const Box own = cut.Own();
    auto at = [&](float x, float y) { return Corner{cut.matrix.Apply(own.min + own.size * Vec2{x, y}), {x, y}}; };
    Painter::PopClip();
    Painter::PushMask({0, {at(0, 0), at(1, 0), at(1, 1), at(0, 1)}}, false);
    graphic.draw(element);
    Painter::PopMask();
    Painter::PushClip(cut.Around());
  }

  std::vector<UiPlace> cuts_;
  bool belowAlwaysTop_;
};

[[maybe_unused]] const bool interfacePart = EnginePart::Add([] {
  EnginePart part("interface", PartPlace::Interface);
  part.draw = [] {
    Ref<Camera> camera = Camera::Main();
    if (!camera || camera->DrawsInterface) UiDrawing(false).VisitAll();
  };
  return part;
}());
}  // namespace

void Interface::DrawBelowAlwaysTop() { UiDrawing(true).VisitAll(); }
