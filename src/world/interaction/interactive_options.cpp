#include "world/interaction/interactive_options.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

RECORD(InteractiveOption) {
  FIELDS(Show, Type, Icon, IconSize, HasSound, MustCloseNPCKay, NPCDistance, Method, Tag, Evented, Quested, NoQuest,
         NoEvented, RelationLevelto, CompletedQuestCount, ActionTarget, UsedItem, RemoveUsedItem, UsedNum, OneTime,
         PositionOffsetY)
}

DESCRIBE(InteractiveOptionsList, Component) {
  FIELDS(Options, FocusOffset, PositionOffsetY)
  METHODS(GetObjectOption, OnInactivated)
}

// --- one option

bool InteractiveOption::IsAffordable() const {
  return !UsedItem || !RemoveUsedItem || Played::Holds(UsedItem) >= UsedNum;
}

void InteractiveOption::Active() const {
  if (!ActionTarget) return;
  if (!IsAffordable()) return Quorvel.PlayErrorSound();
  const Ref<NPCCharacter> npc = ActionTarget->Get<NPCCharacter>();
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented(npc ? Str(Method, "_", npc->NPCKey) : Method);
  if (UsedItem && RemoveUsedItem && Played::Inventory()) Played::Inventory()->RemoveItemByItemData(UsedItem, UsedNum);

  if (Type == InteractType::CallPlayer) {
    if (Quorvel.Player()) Quorvel.Player()->object().SendUpward(Method, ActionTarget);
  } else if (Type == InteractType::CallHUD) {
    if (Quorvel.HUD) Quorvel.HUD->object().SendUpward(Method, ActionTarget);
  } else {
    const Ref<InteractiveTrigger> trigger = ActionTarget->Get<InteractiveTrigger>();
    ActionTarget->SendUpward(Method);
    if (OneTime && trigger) trigger->IsReady = false;
  }
}

// --- the list

void InteractiveOptionsList::started() {
  for (InteractiveOption& option : Options) adopt(option);
}

void InteractiveOptionsList::adopt(InteractiveOption& option) const {
  if (!option.ActionTarget) option.ActionTarget = object();
  option.PositionOffsetY = PositionOffsetY;
}

void InteractiveOptionsList::Add(InteractiveOption option) {
  adopt(option);
  Options.push_back(std::move(option));
}

void InteractiveOptionsList::ShowMethod(const std::string& method, bool show) {
  for (InteractiveOption& option : Options)
    if (option.Method == method) option.Show = show;
}

void InteractiveOptionsList::GetObjectOption() {
  object().SendUpward("FocusPlayer");
  if (Quorvel.ShowOption) return;
  Quorvel.TargetShowedOptions = object();
  if (const Ref<AIController> brain = Get<AIController>(); brain && Quorvel.Player())
    brain->OnFocused(Quorvel.Player()->object());
  Quorvel.CurrentTalkingTo = object();
  for (InteractiveOption& option : Options) judge(option);
  object().SendUpward("OnGetOption");
  if (!Quorvel.HUD) return;
  Quorvel.HUD->GetObjectOption(object());
  Quorvel.HUD->OnFocusObject(object(), FocusOffset + Vec3(0, 0, -7.5f * Quorvel.FocusSize), false);
}

void InteractiveOptionsList::OnInactivated() {
  if (!Quorvel.HUD) return;
  Quorvel.HUD->GetObjectOption({});
  Quorvel.HUD->OnFocusObject({});
}

// The conditions don't add up: the last one that an option has decides.
void InteractiveOptionsList::judge(InteractiveOption& option) const {
  auto holds = [](const std::string& flag) { return HasHappened(flag); };
  auto isDone = [](const std::string& quest) { return Quorvel.playerQuest && Quorvel.playerQuest->IsCompleted(quest); };
  const Ref<NPCCharacter> npc = Get<NPCCharacter>();
  const bool isWell = npc && npc->IsSicked <= 0;

  if (npc && option.Tag == "heal") option.Show = !isWell;
  if (option.UsedItem) option.Show = Played::Holds(option.UsedItem) > 0 && !(option.Method == "Heal" && isWell);
  if (!option.Evented.empty()) option.Show = holds(option.Evented);
  if (!option.Quested.empty()) option.Show = isDone(option.Quested);
  if (!option.NoQuest.empty()) option.Show = !isDone(option.NoQuest);
  if (!option.NoEvented.empty()) option.Show = !holds(option.NoEvented);
  if (!option.MustCloseNPCKay.empty()) option.Show = hasDealerWithin(option.NPCDistance);
}

bool InteractiveOptionsList::hasDealerWithin(float distance) const {
  return std::ranges::any_of(Find::All<NPCCharacter>(), [&](const Ref<NPCCharacter>& npc) {
    return npc->CanBuyBike && Distance(npc->object().Position(), object().Position()) <= distance;
  });
}
