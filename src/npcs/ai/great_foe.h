#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "npcs/character/chat_box.h"

class GUIHPTarget;

// His bar is up, or his end is still being told, which waits for his last word.
bool IsGreatFoeAbout();

// Makes a fight with a boss a great one: while it lasts he has his own song, and a wide bar with his name at the top of
// the screen. His end is left to a Triumph.
class GreatFoe : public Component {
 public:
  int Song = -1;         // in the list of the BGMController; -1: the place's own
  Ref<Object> Bar, End;  // templates: the bar, and what remains to be celebrated
  ChatText LastWord;

  void OnDead();

  void frame() override;
  void disabled() override;

 private:
  bool fightsPlayer() const;
  void stopSong();

  Ref<GUIHPTarget> bar_;
  int songBefore_ = -1;
  float calm_ = 0;  // seconds since he last cared about the player
};

// The moment after a great foe has fallen: he says his last word, sparks fly, there is another song for a while, and
// the screen tells what was won.
class Triumph : public Component {
 public:
  int Song = -1;
  float SongTime = 14, SparksTime = 2.5f;
  int SparksAtOnce = 7;             // before they fly one by one
  float LastWordTime = 4.5f;        // at least
  std::vector<Ref<Object>> Sparks;  // templates
  std::vector<Sound> Cheers;
  Ref<Object> Banner;  // template
  std::string BubblePath = "NPCS/ChatBox";

  ChatText LastWord, Foe;
  Vec3 Mouth;  // from here
  float Experience = 0;
  int SongAfter = -1;

  void started() override;
  void frame() override;
  void disabled() override;

 private:
  Routine celebrating();
  void throwSparks();

  float sparkWait_ = 0, time_ = 0;
};
