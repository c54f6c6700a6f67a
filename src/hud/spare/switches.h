#pragma once
#include <string>
#include <vector>

#include "engine/ui/ui_rect.h"

class CreatePointLight;
class Sprite;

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
