#pragma once
#include <string>

#include "engine/objects/component.h"

class BoxCollider;
class NPCCharacter;
class PlaySoundOnStart;
class PlayerSpawner;

// A door that sends the player on by a mere touch.
class Teleporter : public Component {
 public:
  Ref<PlayerSpawner> spawner;  // without one it leads nowhere
  std::string EnterScene;
  float TimeTravel = 60;  // game seconds

  void Warp(const std::string& sceneKey);
  void ApplyKey(const std::string& key);

  void touchBegan(const Touch& touch) override;
};

// The way into a ring: it closes behind whoever enters, and wakes the fighter inside.
class OnlyEnter : public Component {
 public:
  Ref<BoxCollider> Collider;  // bars the way back
  Ref<PlaySoundOnStart> SoundFX;
  Ref<NPCCharacter> Boxer;
  float OutFace = 1;  // 1: in to the right, -1: to the left
  float PushSpeed = 1;
  bool Entered = false;
  int playCount = 0;
  Vec3 enterPoint;

  void started() override;
  void touchBegan(const Touch& touch) override;
  void touchEnded(const Touch& touch) override;
};

// Puts a bike that is ridden into it back to where it came from.
class WarpBack : public Component {
 public:
  Ref<Object> BackPoint;
  void touchBegan(const Touch& touch) override;
};
