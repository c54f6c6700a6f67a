#pragma once
#include <string>

#include "engine/drawing/shapes.h"

class GUIInteractiveManager;
class GUIScaler;
class InteractiveTrigger;
class ItemData;
class ScaleFit;

// The prompt over one thing that can be used now. It follows the thing, spells out its name, and goes by itself as soon
// as the thing can't be used any more. A tap on it uses the thing.
class GUIInteractive : public Component {
 public:
  Ref<InteractiveTrigger> Trigger;
  Ref<GUIInteractiveManager> InteractiveManager;
  std::string TextShow;
  Ref<WorldText> NameText, HeaderText;  // beside it, and where a thing wants only its headline
  Ref<WorldText> NeedText;              // lent to the thing: what it still lacks
  Ref<ScaleFit> IconRender;
  Ref<GUIScaler> GUIScaling;
  Ref<SortingGroup> Sorter;
  Ref<ItemData> NeedHas;   // it stays while the player has one
  Ref<ItemData> NeedHeld;  // ... and holds this
  std::string MyUID;

  void ApplyTrigger(Ref<InteractiveTrigger> trigger);
  void Select();
  void SetSelected();
  void RestoreSelected();

  void enabled() override;
  void frame() override;
  void lateFrame() override;

 private:
  Routine selecting();
  void use();
  void spell();
  void showLabel();
  void follow();
  void fitIcon();
  bool isOver() const;
  bool isOutOfReach() const;

  std::string targetText_;
  size_t letters_ = 0;
  float timeDelay_ = 0;
  bool clicked_ = false;
  Running selecting_;
};

// Gives its object the size that the player has chosen for the interface.
class GUIScaler : public Component {
 public:
  float MyScale = 1, ScalePress = 1;

  void Pressing(float scalePress) { ScalePress = scalePress; }

  void enabled() override { lateFrame(); }
  void lateFrame() override;
};

// Shrinks something in the world while a finger is on it.
class PressEffect : public Component {
 public:
  float PressScale = 0.9f;
  Ref<Object> HeaderText;  // hidden meanwhile

  void enabled() override;
  void frame() override;

 private:
  void press(bool down);

  Vec3 scaleTmp_{1, 1, 1};
  bool clicked_ = false;
};
