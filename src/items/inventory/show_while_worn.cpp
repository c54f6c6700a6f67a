#include "engine/objects/component.h"
#include "items/inventory/character_inventory.h"

// What goes with a piece of gear beside its picture, such as the sparks of a shoe. It stands beside the wearer's bag.
class ShowWhileWorn : public Component {
 public:
  std::string ItemKey;
  Ref<Object> Shown;

  void frame() override {
    if (const Ref<CharacterInventory> bag = Get<CharacterInventory>()) Show(Shown, bag->IsEquiped(ItemKey));
  }
};

DESCRIBE(ShowWhileWorn, Component) { FIELDS(ItemKey, Shown) }
