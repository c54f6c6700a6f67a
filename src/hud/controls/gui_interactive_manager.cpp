#include "hud/controls/gui_interactive_manager.h"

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

  for (const Ref<Object>& thing : Find::Tagged("Interactable")) {
    const Ref<InteractiveTrigger> trigger = thing->Get<InteractiveTrigger>();
    if (trigger && isInReach(*trigger, bool(ride)) && trigger->IsAvairable()) AddInteractiveObj(trigger);
  }
  std::erase_if(InteractiveGUISpawned, [](const Ref<GUIInteractive>& prompt) { return !prompt || !prompt->Trigger; });
  sortPrompts();
  spreadPrompts();
}

static float PlaceOf(const Ref<GUIInteractive>& prompt) { return prompt->Trigger->object().Position().x; }

// People who shuffle about beside each other don't change places.
void GUIInteractiveManager::sortPrompts() {
  constexpr float kShuffle = 0.5f;
  std::vector<Ref<GUIInteractive>>& prompts = InteractiveGUISpawned;
  for (size_t i = 1; i < prompts.size(); ++i)
    for (size_t at = i; at > 0 && PlaceOf(prompts[at - 1]) > PlaceOf(prompts[at]) + kShuffle; --at)
      std::swap(prompts[at - 1], prompts[at]);
}

// Half of what it takes sideways, with its name.
static float halfWidth(const GUIInteractive& prompt) {
  constexpr float kPlate = 1.1f, kGap = 0.1f;
  const float name = prompt.NameText ? prompt.NameText->TextSize().x + kGap : 0;
  return std::max(kPlate, name) * Quorvel.GUIScale / 2;
}

// Those that would lie on each other move apart, each as little as it can.
void GUIInteractiveManager::spreadPrompts() {
  struct Group {
    float sum = 0;  // of the places where its members would like to begin
    int members = 0;
    float Start() const { return sum / static_cast<float>(members); }
  };
  const std::vector<Ref<GUIInteractive>>& seen = InteractiveGUISpawned;
  std::vector<Group> groups;
  std::vector<float> ways;  // from the first, if all stood side by side
  for (size_t i = 0; i < seen.size(); ++i) {
    ways.push_back(i == 0 ? 0 : ways.back() + halfWidth(*seen[i - 1]) + halfWidth(*seen[i]));
    groups.push_back({PlaceOf(seen[i]) + seen[i]->Trigger->DrawOffset.x - ways.back(), 1});
    while (groups.size() > 1 && groups[groups.size() - 2].Start() > groups.back().Start()) {
      const Group last = groups.back();
      groups.pop_back();
      groups.back() = {groups.back().sum + last.sum, groups.back().members + last.members};
    }
  }
  size_t i = 0;
  for (const Group& group : groups)
    for (int left = group.members; left > 0; --left, ++i)
      seen[i]->MoveAside(group.Start() + ways[i] - PlaceOf(seen[i]) - seen[i]->Trigger->DrawOffset.x);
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
  prompt->InteractiveManager = this;

  const Ref<NPCCharacter> npc = trigger->Person();
  prompt->TextShow = npc ? IsEnglish() ? npc->NameENG : npc->Name : trigger->HeaderText;
  trigger->SetGUIInteractive(prompt);
  prompt->ApplyTrigger(trigger);
  const float place = trigger->object().Position().x;
  InteractiveGUISpawned.insert(
      std::ranges::find_if(InteractiveGUISpawned,
                           [place](const auto& other) { return other && other->Trigger && PlaceOf(other) > place; }),
      prompt);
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
