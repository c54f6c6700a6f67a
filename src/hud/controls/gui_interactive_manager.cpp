#include "hud/controls/gui_interactive_manager.h"

#include "characters/body/closeness.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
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
    return;
  }
  if (Quorvel.ShowOption || Quorvel.OnSetting) return;
  const Ref<Object> ride = player->object().Parent();
  PlayerPosition = ride ? ride->Position() : player->object().Position();

  std::erase_if(InteractiveGUISpawned, [](const Ref<GUIInteractive>& prompt) { return !prompt; });
  for (const Ref<Object>& thing : Find::Tagged("Interactable")) {
    const Ref<InteractiveTrigger> trigger = thing->Get<InteractiveTrigger>();
    if (trigger && isInReach(*trigger, bool(ride)) && trigger->IsAvairable()) AddInteractiveObj(trigger);
  }
  thinOutPrompts();
}

// Followers and herds crowd around the player: their prompts give way to doors and to nearer ones. Of names that would
// run into each other, the nearest is shown.
void GUIInteractiveManager::thinOutPrompts() {
  constexpr float kForPrompt = 1.2f, kForName = 2.4f, kInFight = 1;
  std::vector<Ref<GUIInteractive>> prompts = InteractiveGUISpawned;
  std::erase_if(prompts, [](const Ref<GUIInteractive>& prompt) { return !prompt->Trigger; });
  std::ranges::stable_sort(prompts, {}, [this](const Ref<GUIInteractive>& prompt) {
    return std::pair(!prompt->Trigger->IsProp, std::abs(prompt->object().Position().x - PlayerPosition.x));
  });
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const bool fights = player && IsInFight(*player);
  std::vector<Vec3> plates, names;
  for (const Ref<GUIInteractive>& prompt : prompts) {
    const Vec3 place = prompt->object().Position();
    const auto isNear = [place](const std::vector<Vec3>& others, float room) {
      return std::ranges::any_of(others, [&](Vec3 other) { return Distance(other, place) < room; });
    };
    const Ref<NPCCharacter> npc = prompt->Trigger->Person();
    // In a fight only what one stands at is offered, as a door to flee through.
    const bool isFar = std::abs(place.x - PlayerPosition.x) > kInFight;
    prompt->StandAside(fights ? isFar : npc && npc->Record() && isNear(plates, kForPrompt));
    if (prompt->StandsAside()) continue;
    plates.push_back(place);
    const bool showsName = !prompt->TextShow.empty() && !fights && !(npc && isNear(names, kForName));
    if (prompt->NameText) prompt->NameText->object().Show(showsName);
    if (showsName) names.push_back(place);
  }
}

// Nearer than where the prompt goes again, so that nobody can stand on the edge between the two.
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
  InteractiveGUISpawned.push_back(prompt);
  prompt->InteractiveManager = this;

  const Ref<NPCCharacter> npc = trigger->Person();
  prompt->TextShow = npc ? IsEnglish() ? npc->NameENG : npc->Name : trigger->HeaderText;
  trigger->SetGUIInteractive(prompt);
  prompt->ApplyTrigger(trigger);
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
