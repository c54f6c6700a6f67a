#include "hud/controls/hand.h"

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/pickups/item_drop.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Hand, Component) { FIELDS(Reach, AtTheFeet) }

static float WayTo(const Object& thing) { return Distance(thing.Position(), Quorvel.Player()->object().Position()); }

static Ref<GUIInteractive> NearestPrompt() {
  if (!Quorvel.HUD->Interactives) return {};
  std::vector<Ref<GUIInteractive>> prompts = Quorvel.HUD->Interactives->InteractiveGUISpawned;
  std::erase_if(prompts,
                [](const Ref<GUIInteractive>& prompt) { return !prompt || !prompt->Trigger || prompt->StandsAside(); });
  return Ext::MinBy(prompts, [](const Ref<GUIInteractive>& prompt) { return WayTo(prompt->Trigger->object()); });
}

static Ref<ItemDrop> NearestDrop(float reach) {
  std::vector<Ref<ItemDrop>> drops = Find::All<ItemDrop>();
  std::erase_if(drops, [&](const Ref<ItemDrop>& drop) {
    return drop->picked || !drop->IsPickAble || WayTo(drop->object()) >= reach;
  });
  return Ext::MinBy(drops, [](const Ref<ItemDrop>& drop) { return WayTo(drop->object()); });
}

void Hand::frame() {
  if (!Input::WasPressed("Pick") || !Quorvel.HUD || Quorvel.HUD->IsOption() || !Quorvel.Player()) return;
  if (Quorvel.HUD->IsFishing()) return;  // the same key pulls at the line, beside many a door
  const Ref<GUIInteractive> prompt = NearestPrompt();
  const float reach =
      prompt ? std::clamp(WayTo(prompt->Trigger->object()), AtTheFeet, std::max(AtTheFeet, Reach)) : Reach;
  if (const Ref<ItemDrop> drop = NearestDrop(reach))
    drop->Select(Quorvel.Player()->object());
  else if (prompt)
    prompt->Select();
}
