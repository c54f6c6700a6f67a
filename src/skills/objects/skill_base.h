#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "skills/skill_data.h"

class CharacterSystem;
class ItemCollector;

// What every object has that a skill puts into the world: the values of the level that was used, its sounds, its age.
// One that hangs on a character also lets that character recover, once a second. A subclass does the skill's work when
// it starts, and removes the object when the work is done.
class SkillBase : public Component {
 public:
  bool ActiveFirst = true;                       // goes off at once, and not when it meets something
  std::optional<SkilledValuesData> SkillValues;  // handed over before it starts
  std::string SkillName, SkillKey;
  float LifeTime = 0;
  int Pose = 55;  // what the player's animator is told to do
  bool IsRageEyes = false;
  std::shared_ptr<ItemCollector> Collector;  // the player's stack of this skill
  int Team = 0;                              // of its user, who are spared
  std::vector<Ref<CharacterSystem>> NpcHitted;
  int HitCount = 0;
  float TimeTmp = 0;  // its age in game seconds, once Inz has run

  // --- one of each list by chance
  std::vector<Sound> SoundFX, SoundStartUsing, BoundSound;
  float SoundFXMult = 1, SoundUsingMult = 1, SoundBoundMult = 1;
  Ref<SoundSource> SourceAudio;  // without it they sound from the object's place
  float VolumeMult = 1;          // of that source

  void Inz();  // its life begins, as long as the level's duration
  void ApplyValues(const SkilledValuesData& value) { SkillValues = value; }
  const SkilledValuesData& Values() const;  // all 0 while it has none
  bool IsInTime() const { return TimeTmp < Values().SkilledDuration; }
  void BuffUpdate();

  void PlaySoundStartUsing();
  void PlaySoundFX();
  void PlayBoundSoundFX();
  void PlaySoundFXAtPlayer();

  void lateFrame() override { BuffUpdate(); }

 protected:
  // --- one that lasts
  void begin();
  bool liveOn();  // in every frame; false in its last one: then the object goes

  // --- one that does its work at once, and stays only to be seen: so many seconds, or the level's duration
  void beginOnce(float seconds);
  void beginOnce() { beginOnce(Values().SkilledDuration); }

  void gatherHit(float range);  // NpcHitted: those of other teams, one more than HitCount at most; all for 0

 private:
  void play(const std::vector<Sound>& clips, float volume, float sourceVolume);

  Ref<CharacterSystem> user;
  double buffTimeTmp = 0;
};

// Marks an object as a use of a skill that can't be used again while it lasts.
class MultipleSkill : public Component {
 public:
  std::string SkillKey;
};
