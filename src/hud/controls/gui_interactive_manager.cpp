#include "hud/controls/gui_interactive_manager.h"

#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(GUIInteractiveManager, Component) {
  FIELDS(InteractiveInstance, ScanDelay)
  METHODS(ReloadAllTrigger, ClearInteractiveGUI, ClearPressObtion, OnSelectActive)
}

void GUIInteractiveManager::lateFrame() {
  if (Quorvel.IsStopOptionScan) return ClearInteractiveGUI();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (scaneDelay_ < ScanDelay || !player || !player->ReadyState) {
    scaneDelay_ += Clock::FrameTime();
    return;
  }
  if (Quorvel.HUD && Quorvel.HUD->IsShowTopBar && !Quorvel.HUD->IsDialogOpenned()) PlayerInteractiveScaner();
}

void GUIInteractiveManager::PlayerInteractiveScaner() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return Log::Info("Player is null");
  if (!player->IsAlive) return;
  if (player->IsSelling) {
    if (Quorvel.HUD) Quorvel.HUD->ClearOptionGUI();
    return ClearInteractiveGUI();
  }
  if (Quorvel.ShowOption || Quorvel.OnSetting) return;
  const Ref<Object> ride = player->object().Parent();
  PlayerPosition = ride ? ride->Position() : player->object().Position();

  for (const Ref<Object>& thing : Find::Tagged("Interactable")) {
    const Ref<InteractiveTrigger> trigger = thing->Get<InteractiveTrigger>();
    if (trigger && isInReach(*trigger, bool(ride)) && trigger->IsAvairable()) AddInteractiveObj(trigger);
  }
  std::erase_if(InteractiveGUISpawned, [](const Ref<GUIInteractive>& prompt) { return !prompt || !prompt->Trigger; });
  spreadPrompts();
}

// Prompts stand side by side. Each stays where it was first seen, so that none moves away from under a thumb. A new one
// takes the nearest room that is free. Those of people who walk by come last, for they need another place all the time.
void GUIInteractiveManager::spreadPrompts() {
  std::vector<Ref<GUIInteractive>> waiting = InteractiveGUISpawned, placed;
  std::ranges::stable_sort(waiting, {},
                           [](const auto& prompt) { return std::pair(prompt->IsWalking(), !prompt->Trigger->Aside); });
  for (const Ref<GUIInteractive>& prompt : waiting) {
    const auto isFree = [&](float aside) {
      return std::ranges::none_of(placed, [&](const auto& other) { return prompt->WouldTouch(*other, aside); });
    };
    std::optional<float>& aside = prompt->Trigger->Aside;
    if (!aside || prompt->IsWalking() || !isFree(*aside)) {
      std::vector<float> rooms = {0};
      for (const Ref<GUIInteractive>& other : placed)
        for (const float side : {-1.0f, 1.0f}) rooms.push_back(prompt->WayBeside(*other, side));
      std::erase_if(rooms, std::not_fn(isFree));
      aside = Ext::MinBy(rooms, [](float room) { return std::abs(room); });
    }
    prompt->MoveAside();
    placed.push_back(prompt);
  }
}

// A prompt comes a little nearer than where it goes again, or it would flicker for whoever stands just on the edge.
bool GUIInteractiveManager::isInReach(const InteractiveTrigger& trigger, bool rides) const {
  if (!trigger.IsEnabled() || trigger.InSpected || !trigger.IsReady || trigger.ActiveTrigger) return false;
  const float distance = Distance(trigger.object().Position(), PlayerPosition) - (rides ? 2.0f : 0.0f);
  return distance <= std::max(1.0f, trigger.Distance - 1);
}

Ref<GUIInteractive> GUIInteractiveManager::AddInteractiveObj(Ref<InteractiveTrigger> trigger) {
  if (!InteractiveInstance || !trigger || trigger->InSpected || trigger->ActiveTrigger) return {};
  const Ref<Object> made = Object::Copy(InteractiveInstance->object(), object());
  if (!made) return {};
  const Ref<GUIInteractive> prompt = made->Get<GUIInteractive>();
  prompt->InteractiveManager = this;

  const Ref<NPCCharacter> npc = trigger->Person();
  prompt->TextShow = npc ? IsEnglish() ? npc->NameENG : npc->Name : trigger->HeaderText;
  trigger->SetGUIInteractive(prompt);
  prompt->ApplyTrigger(trigger);
  InteractiveGUISpawned.push_back(prompt);
  return prompt;
}

void GUIInteractiveManager::ClearInteractiveGUI() {
  for (const Ref<GUIInteractive>& prompt : InteractiveGUISpawned)
    if (prompt && prompt->Trigger && !prompt->Trigger->InSpected) prompt->object().Destroy();
}

void GUIInteractiveManager::ClearPressObtion() {
  if (Quorvel.HUD) Quorvel.HUD->ClearOptionGUI();
}

void GUIInteractiveManager::InteractiveCallback(Ref<Object> player, const std::string& callback) {
  if (currentTrigger_) currentTrigger_->SendUpward(callback, player);
}
