#pragma once
#include <string>
#include <vector>

#include "world/interaction/interactive_trigger.h"

// One of several things that can be done with somebody or something: talk, trade, give, cook, sleep.
struct InteractiveOption {
  bool Show = true;  // what its conditions said last
  InteractType Type = InteractType::CallSelf;
  Picture Icon;
  float IconSize = 1;
  bool HasSound = true;
  std::string MustCloseNPCKay;  // any text: somebody who buys vehicles must stand near
  float NPCDistance = 3;
  std::string Method;   // sent to the receiver, and remembered as an event flag
  std::string Tag;      // a further condition, of people only
  std::string Evented;  // a flag that the player must hold; with the tag "quest", a quest
  std::string Quested, NoQuest, NoEvented;
  int RelationLevelto = 0;
  int CompletedQuestCount = 0;  // so many of the person's quests open it, whatever its tag says
  Ref<Object> ActionTarget;     // else the object of the list
  Ref<ItemData> UsedItem;
  bool RemoveUsedItem = true;
  int UsedNum = 1;
  bool OneTime = false;  // afterwards the prompt stays away for a moment
  float PositionOffsetY = 1;

  bool IsAffordable() const;
  void Active() const;
};

// All that can be done with its object. A trigger that calls GetObjectOption opens the ring of what is possible now.
class InteractiveOptionsList : public Component {
 public:
  std::vector<InteractiveOption> Options;
  Vec3 FocusOffset{0, 0.5f, 0};  // where the camera looks
  float PositionOffsetY = 1;     // height of the ring's middle

  void GetObjectOption();
  void OnInactivated();
  void Add(InteractiveOption option);
  void ShowMethod(const std::string& method, bool show);  // every option that sends it

  void started() override;

 private:
  void adopt(InteractiveOption& option) const;
  void judge(InteractiveOption& option) const;
  bool hasDealerWithin(float distance) const;
};
