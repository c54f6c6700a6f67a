#include "hud/controls/pad_lists.h"

#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/ui/key_focus.h"
#include "hud/player_hud.h"
#include "items/screens/gui_craft_loader.h"
#include "items/screens/gui_items_loader.h"

DESCRIBE(PadLists, Component) { FIELDS(Use, Other, Wish) }

// Makes the marked row the chosen one of its list; false when the mark is elsewhere.
template <class List>
static bool choose(const Ref<Control>& marked, const Ref<List>& list, JoyList& steering) {
  steering.Tick();
  if (!marked || !list || !list->Canvas) return false;
  for (Ref<Object> row = marked->object(); row; row = row->Parent()) {
    if (row->Parent() != &list->Canvas->object()) continue;
    steering.InventoryIndex = row->SiblingIndex();
    return true;
  }
  return false;
}

void PadLists::started() {
  own_.PressUse = others_.PressUse = recipes_.PressCraft = Use;
  own_.PressDrop = recipes_.PressOpenNeed = Other;
  own_.PressFavorite = others_.PressFavorite = Wish;
}

void PadLists::frame() {
  const Ref<KeyFocus> focus = Find::First<KeyFocus>();
  if (!focus || !Quorvel.HUD) return;
  const PlayerHUD& hud = *Quorvel.HUD;
  const Ref<Control> marked = focus->Focused();
  if (choose(marked, hud.inventory1, own_)) own_.InputInventoryScroll(hud.inventory1->object());
  if (choose(marked, hud.inventory2, others_)) others_.InputInventoryScroll(hud.inventory2->object());
  if (choose(marked, hud.crafter, recipes_)) recipes_.InputScroll(hud.crafter->object());
}
