#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"

class PlayerAppearance;
class PlayerCharacter;

// Moves the mouth of whoever speaks.
class Mouth : public Component {
 public:
  std::vector<Picture> MouthAnimations;
  Picture StopMouth;
  Ref<Sprite> Renderer, MouthEmpty;
  bool Speak = false;

  void StartSpeaking(float time);
  void StopSpeaking();
  void frame() override;

 private:
  float frameCooldownTmp = 0, speakTimeTmp = 0, speakTime = 0;
};

// Moves the chin of the player who eats.
class Chewing : public Component {
 public:
  Ref<PlayerCharacter> Player;
  Ref<PlayerAppearance> Appearance;
  std::vector<Ref<Object>> Chins;
  std::vector<std::string> HideItemKey;  // worn, these hide the chin
  float ChewCooldown = 0.1f, ChewDivide = 70;
  bool IsCanChewing = false;
  Ref<Sprite> Face;
  Picture FaceChew, FaceChewDark;
  std::vector<int> DarkFace;  // faces that chew with the dark one

  void MouthChewing(float time);
  void started() override;
  void frame() override;

 private:
  void moveChins();

  Picture FaceNormal;
  float chewTime = 0, chewingTime = 0;
  std::vector<Vec3> scaleTmp, scaleGo;
  bool isShowChin = false;
};
