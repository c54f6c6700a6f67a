#include "quests/dialog/dialog_options.h"

#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/ui/controls.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/rows.h"
#include "engine/ui/ui_place.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "quests/dialog/action_text.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(GUINPCOption, Component) {
  FIELDS(text, Icon, BT)
  METHODS(ActiveOption)
}
DESCRIBE(NPCOptionLoader, Component) { FIELDS(OptionObject, FirstButton, Canvas, NPCIcon) }

static Ref<NPCCharacter> speaker() { return Quorvel.playerQuest ? Quorvel.playerQuest->CurrentNPC : nullptr; }

void GUINPCOption::SetOption(const NPCOption& option) {
  Option = option;
  std::string label = Tr(option.TextOptionENG, option.TextOption);
  if (Quorvel.ShowCheated) {
    label += "_";
    for (const ActionMessager& action : option.ActionMethod) label += action.ActionMethod + "  ";
  }
  SetText(text, label);
  if (Icon && option.Icon) Icon->Shown = option.Icon;
}

void GUINPCOption::ActiveOption() {
  Quorvel.PlayButtonSound();
  for (const ActionMessager& action : Option.ActionMethod) {
    if (Texts::Contains(action.ActionMethod, "NPC"))
      CallMessage(action.ActionMethod, speaker() ? &speaker()->object() : nullptr);
    else if (Quorvel.HUD)
      CallMessage(action.ActionMethod, Quorvel.HUD->object());
  }
}

void GUINPCOption::CallMessage(std::string action, const Ref<Object>& target) {
  if (!target) {
    if (Quorvel.HUD) Quorvel.HUD->CloseAll();
    return;
  }
  if (action.empty()) {
    Quorvel.ShowCheated = true;
    action = "CloseAll";
  }
  ActionText::OfAnswer(action).SendUpward(*target);
}

void NPCOptionLoader::Clear() {
  if (Canvas) Rows::Clear(Canvas->object());
}

void NPCOptionLoader::LoadOption(const std::vector<NPCOption>& options) {
  constexpr float gap = 2;
  Clear();
  const auto answers =
      static_cast<float>(std::ranges::count_if(options, [](const NPCOption& one) { return !one.TextOption.empty(); }));
  float count = 0;
  for (auto one = options.rbegin(); one != options.rend(); ++one) {
    const NPCOption& option = *one;
    const Ref<GUINPCOption> button =
        option.TextOption.empty() || !Canvas ? nullptr : Rows::Add(Canvas->object(), OptionObject);
    if (!button) continue;
    button->SetOption(option);
    if (const Ref<Image> look = button->Get<Image>(); look && FirstButton && &option == &options.front())
      look->Shown = FirstButton;
    UiRect& rect = *button->object().Need<UiRect>();
    rect.SetWidth(std::min(rect.Width(), (UiPlaces::SizeOf(Canvas->object()).x + gap) / answers - gap));
    rect.At = {-(rect.Width() + gap) * count++, 0};
    button->object().ToBack();  // keys go through them as they are read
    KeyFocus::Lead(button->BT);
  }
  const Ref<NPCCharacter> npc = speaker();
  if (npc && NPCIcon) NPCIcon->Shown = npc->Icon;
  if (npc && Quorvel.HUD) Quorvel.HUD->SetBigNPCIcon(npc->ImageBigIcon);
}
