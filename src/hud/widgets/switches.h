#pragma once
#include <string>
#include <vector>

#include "engine/sound/sound.h"
#include "engine/ui/ui_rect.h"

class CreatePointLight;
class Sprite;

// Small things that show and hide parts of the screen.

// Switches a sprite and its light a while after they were shown.
class RenderingDelay : public Component {
 public:
  Ref<CreatePointLight> PointLightCreator;
  Ref<Sprite> RenderObject;
  float Delay = 1;
  bool Enable = true;

  void enabled() override;
  void frame() override;

 private:
  void set(bool on);
  float timeTmp_ = 0;
};

// Shows some things while none of some others is there.
class InvertSee : public Component {
 public:
  std::vector<Ref<Object>> WatchObject, DependObject;
  void frame() override;
};

// The second is shown while the first is not; or, without Enable, while it is.
class PairEnabled : public Component {
 public:
  bool Enable = true;
  Ref<Object> Object1, Object2;
  void frame() override;
};

// Tells who presses the control on its object why that is off.
class WhyOff : public Component {
 public:
  std::string Text, TextENG;
  void pointerClicked(const PointerPress&) override;
};

// Takes the hints at the main buttons away once one of the lists or the settings is opened.
class SeeController : public Component {
 public:
  Ref<UiRect> BTRelation, BTQuest, BTInventory, BTCraft, T_relation, T_quest, T_inventory, T_craft;
  void frame() override;
};

// Is seen for so many seconds in all.
class ShowDuraion : public Component {
 public:
  float Duration = 10;
  void frame() override;

 private:
  float timeTmp_ = 0;
};

// The sounds of a panel that opens and closes.
class OpenDialoger : public Component {
 public:
  Ref<Object> DialogPanel;
  Sound OpenSound, CloseSound;
  void frame() override;

 private:
  bool openned_ = false;
};

// --- what differs between phones and desktops

class MobileDisable : public Component {
 public:
  void frame() override { object().Destroy(); }
};

// With Destroy, only the controllers stay of what lies below it.
class MobilePlantformModule : public Component {
 public:
  Ref<::Object> Object;
  bool MobileEnable = true, Destroy = false;
  void frame() override;
};

class PCDisable : public Component {
 public:
  std::string OnPlayerName;
  bool OnEditor = false, DestroyDisable = true;
  bool stillWork = false;  // the player bears that name
  void lateFrame() override;
};

class ShowWhenStoreReady : public Component {
 public:
  bool IsActive = true;
  std::vector<Ref<Object>> Targets;
};
