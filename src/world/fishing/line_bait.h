#pragma once
#include "engine/objects/component.h"

class LineDrawing;

// The line from the tip of the rod to the hook in the water.
class LineBait : public Component {
 public:
  Ref<Object> WeaponObject, BaitPoint;    // the rod and its tip
  Ref<Object> DropWaterFX, PickupFishFX;  // where the hook lands, and where the fish comes out
  Vec3 hookPosition;
  bool lineShow = false;

  void CreateBaitLine();
  void CompletedFishing();

  void started() override;
  void lateFrame() override;

 private:
  Ref<LineDrawing> line_;
  Ref<Object> dropFX_;
};
