#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "skills/skill_data.h"

class Animator;
class NPCCharacter;
class Sprite;

// Small things that somebody does beside what the brain decides.

// A close friend who follows the player cheers the player up just by being near.
class NPCClosedHappyness : public Component {
 public:
  float HappynessMin = 0, HappynessMax = 0.1f;
  float HappyRate = 3;  // seconds
  float Distance = 2;
  std::string NPCKey;
  int LevelStart = 0;  // of the relationship

  void frame() override;

 private:
  float timeTmp = 0;  // since the last gift of happiness
};

// Fetches what lies about for the player.
class NPCPickItem : public Component {
 public:
  float PickingDistance = 3;

  void frame() override;
};

// Calls attention to itself every few seconds.
class NPCRed : public Component {
 public:
  float MaxWait = 10, MinWait = 3;

  void started() override;
  void frame() override;

 private:
  float delay = 5, maxWait = 10;
};

// Comes and goes in a warp effect.
class NPCWarpSpawn : public Component {
 public:
  Ref<NPCCharacter> NPC;

  void started() override;
  void enabled() override;
  void disabled() override { enabled(); }
};

// While it exists, the summoned fighters are quicker and stronger.
class NPCBuffOther : public Component {
 public:
  std::vector<std::string> NPCKeys;            // of these fighters
  std::optional<SkilledValuesData> SkillData;  // from the skill that made it

  void frame() override;
};

// No enemy any more once the event has happened.
class NPCBossKilledChanged : public Component {
 public:
  std::string EventTag = "BOSSKILLED", TagTo = "Human";

  void frame() override;
};

// A body: it lies down, and shows blood only to players who want it.
class NPCDead : public Component {
 public:
  std::vector<Ref<Object>> Bloods;
  Ref<Animator> animator;

  void HideWeapon() {}
  void ToIdle() {}
  void ToUsing() {}

  void enabled() override;
  void started() override;
};

// Goes up when it rains, in place of what the arm otherwise does. Nobody holds one in a water fight.
class Umbrella : public Component {
 public:
  Ref<NPCCharacter> NPC;
  Ref<Object> UmbrellaObj, PingFX;
  Ref<Sprite> UmbrellaObjSprite;
  std::vector<Picture> Sprites;              // one of them by chance
  Ref<Sprite> ArmPair, ArmRenderer;          // the free arm, and the one that holds it
  Ref<Sprite> ArmSongkranPair, ArmSongKran;  // the same with a bucket
  bool randomCamera = false;

  void enabled() override;
  void lateFrame() override;

 private:
  void matchBucketArms();
  void pingAtChange();
  void followWeather();

  std::optional<bool> wasOpen_;
};
