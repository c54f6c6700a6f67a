#pragma once
#include <string>

#include "world/interaction/interactive_trigger.h"

// Runs when its own object is tapped.
class InteractiveTriggerClick : public Component {
 public:
  InteractType Type = InteractType::CallSelf;
  std::string ActiveMethod = "Select";

  void DoActive(Ref<Object> player);
  void frame() override;

 private:
  double tappedAt_ = -1;
};

// Hands its object to the player.
class InteractiveObject : public Component {
 public:
  std::string ReceiverCallback = "ReceiveFood";
  void Active(Ref<Object> player);
};
