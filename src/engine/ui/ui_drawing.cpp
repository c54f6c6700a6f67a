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

  struct Cut {
    const Picture* shape = nullptr;  // none: an upright rectangle, which clips
    UiPlace place;
  };

  void enter(const UiElement& element) override {
    element.object->EachComponent([&](const Component& component) {
      if (!component.IsEnabled() || !component.Class().Is(ClassOf<Graphic>())) return;
      const Graphic& graphic = static_cast<const Graphic&>(component);
      bool isOutside = !cuts_.empty() && component.Class().Is(ClassOf<Image>()) &&
                       static_cast<const Image&>(graphic).Mask == Masking::Outside;
      isOutside ? drawOutside(graphic, element) : graphic.draw(element);
    });
    if (!element.cuts) return;
    cuts_.push_back({element.mask && element.mask->Shape ? &element.mask->Shape : nullptr, element.place});
    begin(cuts_.back(), true);
  }
  void leave(const UiElement& element) override {
    if (!element.cuts) return;
    end(cuts_.back());
    cuts_.pop_back();
  }

  // What is drawn around the shape of the mask above it, as the darkness around a spot that a lesson points at.
  void drawOutside(const Graphic& graphic, const UiElement& element) {
    Cut cut = cuts_.back();
    end(cut);
    shape(cut, false);
    graphic.draw(element);
    Painter::PopMask();
    begin(cut, true);
  }

  static void begin(const Cut& cut, bool inside) {
    cut.shape ? shape(cut, inside) : Painter::PushClip(cut.place.Around());
  }
  static void end(const Cut& cut) { cut.shape ? Painter::PopMask() : Painter::PopClip(); }
  static void shape(const Cut& cut, bool inside) {
    Box own = cut.place.Own();
    auto at = [&](float x, float y) { return cut.place.matrix.Apply(own.min + own.size * Vec2{x, y}); };
    Painter::BeginMask();
    if (cut.shape)
      Painter::Draw(*cut.shape, {at(0, 0), at(1, 0), at(1, 1), at(0, 1)}, Colors::White);
    else
      Painter::Quad(0, {{{at(0, 0), {}}, {at(1, 0), {}}, {at(1, 1), {}}, {at(0, 1), {}}}}, Colors::White);
    Painter::EndMask(inside);
  }

  std::vector<Cut> cuts_;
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
