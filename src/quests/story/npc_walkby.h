#pragma once
#include <string>

#include "engine/objects/component.h"

class AIController;

// Somebody who only passes through: appears, walks to a thing of the scene, and is gone.
class NPCWalkby : public Component {
 public:
  std::string EndPoint;  // the name of EndObj
  Ref<Object> EndObj;
  Ref<AIController> Controller;

  void SetEndPass(const std::string& name);

  void enabled() override;
  void started() override;
  void frame() override;
};

// Marks what stands there only to be practised on.
class NPCDummy : public Component {};
