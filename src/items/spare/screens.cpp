#include "items/spare/screens.h"

#include "core/game_data.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "hud/widgets/item_need_gui.h"
#include "hud/widgets/signs_and_switches.h"
#include "hud/widgets/value_bar.h"
#include "items/crafting/craft_recipe.h"
#include "items/definitions/item_data.h"
#include "items/inventory/item_equip.h"
#include "items/pickups/item_looks.h"
#include "items/screens/bag_layout.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "items/screens/gui_upgrade_item.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(ItemHoverPick, Component) { FIELDS(CursorIndex) }
DESCRIBE(GUIEquip, Component) {}
DESCRIBE(ColorSelector, Component) { FIELDS(Picker) }
