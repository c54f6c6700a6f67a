#pragma once
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class DamageHUD;
class DamageManager;
class TextFader;
class WorldText;

// A word or a number that rises into the air, slows down and is gone.
class FXTextUp : public Component {
 public:
  Ref<WorldText> TextMeshObj;
  Ref<Object> Fx;                    // a sparkle behind it
  std::vector<float> ScaleCurve{1};  // its size until half its life is over, at equal distances
  bool ScaledCurve = true;
  float LifeTime = 3;
  float FontSize = 7;  // 10 is most of a unit of the world
  float SpeedXRandom = 3, SpeedY = 0, Gravity = 9;
  Ref<TextFader> Fader;
  Ref<Object> ParrentObject;  // it rides on this...
  Vec3 Offset;                // ... here

  void Pop(std::string_view text, float speedY, Color color, bool Xpos = true);
  void UpdateText(std::string_view text, float lifeTime);
  void created() override;
  void frame() override;

 private:
  float scaleNow() const;

  float speedX = 0, timeCount = 0;
  Vec3 scaleTmp{1, 1, 1};
};

// An icon that floats over somebody and stays upright.
class EmotionHUD : public Component {
 public:
  Ref<Object> Owner;
  Vec3 Offset;
  void OnActivated() { object().Destroy(); }
  void lateFrame() override;
};

// Puts into the world what the game has to say about somebody there: numbers of hits, short words, moods, health bars.
class EmotionManager : public Component {
 public:
  Ref<Object> DamageHud;              // all of these are templates
  std::vector<Ref<Object>> Emotions;  // found by name: "Hungry", "Water", ...
  Ref<Object> DamageText, CriDamageText, CreatureCriDamageText, PopUpText, PopUpTextNOL, MissText;
  std::vector<Ref<Object>> BloodEffects;
  float BloodDuration = 1, TimeShowNumFX = 1.1f;

  Ref<Object> SpawnEmotion(std::string_view emoname, Ref<Object> parent, Vec3 offset, bool isstatic);
  Ref<Object> SpawnEmotion(std::string_view emoname, Ref<Object> parent, Vec3 offset, float lifetime, bool isstatic);
  // Keeps one icon in the caller's slot while `isExist` holds.
  void Emotioning(std::string_view emoname, Ref<Object>& receiver, bool isExist, Ref<Object> parent, Vec3 offset,
                  bool isstatic);

  void SpawnMissText(std::string_view text, Vec3 position);
  void SpawnDamageText(std::string_view text, Vec3 position, Ref<Object> from, Color textColor, Color bloodColor,
                       int bloodType, bool hasBlood = true);
  void SpawnCriticalDamageText(std::string_view text, Vec3 position, int level, Color bloodColor, int bloodType,
                               bool hasBlood = true);
  void SpawnCreatureCriticalDamageText(std::string_view text, Vec3 position, int level, Color bloodColor, int bloodType,
                                       bool hasBlood = true);
  void SpawnPopUpText(std::string_view text, Vec3 position, Color textColor, bool showFx, bool outLine, float fontSize,
                      float rotation = 10, float speedY = 0.5f) {
    SpawnPopUpTextFXTextUp(text, position, textColor, showFx, outLine, fontSize, rotation, speedY);
  }
  Ref<FXTextUp> SpawnPopUpTextFXTextUp(std::string_view text, Vec3 position, Color textColor, bool showFx, bool outLine,
                                       float fontSize, float rotation = 10, float speedY = 0.5f);
  Ref<DamageHUD> SetupDamageHUD(Ref<DamageManager> owner);

 private:
  Ref<FXTextUp> throwUp(const Ref<Object>& form, std::string_view text, Vec3 position, Color color, float fontSize);
  void splash(Vec3 position, Color bloodColor, int bloodType, bool hasBlood);
};
