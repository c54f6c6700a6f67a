#include "hud/widgets/overhead.h"

#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"

DESCRIBE(Overhead, Component) {}

std::vector<Box> Overhead::AllSeen() {
  std::vector<Box> boxes;
  for (const Ref<Overhead>& sign : Find::All<Overhead>())
    for (const Ref<Drawn>& part : sign->object().GetAllBelow<Drawn>())
      if (const Box box = part->Bounds(); part->IsActiveAndEnabled() && box.size.x > 0) boxes.push_back(box);
  return boxes;
}
