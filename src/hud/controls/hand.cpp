#include "hud/controls/hand.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/pickups/item_drop.h"

DESCRIBE(Hand, Component) { FIELDS(Reach) }

void Hand::frame() {
  if (!Input::WasPressed("Pick") || !Quorvel.HUD || Quorvel.HUD->IsOption() || !Quorvel.Player()) return;
  if (!useNearest()) takeNearest();
}

// The nearest of them within reach of the player, or none.
template <class T>
static Ref<T> Nearest(const std::vector<Ref<T>>& things, float reach) {
  const Vec3 place = Quorvel.Player()->object().Position();
  Ref<T> nearest;
  for (const Ref<T>& thing : things) {
    const float distance = thing ? Distance(thing->object().Position(), place) : reach;
    if (distance >= reach) continue;
    nearest = thing;
    reach = distance;
  }
  return nearest;
}

void Hand::takeNearest() const {
  std::vector<Ref<ItemDrop>> things = Find::All<ItemDrop>();
  std::erase_if(things, [](const Ref<ItemDrop>& thing) { return thing->picked || !thing->IsPickAble; });
  const Ref<ItemDrop> thing = Nearest(things, Reach);
  if (thing) thing->Select(Quorvel.Player()->object());
}

bool Hand::useNearest() const {
  if (!Quorvel.HUD->Interactives) return false;
  const Ref<GUIInteractive> prompt = Nearest(Quorvel.HUD->Interactives->InteractiveGUISpawned, 1000);
  if (prompt) prompt->Select();
  return bool(prompt);
}
