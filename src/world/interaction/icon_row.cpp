#include "world/interaction/icon_row.h"

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/quest_marker.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(InteractiveGUI, Component) {
  FIELDS(BG, Icon, AutoSign, AimSign, ReadySign, Rect, BTEffect, Alpha, IconAlphaMult)
  METHODS(SelectMe, RemoveThis)
}

DESCRIBE(InteractiveGUIScaner, Component) {
  FIELDS(Instance, DrawCanvas, IconScale, Limit, SizeMult, YOffset)
  METHODS(ResetScaner, SelectMe, Reload)
}

// --- the row

void InteractiveGUIScaner::frame() {
  if (Quorvel.HUD && (Quorvel.HUD->IsFishing() || Quorvel.HUD->IsShowOption)) return Reload();
  if (pause_ > 0) {
    pause_ -= Clock::FrameTime();
    return;
  }
  const float factor = Quorvel.GUIScale * SizeMult, cell = 45 * factor;
  std::erase_if(SpawnedInteractives, [](const Ref<InteractiveGUI>& icon) {
    const bool isOver = !icon || !icon->TargetTrigger;
    if (icon && isOver) icon->RemoveThis();
    return isOver;
  });
  for (const Ref<GUIInteractive>& prompt : Find::All<GUIInteractive>())
    if (prompt->Trigger) addIcon(prompt, cell);
  arrange(factor, cell);
}

void InteractiveGUIScaner::addIcon(const Ref<GUIInteractive>& prompt, float cell) {
  if (!Instance || !DrawCanvas || std::ssize(SpawnedInteractives) >= Limit) return;
  for (const Ref<InteractiveGUI>& icon : SpawnedInteractives)
    if (!icon->MyUID.empty() && icon->MyUID == prompt->MyUID) return;
  const Ref<Object> made = Object::Copy(Instance->object(), DrawCanvas->object());
  if (!made) return;
  const Ref<InteractiveGUI> icon = made->Get<InteractiveGUI>();
  icon->TargetTrigger = prompt;
  icon->MyUID = prompt->MyUID;
  icon->Scaner = this;
  if (icon->Rect) icon->Rect->Size = {cell, cell};
  SpawnedInteractives.push_back(icon);
}

void InteractiveGUIScaner::arrange(float factor, float cell) {
  float x = -cell * (static_cast<float>(SpawnedInteractives.size()) - 1) / 2;
  for (const Ref<InteractiveGUI>& icon : SpawnedInteractives) {
    if (icon->Icon) icon->Icon->object().SetScale(IconScale);
    if (icon->Rect) icon->Rect->At = {x, YOffset * factor};
    x += cell;
  }
}

void InteractiveGUIScaner::Reload() {
  for (const Ref<InteractiveGUI>& icon : SpawnedInteractives)
    if (icon) icon->RemoveThis();
  SpawnedInteractives.clear();
}

void InteractiveGUIScaner::ResetScaner() {
  pause_ = 0;
  Reload();
  if (Quorvel.HUD) Quorvel.HUD->IsShowOption = false;
}

// --- one icon

// Before it is first drawn: while the player lies fainted, the row is made anew in every frame.
void InteractiveGUI::created() {
  for (const Ref<Image>& image : {Icon, BG})
    if (image) image->Tint.a = 0;
}

void InteractiveGUI::frame() {
  if (!TargetTrigger || !TargetTrigger->Trigger) return object().Destroy();
  if (Icon) Icon->Shown = TargetTrigger->Trigger->Icon;
  showSigns(*TargetTrigger->Trigger);
  fade();
  if (!leaving_) return;
  object().SetScale(object().Scale() * 0.8f);
  if (object().Scale().x <= 0.1f) object().Destroy();
}

void InteractiveGUI::showSigns(const InteractiveTrigger& trigger) {
  Ref<NPCQuestList> giver = trigger.Get<NPCQuestList>();
  if (const Ref<Object> parent = trigger.object().Parent(); !giver && parent) giver = parent->Get<NPCQuestList>();
  const Ref<CharacterCrafter> station = trigger.Self ? trigger.Self->Get<CharacterCrafter>() : nullptr;
  ready_ = ready_ || (station && IsShown(station->FinishedIcon));

  if (AimSign) AimSign->object().Show(trigger.Self && Aim::Marks(*trigger.Self));
  if (ReadySign) ReadySign->object().Show(ready_);
  if (AutoSign && giver) AutoSign->object().Show(IsShown(giver->MyNotiObj));
}

void InteractiveGUI::fade() {
  auto ease = [&](const Ref<Image>& image, float alpha) {
    if (image) image->Tint.a = std::lerp(image->Tint.a, leaving_ ? 0 : alpha, 0.05f);
  };
  ease(Icon, std::clamp(Alpha * IconAlphaMult, 0.0f, 1.0f));
  ease(BG, Alpha);
}

void InteractiveGUI::RemoveThis() {
  leaving_ = true;
  if (BTEffect) BTEffect->SetEnabled(false);
}

void InteractiveGUI::SelectMe() {
  if (Quorvel.HUD && Quorvel.HUD->IsFishing()) return;
  if (Scaner) Scaner->SelectMe();
  if (TargetTrigger)
    TargetTrigger->Select();
  else
    Log::Info("<color=red>Null</color>");
  if (Quorvel.HUD && Quorvel.HUD->Scaner) Quorvel.HUD->Scaner->Reload();
}
