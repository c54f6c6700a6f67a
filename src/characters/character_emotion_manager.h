#pragma once
#include "engine/objects/component.h"

// Shows over somebody's head how it feels: 0 sad, 2 startled, 3 glad.
class CharacterEmotionManager : public Component {
 public:
  Ref<Object> EmotionsObject;  // the template

  void AddEmotion(Ref<Object> parent, Vec3 offset, int index, float duration);
};
