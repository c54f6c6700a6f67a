#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "items/pickups/item_drop.h"

class ItemNeedGUI;
class Label;

// The window that lists what a better house or farm costs, and takes the payment.
class GUIUpgrade : public Component {
 public:
  // --- told by whoever opens it
  Ref<Object> Upgrader;
  std::string KeyAfterUpdgraded = "UPGRADED";  // a farm's save key, or else an event flag
  std::string HeadText;
  std::vector<ItemFree> itemsNeed;

  // --- its parts
  Ref<Label> HeaderText;
  std::vector<std::string> TextHeader;  // without a HeadText: English, Thai
  Ref<Object> DrawCanvas;
  Ref<ItemNeedGUI> ItemNeed;  // template of a row
  Ref<Object> ButtonUpgrade;

  void Upgrading();
  void Close();

  void enabled() override;
  void frame() override;

 private:
  void record() const;
};
