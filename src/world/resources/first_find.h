#pragma once
#include "engine/objects/component.h"
#include "engine/time/routine.h"

class ItemData;

// Something that lies here when a character comes for the first time, to be taken in passing. From then on the save
// tells what lies here, so it is only for places that keep their things.
class FirstFind : public Component {
 public:
  Ref<ItemData> Item;
  int Number = 1;

  void started() override;

 private:
  Routine offerAgain();
};
