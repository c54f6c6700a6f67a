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
#include "npcs/character/chat_box.h"
#include "npcs/character/npc_character.h"
#include "world/interaction/interactive_trigger.h"

static constexpr size_t kMostPrompts = 5;  // at once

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
    return ClearInteractiveGUI();  // or a sign would hide how to pack up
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
  thinOutPrompts();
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

// What is wished for least gives way to what stands in the same place: companions and herds to everybody, grass to ripe
// crops. Of names that would run into each other, the meant one is shown, or else the nearest.
void GUIInteractiveManager::thinOutPrompts() {
  constexpr float kForPrompt = 1.2f, kForName = 2.4f, kInFight = 1;
  std::vector<Ref<GUIInteractive>> prompts = InteractiveGUISpawned;
  std::ranges::stable_sort(prompts, {}, [this](const Ref<GUIInteractive>& prompt) {
    const PromptKind kind = prompt->Kind();
    return std::pair(kind == PromptKind::Way ? PromptKind::Usual : kind, std::abs(PlaceOf(prompt) - PlayerPosition.x));
  });
  const Ref<PlayerCharacter> player = Quorvel.Player();
  IsFight = player && IsInFight(*player);
  const auto placeOf = [](const GUIInteractive& prompt) { return prompt.object().Position() - Vec3(prompt.Shift, 0); };
  std::vector<Vec3> plates, names;
  if (Meant && !Meant->TextShow.empty()) names.push_back(placeOf(*Meant));
  for (const Ref<GUIInteractive>& prompt : prompts) {
    const Vec3 place = placeOf(*prompt);
    const auto isNear = [place](const std::vector<Vec3>& others, float room) {
      return std::ranges::any_of(others, [&](Vec3 other) { return Distance(other, place) < room * Quorvel.GUIScale; });
    };
    const PromptKind kind = prompt->Kind();
    const bool isHumble = kind == PromptKind::Wild || kind == PromptKind::Companion;
    // In a fight only what one stands at is offered, as a door to flee through.
    const bool isFar = std::abs(place.x - PlayerPosition.x) > kInFight;
    const bool isInTheWay = ChatBox::MustBeReadAt({place.xy() - Vec2(0.5f, 0.5f), {1, 1}});
    prompt->StandAside(isInTheWay ||
                       (IsFight ? isFar : plates.size() >= kMostPrompts || (isHumble && isNear(plates, kForPrompt))));
    if (prompt->StandsAside()) continue;
    plates.push_back(place);
    const bool showsName = !prompt->TextShow.empty() && !IsFight && (prompt == Meant || !isNear(names, kForName));
    if (prompt->NameText) prompt->NameText->object().Show(showsName);
    if (showsName) names.push_back(place);
  }
}

// Those that would lie on each other move apart, each as little as it can.
void GUIInteractiveManager::spreadPrompts() {
  struct Group {
    float sum = 0;  // of the places where its members would like to begin
    int members = 0;
    float Start() const { return sum / static_cast<float>(members); }
  };
  const float room = 1.1f * Quorvel.GUIScale;
  std::vector<Ref<GUIInteractive>> seen = InteractiveGUISpawned;
  std::erase_if(seen, [](const Ref<GUIInteractive>& prompt) { return prompt->StandsAside(); });
  std::vector<Group> groups;
  for (size_t i = 0; i < seen.size(); ++i) {
    groups.push_back({PlaceOf(seen[i]) + seen[i]->DrawOffset.x - room * static_cast<float>(i), 1});
    while (groups.size() > 1 && groups[groups.size() - 2].Start() > groups.back().Start()) {
      const Group last = groups.back();
      groups.pop_back();
      groups.back() = {groups.back().sum + last.sum, groups.back().members + last.members};
    }
  }
  size_t i = 0;
  for (const Group& group : groups)
    for (int left = group.members; left > 0; --left, ++i)
      seen[i]->MoveAside(group.Start() + room * static_cast<float>(i) - PlaceOf(seen[i]) - seen[i]->DrawOffset.x);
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

void GUIInteractiveManager::OnSelectActive(Ref<Object> interactive) {
  currentTrigger_ = interactive;
  usedAt_ = Clock::Now();
}

bool GUIInteractiveManager::HasJustUsed() const { return Clock::Now() - usedAt_ < 1.2; }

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
