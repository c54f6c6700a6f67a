#pragma once
#include "engine/objects/component.h"

class GUIInteractive;
class ItemDrop;

// For whoever has keys or a pad instead of a finger. "Pick" takes the nearest thing that lies about, or taps the
// nearest sign; "Enter" taps the nearest door's. These signs show the key.
class Hand : public Component {
 public:
  float Reach = 2;  // to things that lie about

  void frame() override;

 private:
  Ref<ItemDrop> nearestDrop() const;
  void take(const Ref<ItemDrop>& drop, const Ref<GUIInteractive>& sign);

  double busyAt_ = -1;  // when a ring of options was last seen, a window last answered, or something harvested
};
