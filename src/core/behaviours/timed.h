#pragma once
#include <vector>

#include "engine/objects/component.h"

// Small things that show, hide, blink or vanish after a time. Seconds stand still with the engine's clock unless told
// otherwise.

// Its objects (or all children) begin the other way round and take their state after a while.
class DelayEnable : public Component {
 public:
  float Delay = 1;
  bool Enable = true;
  std::vector<Ref<Object>> Objects;
  void started() override;
  void frame() override;

 private:
  void show(bool on);
  float timeCounter_ = 0;
};

// The same for one object, on the beat of whole seconds. Who comes from the last boss finds it as it was.
class DelayShow : public Component {
 public:
  Ref<Object> ObjectShow;
  float TimeCount = 0;
  bool Show = true;
  float DelayTime = 0;
  void started() override;
  void frame() override;

 private:
  double timeTmp_ = 0;
};

// Hides its own object after a while.
class DisableDelay : public Component {
 public:
  float TimeDelay = 0;
  void Restart();
  void frame() override;

 private:
  float timeCounter_ = 0;
};

// Shows a button some seconds after its screen opens.
class EnableDelay : public Component {
 public:
  bool Enabled = true;
  float Delay = 2;
  Ref<Object> ButtonGUI;
  void Refresh();
  void enabled() override;
  void frame() override;

 private:
  float timeTmp_ = 0;
};

// Removes its object after a while; it goes with a puff, also when it is merely switched off.
class DestroyDelay : public Component {
 public:
  float Time = 3;
  bool HasFX = true;
  Ref<Object> DestryFX;
  void started() override;
  void disabled() override;
};
