#include "quests/tutorials/shortcut_tutorials.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/screens/gui_detail.h"
#include "items/screens/gui_item.h"

DESCRIBE(ShortcutTutorial, Component) {
  FIELDS(Pointers, Delay, ItemKey, SkillKey, ItemDetailShow, BTAddShortcutSkill)
  METHODS(AddShotcut, SaveTutorials, ResetAllTutorial)
}
DESCRIBE(RemoveShortcutTutorial, Component) {
  FIELDS(TutorialObject)
  METHODS(TryingToRemove, ShortcutRemoved, Ok)
}

// --- adding

void ShortcutTutorial::enabled() {
  const Ref<GUIItem> slot = ItemDetailShow ? ItemDetailShow->ItemShow : nullptr;
  shown_ = slot;
  working =
      slot && slot->Item &&
      (slot->Type == DetailType::OnInventory || slot->Type == DetailType::OnEquiped || slot->Type == DetailType::Skill);
  isSkill_ = slot && slot->Item && slot->Item->Type == EquipType::Skill;
  if (Quorvel.Player()) SuffixKey = Quorvel.PlayerUID();
  if (SaveTool::HasKey(SuffixKey + (isSkill_ ? SkillKey : ItemKey)))
    working = false;
  else if (isSkill_ ? skillPressed : itemPressed)
    Log::Info(isSkill_ ? "But" : "Shortcut", " <color=#00ff33>Pressed</color>!");
}

void ShortcutTutorial::disabled() {
  showPointers(false);
  timeTmp = 0;
}

void ShortcutTutorial::frame() {
  if (ItemDetailShow && ItemDetailShow->ItemShow != shown_) enabled();  // the panel stays open from item to item
  const bool canBePressed = !BTAddShortcutSkill || BTAddShortcutSkill->IsActive();
  const bool teaches = working && canBePressed && !(isSkill_ ? skillPressed : itemPressed);
  if (teaches) timeTmp += Clock::RealFrameTime();
  showPointers(teaches && timeTmp >= Delay);
}

void ShortcutTutorial::showPointers(bool on) { ShowAll(Pointers, on); }

void ShortcutTutorial::AddShotcut() {
  (isSkill_ ? skillPressed : itemPressed) = true;
  Log::Info(isSkill_ ? "Skill" : "Item", " <color=yellow>AddShotcut!</color> :", true);
  showPointers(false);
}

void ShortcutTutorial::SaveTutorials() {
  const auto remember = [this](const char* what, const std::string& key) {
    SaveTool::SetInt(SuffixKey + key, 1);
    Log::Info("★★★ <color=#00ff33>Know</color> ", what, "! <color=yellow>", SuffixKey + key, "</color>");
  };
  if (itemPressed) remember("Item", ItemKey);
  if (skillPressed) remember("Shortcut", SkillKey);
}

// --- removing

// A slot that is held tells so in every frame; that is one attempt.
void RemoveShortcutTutorial::TryingToRemove(int inddex) {
  if (std::exchange(triedInFrame_, Clock::Frame()) + 1 == Clock::Frame()) return;
  if (const size_t slot = static_cast<size_t>(inddex); slot < pressCount.size()) ++pressCount[slot];
}

void RemoveShortcutTutorial::ShortcutRemoved() {
  pressCount.fill(-1);
  Show(TutorialObject, false);
}

void RemoveShortcutTutorial::Ok() {
  Log::Info("Ok! I Know it");
  Quorvel.PlayButtonSound(false, "Ok");
  Show(TutorialObject, false);
  pressCount.fill(0);
}

void RemoveShortcutTutorial::frame() {
  if (std::ranges::max(pressCount) > 1) Show(TutorialObject);
}
