#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIDetail;

// Points at the button that puts an item or a skill into a quick slot, until this character has pressed it.
class ShortcutTutorial : public Component {
 public:
  std::vector<Ref<Object>> Pointers;
  float Delay = 3;
  std::string ItemKey = "ItemShortcut", SkillKey = "SkillShotcut", SuffixKey;
  Ref<GUIDetail> ItemDetailShow;
  Ref<Object> BTAddShortcutSkill;

  void AddShotcut();
  void SaveTutorials();
  void ResetAllTutorial() { itemPressed = skillPressed = false; }

  void created() override { disabled(); }
  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  void showPointers(bool on);

  Ref<Component> shown_;  // the slot that the panel showed last
  bool isSkill_ = false, working = true;
  bool itemPressed = false, skillPressed = false;
  float timeTmp = 0;  // for which the button has been on show
};

// Tells how a quick slot is emptied, to a player who has tried it twice in vain.
class RemoveShortcutTutorial : public Component {
 public:
  Ref<Object> TutorialObject;

  void TryingToRemove(int inddex);
  void ShortcutRemoved();
  void Ok();

  void frame() override;

 private:
  std::array<int, 5> pressCount{};
  uint64_t triedInFrame_ = 0;
};
