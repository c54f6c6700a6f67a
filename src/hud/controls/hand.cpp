#include "hud/controls/hand.h"

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_follower.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(Hand, Component) { FIELDS(Reach) }

// Along the ground; to the left it is below 0.
static float wayTo(const Object& thing) { return thing.Position().x - Quorvel.Player()->object().Position().x; }

// What one has walked past counts as farther, so that turning chooses.
static float farnessOf(const Object& thing) {
  const bool looksLeft = Quorvel.Player()->object().Root()->Scale().x > 0;
  return std::abs(wayTo(thing)) + ((looksLeft ? wayTo(thing) : -wayTo(thing)) > 0.5f ? 1.5f : 0);
}

// Of two things the lesser is meant. Followers are always near, so whatever else is there comes first. Whoever harvests
// doesn't mean the postman who stands in the field, nor the letter box beside it; whoever brings a bowl that isn't full
// means the water. Who walks by counts as farther. What a full bag can't take gives way, perhaps to a chest, and so
// does what would be taken down.
struct Rank {
  bool isFollower = false, givesWay = false, isNoCrop = true, isNoWater = true;
  float farness = 0;
  auto operator<=>(const Rank&) const = default;
};

static Rank rankOf(const ItemDrop& drop) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  return {.givesWay = bag && drop.Item && bag->RoomFor(*drop.Item) <= 0, .farness = std::abs(wayTo(drop.object()))};
}

static Rank rankOf(const GUIInteractive& sign) {
  const Ref<NPCCharacter> npc = sign.Trigger->Person();
  const NPCFollower* record = npc ? npc->Record() : nullptr;
  const float more = npc && npc->moveDir.x != 0 ? 1.5f : 0;
  return {.isFollower = record && record->IsFollowing(),
          .givesWay = sign.Trigger->GivesWay,
          .isNoCrop = !sign.Trigger->Self || !sign.Trigger->Self->HasTag("Plant"),
          .isNoWater = !sign.RequestEmpty,
          .farness = farnessOf(sign.Trigger->object()) + more};
}

static Ref<GUIInteractive> nearestSign(bool ofDoor) {
  if (!Quorvel.HUD->Interactives) return {};
  const bool isLying = !Quorvel.Player()->IsEnabled();  // nobody takes down what he lies on
  std::vector<Ref<GUIInteractive>> signs = Quorvel.HUD->Interactives->InteractiveGUISpawned;
  std::erase_if(signs, [&](const auto& sign) {
    return !sign || !sign->Trigger || sign->Trigger->IsProp != ofDoor || (isLying && sign->Trigger->GivesWay);
  });
  return Ext::MinBy(signs, [](const auto& sign) { return rankOf(*sign); });
}

Ref<ItemDrop> Hand::nearestDrop() const {
  const auto isThere = [this, here = Quorvel.Player()->object().Position()](const Ref<ItemDrop>& one) {
    return !one->picked && one->IsPickAble && Distance(one->object().Position(), here) <= Reach;
  };
  std::vector<Ref<ItemDrop>> drops = Find::All<ItemDrop>();
  std::erase_if(drops, std::not_fn(isThere));
  return Ext::MinBy(drops, [](const auto& one) { return rankOf(*one); });
}

void Hand::frame() {
  const bool isFree = Quorvel.HUD && Quorvel.Player() && !Quorvel.HUD->IsOption() && !Quorvel.HUD->IsFishing();
  if (!isFree || (Input::IsHeld("Confirm") && Quorvel.HUD->IsCovered())) busyAt_ = Clock::RealNow();
  if (!isFree || Input::PlayedWith() == Input::Means::Finger) return;
  const Ref<ItemDrop> drop = nearestDrop();
  const Ref<GUIInteractive> door = nearestSign(true), sign = nearestSign(false);
  const bool takesDrop = drop && (!sign || rankOf(*drop) < rankOf(*sign));
  if (sign && !takesDrop) sign->Key = Input::SignOf("Pick");
  if (door) door->Key = Input::SignOf("Enter");
  const bool enters = door && Input::WasPressed("Enter"), picks = Input::WasPressed("Pick");
  if (!(enters || picks) || Quorvel.HUD->IsCovered()) return;
  if (enters) door->Select();
  if (picks) take(takesDrop ? drop : nullptr, sign);
}

// Who closes a window by pressing on and on doesn't mean to open what lies there, and who harvests so only harvests on.
void Hand::take(const Ref<ItemDrop>& drop, const Ref<GUIInteractive>& sign) {
  constexpr double kRest = 0.4;
  const double now = Clock::RealNow();
  const bool goesOn = now - busyAt_ < kRest, harvests = sign && sign->IsHarvest();
  if (goesOn || harvests) busyAt_ = now;
  if (drop)
    drop->Select(Quorvel.Player()->object());
  else if (sign && (harvests || !goesOn))
    sign->Select();
}
