#include "core/quorvel.h"
#include "engine/ui/graphics.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/screens/gui_item.h"

// On a slot of the bag: the number of the quick slot in which its thing lies.
class QuickSlotMark : public Component {
 public:
  Ref<Object> Mark;
  Ref<Label> Number;

  void lateFrame() override {
    const Ref<GUIItem> own = Get<GUIItem>();
    if (!own || !Quorvel.HUD || !Quorvel.HUD->shortcuts) return;
    const std::vector<Ref<GUIItem>>& slots = Quorvel.HUD->shortcuts->Shortcuts;
    const auto found = std::ranges::find_if(
        slots, [&](const Ref<GUIItem>& slot) { return slot && slot->Item && slot->Collector == own->Collector; });
    Show(Mark, found != slots.end() && own->Type != DetailType::Selling);  // there its price stands in this corner
    if (found != slots.end()) SetText(Number, Str(found - slots.begin() + 1));
  }
};

DESCRIBE(QuickSlotMark, Component) { FIELDS(Mark, Number) }
