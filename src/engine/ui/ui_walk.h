#pragma once
#include <vector>

#include "engine/ui/graphics.h"
#include "engine/ui/ui_place.h"

// One visible element, as drawing and touching see it. Only good while it is visited.
struct UiElement {
  const Object* object = nullptr;
  UiPlace place;      // on the screen
  Box clip;           // pixels outside of it are not seen
  bool cuts = false;  // what of its children reaches beyond it is not seen either
  float alpha = 1;
  bool catches = true, usable = true;  // as far as the groups above allow it

  bool IsShade() const;  // it covers the screen, and no touch passes
};

// Goes through all that is shown on the interface, from back to front.
class UiVisitor {
 public:
  virtual ~UiVisitor() = default;
  void VisitAll();

 protected:
  virtual bool wants(const Canvas&) const { return true; }
  virtual void enter(const UiElement& element) = 0;
  virtual void leave(const UiElement&) {}  // when all below it has been visited

 private:
  void visitCanvas(const Canvas& canvas);
  void visit(const UiElement& element, float sunk);
  void visitChild(const UiElement& parent, const UiPlace& within, const Object& child);

  struct Waiting {
    UiElement element;
    float sunk;
  };
  std::vector<Waiting> inFront_;
};
