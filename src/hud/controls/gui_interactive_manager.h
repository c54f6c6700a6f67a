#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIInteractive;
class InteractiveTrigger;

// Shows a prompt over whatever near the player can be used.
class GUIInteractiveManager : public Component {
 public:
  Ref<GUIInteractive> InteractiveInstance;  // template
  std::vector<Ref<GUIInteractive>> InteractiveGUISpawned;
  Vec3 PlayerPosition;  // or that of what carries the player
  float ScanDelay = 2;  // after a scene has opened

  void ReloadAllTrigger() { scaneDelay_ = 0; }
  void ClearInteractiveGUI();
  void ClearPressObtion();
  void InteractiveCallback(Ref<Object> player, const std::string& callback);
  void OnSelectActive(Ref<Object> interactive) { currentTrigger_ = interactive; }
  bool GoesOnWith(const Object& thing) const { return currentTrigger_ && thing.IsBelow(currentTrigger_); }
  void PlayerInteractiveScaner();
  Ref<GUIInteractive> AddInteractiveObj(Ref<InteractiveTrigger> targetActive);

  void lateFrame() override;

 private:
  void spreadPrompts();
  bool isInReach(const InteractiveTrigger& trigger, bool rides) const;

  Ref<Object> currentTrigger_;  // used last
  float scaneDelay_ = 0;
};
