#include "world/interaction/interactive_trigger.h"

#include "characters/player/player_character.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "npcs/character/npc_character.h"
#include "quests/story/story_line.h"
#include "world/interaction/teleport_on_press.h"
#include "world/scene/side_scroll_camera.h"

ENUM(InteractType, CallSelf, CallPlayer, FillInventory, CallHUD)

DESCRIBE(InteractiveTrigger, Component) {
  FIELDS(Icon, IsReady, BikedCanPress, IsProp, GivesWay, KeepPositionToTrigger, Self, Type, Target, ActiveMethod,
         EventAfterActive, RequiredCarry, RequiredNotCarry, HideIfCarry, RequiredWere, EquippedNeedToEmpty, RequiredHas,
         NeedAll, ShowOnlyOneTime, InSpected, OneTimeClicked, SizeIcon, Offset, DrawOffset, HeaderText, HasClickSound,
         HasDoorSound, DestroyAfterClick, ShowOnlyHeader, Distance, DelayAfterClick, DelayShowTime)
  METHODS(OnPressAtMe, DoActive, CallBack, OnSpecting)
}
DESCRIBE(InteractiveActionObject, Component) {
  METHODS(OnInteractive, OpenInteractive, CloseInteractive, DoInteractive)
}

void InteractiveTrigger::created() {
  object().SetTag("Interactable");
  const Ref<NPCCharacter> npc = Person();
  if (!npc) return;
  Name = npc->Name;
  if (npc->Icon) Icon = npc->Icon;
}

Ref<NPCCharacter> InteractiveTrigger::Person() const {
  const Ref<NPCCharacter> own = Get<NPCCharacter>();
  const Ref<Object> above = object().Parent();
  return own || !above ? own : above->Get<NPCCharacter>();
}

void InteractiveTrigger::started() {
  constexpr float kUntilSceneChanges = 3000;
  Distance = std::max(Distance, kLeastDistance);
  if (Get<TeleportOnPress>()) DelayAfterClick = kUntilSceneChanges;
  if (!Self) Self = object().Root();
  // Lists with a hole in them ask for nothing.
  if (!RequiredHas.empty() && !RequiredHas.front().Item) RequiredHas.clear();
  if (std::ranges::any_of(RequiredCarry, [](const Ref<ItemData>& item) { return !item; })) RequiredCarry.clear();
}

void InteractiveTrigger::lateFrame() {
  auto hasPassed = [](float& timer, float seconds) {
    const bool passed = timer >= seconds;
    timer = passed ? 0 : timer + Clock::FrameTime();
    return passed;
  };
  if (!IsReady) IsReady = hasPassed(timeReady_, DelayShowTime);
  if (InSpected && !OneTimeClicked) InSpected = !hasPassed(timePressed_, DelayAfterClick);
}

void InteractiveTrigger::OnPressAtMe() {
  InSpected = true;
  timePressed_ = 0;
}

void InteractiveTrigger::CallBack(const std::string& method) { object().SendUpward(method, Self); }

// --- may it be used now?

static bool hasKeyOf(const std::vector<Ref<ItemData>>& list, const Ref<ItemData>& item) {
  return item && std::ranges::any_of(list, [&](const auto& one) { return one && one->ItemKey == item->ItemKey; });
}

bool InteractiveTrigger::IsAvairable() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return false;
  const CharacterInventory& inventory = *player->Inventory;
  const Ref<ItemData> held = inventory.GetCarryItem();
  const bool rides = bool(player->object().Parent());
  return !hasKeyOf(HideIfCarry, held) && isHandGood(held) && wearsAll(inventory) && ownsWhatItTakes(inventory) &&
         (BikedCanPress || !rides) && !(EquippedNeedToEmpty && isHeldFull(inventory));
}

bool InteractiveTrigger::isHandGood(const Ref<ItemData>& held) const {
  if (RequiredCarry.empty() && RequiredNotCarry.empty()) return true;
  if (!held) return !RequiredNotCarry.empty();
  const bool isAnother = std::ranges::any_of(
      RequiredNotCarry, [&](const Ref<ItemData>& item) { return item && item->ItemKey != held->ItemKey; });
  return isAnother || hasKeyOf(RequiredCarry, held);
}

bool InteractiveTrigger::wearsAll(const CharacterInventory& inventory) const {
  size_t worn = 0;
  for (const Ref<ItemEquip>& slot : inventory.ItemEquipment)
    for (const Ref<ItemData>& item : RequiredWere)
      if (item && slot && slot->Item() && slot->Item()->ItemKey == item->ItemKey) ++worn;
  return worn >= RequiredWere.size();
}

bool InteractiveTrigger::ownsWhatItTakes(const CharacterInventory& inventory) const {
  if (RequiredHas.empty()) return true;
  const auto owned =
      std::ranges::count_if(RequiredHas, [&](const PetFood& row) { return inventory.GetItemNumber(row.Item) > 0; });
  return owned >= (NeedAll ? std::ssize(RequiredHas) : 1);
}

bool InteractiveTrigger::isHeldFull(const CharacterInventory& inventory) const {
  const ItemStack held = inventory.GetPrimaryEquipCollector();
  if (!held || !held->Item) return false;
  return held->Data >= (held->Item->ItemKey == "WATERCUP" ? 1 : 10);
}

Ref<ItemData> InteractiveTrigger::RequireCarryEquipped() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<ItemData> held = player && player->Inventory ? player->Inventory->GetCarryItem() : nullptr;
  return hasKeyOf(RequiredCarry, held) ? held : nullptr;
}

// --- use

void InteractiveTrigger::DoActive(Ref<Object> player) {
  if (Quorvel.playerManager && !EventAfterActive.empty()) {
    Log::Info("DoActive!!! Call : <color=yellow>", ActiveMethod, "</color> and Add <color=yellow>", EventAfterActive,
              "</color>");
    Quorvel.playerManager->SetEvented(EventAfterActive);
  }
  if (const Ref<SideScrollCamera> camera = Quorvel.FindSSCamera()) camera->EnoughDirecting();
  Quorvel.IsPicking = true;
  recordAction();
  tellReceiver(player);
  if (Quorvel.story) Quorvel.story->OnThingDoAction(Self, "DoActive");
}

// The story listens to what the player does.
void InteractiveTrigger::recordAction() const {
  if (!Quorvel.gameData) return;
  const Ref<CharacterInventory> chest = Get<CharacterInventory>();
  const bool isFullChest = ActiveMethod == "OpenChestInventory" && chest && !chest->Items.empty();
  Quorvel.gameData->CurrentAction = isFullChest ? "TooMuchFood" : ActiveMethod;
}

void InteractiveTrigger::tellReceiver(const Ref<Object>& player) {
  switch (Type) {
    case InteractType::FillInventory:
      if (const Ref<CharacterInventory> bag = player ? player->Get<CharacterInventory>() : nullptr)
        bag->FillUsePrimaryEquip();
      break;
    case InteractType::CallHUD:
      if (Quorvel.HUD) Quorvel.HUD->object().SendUpward(ActiveMethod, Self);
      break;
    case InteractType::CallPlayer:
      if (player) player->SendUpward(ActiveMethod, Self);
      break;
    case InteractType::CallSelf:
      if (Target)
        Target->SendUpward(ActiveMethod, Target);
      else
        object().SendUpward(ActiveMethod, Ref<InteractiveTrigger>(this));
  }
}

void InteractiveActionObject::started() { Trigger = Get<InteractiveTrigger>(); }
