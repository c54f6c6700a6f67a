#pragma once
#include "engine/objects/component.h"

// The objectives of the followed quest, at the edge of the screen.
class QuestNotification : public Component {
 public:
  void Clear();
};
