#pragma once
#include "skills/objects/skill_base.h"

class ItemData;

// Takes the player to the secret field.
class SkillMyField : public SkillBase {
 public:
  std::string EnterScene, EnterSceneKey;
  float TimeTravel = 0;  // game seconds

  void started() override;

 private:
  Routine travel();
};

// In that field: each level of a skill after the first takes one more bush away from the herbs.
class BerbFieldConfig : public Component {
 public:
  std::string Key;
  std::vector<Ref<Object>> Berbs;
  int Level = 0;

  void enabled() override { dress(); }
  void frame() override;

 private:
  void dress();

  int lastLevel = -1;
};

// Scatters some things when it appears.
class DropOnStart : public Component {
 public:
  std::vector<Ref<ItemData>> Items;  // one by chance for each
  int DropNum = 3;
  Vec3 Force;  // the whole width of the scatter, and its greatest height
  Vec3 Offset;
  float ItemLifeTime = 3;
  bool ToPlayer = false, IsDrop = true;

  void started() override;
};
