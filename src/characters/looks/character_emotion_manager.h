#pragma once
#include <vector>

#include "engine/drawing/sprite.h"

// The picture of a mood over somebody's head, mirrored with its owner.
class CharacterEmotion : public Component {
 public:
  int Index = 0;
  std::vector<Picture> EmotionTextures;
  Ref<Sprite> Renderer;
  Ref<Object> Owner;
  Vec3 Offset;

  void frame() override;
  void lateFrame() override;
};

// Shows over somebody's head how it feels: 0 sad, 2 startled, 3 glad.
class CharacterEmotionManager : public Component {
 public:
  Ref<Object> EmotionsObject;  // the template

  void AddEmotion(Ref<Object> parent, Vec3 offset, int index, float duration);
};
