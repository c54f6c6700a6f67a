#pragma once
#include "engine/objects/component.h"

class FishingAreaActive;
class ValueBar;

// The panel of a fight with a fish: how far it has come, a button to pull and one to let go.
class GUIFishing : public Component {
 public:
  Ref<FishingAreaActive> Area;
  Ref<ValueBar> FightingBar;
  Ref<Object> ButtonHook, ButtonCancel;

  void Hook();
  void Cancel();

  void lateFrame() override;
};
