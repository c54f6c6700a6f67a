#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "npcs/character/chat_box.h"

class InteractiveTrigger;
class ItemData;

// The ramp where fruit is sold: all of what its prompt asks for, but for the palm fruit that quests still need.
class DropLane : public Component {
 public:
  float SellPriceRate = 1;
  std::vector<Sound> SellSound;

  void Drop();
  void started() override;

 private:
  int sell(const Ref<ItemData>& item, int count) const;  // for how much

  Ref<InteractiveTrigger> trigger;
};

// A landing where the player and those who came along float a kratong.
class FloatKratong : public Component {
 public:
  std::vector<Sound> FloatSound;
  Ref<ItemData> Kratong;
  Ref<Object> Floating;          // template of what then drifts away...
  Ref<Object> Water;             // ... from here
  std::vector<ChatText> Wishes;  // it carries one of them

  void Float();

 private:
  void setAfloat();
};
