#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class GUIInteractive;

// Shows a prompt over whatever near the player can be used.
class GUIInteractiveManager : public Component {
 public:
  Ref<GUIInteractive> InteractiveInstance;  // template
  std::vector<Ref<GUIInteractive>> InteractiveGUISpawned;
  Vec3 PlayerPosition;
  float ScanDelay = 2;

  void ReloadAllTrigger();
  void ClearInteractiveGUI();
  void ClearPressObtion();
  void InteractiveCallback(Ref<Object> player, const std::string& callback);
  void OnSelectActive(Ref<Object> interactive);
};
