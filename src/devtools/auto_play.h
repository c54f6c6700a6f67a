#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Label;
class NPCCharacter;
class PlayerCharacter;
class PlayerInputController;

// The game plays itself, for long runs that nobody watches: it hunts the nearest enemy, wanders where there is none,
// goes on from place to place, and now and then opens a screen or answers somebody. It leaves the player immortal, so
// give it a save of its own.
class AutoPlay : public Component {
 public:
  bool IsPlaying = false;
  Ref<Object> AutoPlayIcon;
  Ref<Label> TimeText, KillCountText;
  std::vector<std::string> PreventScene;  // where it never goes
  std::vector<std::string> NeedToKills;   // whom it hunts first
  int32_t KillsCount = 0;
  Ref<NPCCharacter> ChoosedEnemy;

  void StartPlay();
  void ResetTime() { autoPlayTime = 0; }
  void StarterKit();
  void seeInventoryItems() { Run(sawItems()); }
  void PushBack();

  void created() override;
  void frame() override;
  void lateFrame() override;

 private:
  using People = std::vector<Ref<NPCCharacter>>;

  void basicControl();
  void chooseEnemy(Vec3 from, const People& npcs);
  void walkAndFight(PlayerCharacter& player);
  void wander();
  void leaveWhenDone(const People& npcs);
  void teleporting(bool direct);
  std::string nextScene();
  bool isListed(std::string_view key) const;
  Ref<NPCCharacter> getTargetByList(Vec3 point, const People& enemies) const;
  bool isInTargetList(const People& npcs) const;
  bool choosedKillCheck() const;
  bool isCanGo(std::string_view scene) const;
  void openThings();
  void answerSomething();
  void openSomething();
  Routine sawItems();
  static Routine upStateDelay();

  Ref<PlayerInputController> controller;
  float dir = 1;
  bool isOpenthing = false;
  float timeActivateThing = 0, durationLooks = 2, openDelay = 0, cooldownWarp = 0, moveTime = 0, moveTimeMax = 3;
  double autoPlayTime = 0;
  size_t indexSceneToGo = 0;
  std::string mustKillKey;
  int32_t killCountNeed = 3;
};

// On the player: turns the automatic one around at the end of a place.
class PlayerHitBlockBack : public Component {
 public:
  void touchBegan(const Touch& touch) override;
};
