#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class NPCCharacter;

// Gives the last boss the form that the story has come to: the second once Dan is beaten, the final one with a quest.
class LastBossManager : public Component {
 public:
  Ref<NPCCharacter> MainBoss;
  Ref<Object> FinalBoss, NextFormBoss;  // templates
  std::string CompletedQuest;
  Vec3 FXOffset{0, 3, 0};
  Ref<Object> FX;
  std::vector<Sound> FinalFormSound;

  void ComputeForm();  // looks at the quest again, half a second from now
  static Ref<NPCCharacter> getMainBoss();
  void playSoundFinalForm(Vec3 position) const;

  void started() override;
  void frame() override;

 private:
  Routine arriving();
  bool isFinalFormDue() const;
  void takeFormOfStory();
  void activeQuest();
  void turnInto(const Ref<Object>& form);

  bool setted = false;
  int counter = 0;  // frames
};
