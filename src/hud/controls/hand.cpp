#include "hud/controls/hand.h"

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/ui/key_focus.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_follower.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Hand, Component) { FIELDS(Reach) }

static float wayTo(const Object& thing) { return Distance(thing.Position(), Quorvel.Player()->object().Position()); }

// Followers are always near, so whatever else is there comes first.
static std::pair<bool, float> rankOf(const GUIInteractive& sign) {
  const Ref<NPCCharacter> npc = sign.Trigger->Person();
  const NPCFollower* record = npc ? npc->Record() : nullptr;
  return {record && record->IsFollowing(), wayTo(sign.Trigger->object())};
}

static Ref<GUIInteractive> nearestSign(bool ofDoor) {
  if (!Quorvel.HUD->Interactives) return {};
  std::vector<Ref<GUIInteractive>> signs = Quorvel.HUD->Interactives->InteractiveGUISpawned;
  std::erase_if(signs, [&](const auto& sign) { return !sign || !sign->Trigger || sign->Trigger->IsProp != ofDoor; });
  return Ext::MinBy(signs, [](const auto& sign) { return rankOf(*sign); });
}

void Hand::take() const {
  std::vector<Ref<ItemDrop>> drops = Find::All<ItemDrop>();
  std::erase_if(drops,
                [&](const auto& one) { return one->picked || !one->IsPickAble || wayTo(one->object()) > Reach; });
  const Ref<ItemDrop> drop = Ext::MinBy(drops, [](const auto& one) { return wayTo(one->object()); });
  const Ref<GUIInteractive> sign = nearestSign(false);
  if (drop && (!sign || std::pair(false, wayTo(drop->object())) < rankOf(*sign)))
    drop->Select(Quorvel.Player()->object());
  else if (sign)
    sign->Select();
}

void Hand::frame() {
  if (!Quorvel.HUD || !Quorvel.Player() || Quorvel.HUD->IsOption() || Quorvel.HUD->IsFishing()) return;
  if (Input::WasPressed("Pick")) take();
  const Ref<KeyFocus> mark = Find::First<KeyFocus>();
  if (!Input::WasPressed("Start") || (mark && mark->Focused())) return;
  if (const Ref<GUIInteractive> door = nearestSign(true)) door->Select();
}
