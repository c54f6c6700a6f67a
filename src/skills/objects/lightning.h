#pragma once
#include "engine/base/color.h"
#include "engine/pictures/picture.h"
#include "skills/objects/skill_base.h"

class LineDrawing;
class Thunder;

// Lightning on the nearest enemy in front, who is stunned; without one it strikes the ground ahead.
class SkillThunder : public SkillBase {
 public:
  Ref<Object> LightingObj, StunnerObj;

  void started() override;

 private:
  void strike(Object& target);
};

// Throws bolts at the nearest enemy, several times a second, for as long as the buff lasts that carries it.
class Striker : public Component {
 public:
  Ref<Thunder> Lightning;
  float SpawnRate = 0.3f;
  int MinLightningCount = 0, MaxLightningCount = 5;
  Ref<Object> Target;

  // --- handed to the bolts
  bool SnapEndToTarget = false;
  float Splash = 0.5f, Size = 0.5f, ShockRate = 0.05f;
  int SegmentCount = 10;
  Color StartColor, EndColor;

  void Setup(const SkilledValuesData& valueData) { skillValueData = valueData; }
  void lateFrame() override;

 private:
  void throwBolt();

  std::optional<SkilledValuesData> skillValueData;
  float timeTmp = 0, timeFindTargetTmp = 0;  // since the last burst, and until the next look for a target
};

// One flickering bolt from a striker to its target.
class Thunder : public Component {
 public:
  Ref<Object> Shooter, Target;
  Ref<LineDrawing> FX;
  std::vector<Picture> Mats;       // one by chance for the line
  float Size = 0.5f, Splash = 10;  // how far its points jump
  int SegmentCount = 10;
  float LifeTime = 0.5f, ShockRate = 0.3f;  // it is drawn anew every so many seconds
  bool SnapToTarget = false;
  Color StartColor, EndColor;
  std::vector<Sound> SFXs;
  Ref<SoundSource> Audio;

  void ApplyStriker(Ref<Striker> striker);
  void DrawThunder(Vec3 start, Vec3 end);

  void enabled() override;
  void lateFrame() override;

 private:
  Vec3 spark() const;

  float timeTmp = 0;  // since it was drawn
};
