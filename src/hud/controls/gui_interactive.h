#pragma once
#include <cmath>
#include <string>

#include "engine/drawing/shapes.h"
#include "items/definitions/item_types.h"

class GUIInteractiveManager;
class GUIScaler;
class InteractiveTrigger;
class ItemData;
class ScaleFit;

// The prompt over one thing that can be used now. It follows the thing, spells out its name, and goes by itself as soon
// as the thing can't be used any more. A tap on it uses the thing.
class GUIInteractive : public Component {
 public:
  Ref<InteractiveTrigger> Trigger;  // of the thing; it tells how the prompt looks and sounds
  Ref<GUIInteractiveManager> InteractiveManager;
  std::string TextShow;
  Ref<WorldText> NameText, HeaderText;  // beside it, and where a thing wants only its headline
  Ref<WorldText> NeedText;              // lent to the thing: what it still lacks
  Ref<WorldText> KeyText;
  std::string Key;  // that would use the thing in this frame
  Ref<ScaleFit> IconRender;
  Ref<Object> Plate;  // as large as the icon asks for
  Ref<GUIScaler> GUIScaling;
  Ref<SortingGroup> Sorter;
  float IconSize = 0.5f;
  Ref<ItemData> NeedHas;       // it stays while the player has one...
  ItemStack ItemRequestCarry;  // ... and holds this...
  bool RequestEmpty = false;   // ... and that isn't full
  std::string MyUID;

  void ApplyTrigger(Ref<InteractiveTrigger> trigger);
  void Select();
  void MoveAside();  // to where its thing's signs stand
  bool IsHarvest() const;
  bool IsWalking() const { return std::abs(place(0) - seenAt_) > 0.001f; }
  float WayBeside(const GUIInteractive& other, float side) const;
  bool WouldTouch(const GUIInteractive& other, float aside) const;
  void SetSelected();
  void RestoreSelected();

  void enabled() override;
  void frame() override;
  void lateFrame() override;

 private:
  bool isMeant() const;
  Routine selecting();
  void use();
  void showLabel();
  void measure();
  float place(float aside) const;
  void follow();
  void fitIcon();
  bool isOver() const;
  bool isHeldWrong() const;
  bool isOutOfReach() const;

  float seconds_ = 0;  // since it came
  float width_ = 0;    // with its whole name
  float shift_ = 0;    // to one side, for its neighbours
  float seenAt_ = 0;   // where the thing was in the last frame
  Running selecting_;
};

// Gives its object the size that the player has chosen for the interface.
class GUIScaler : public Component {
 public:
  float MyScale = 1, ScalePress = 1;
  bool Enabled = true;

  void Pressing(float scalePress) { ScalePress = scalePress; }

  void enabled() override { lateFrame(); }
  void lateFrame() override;
};

// Answers a finger on something in the world: it swells at the first touch, and is pressed in from then on.
class PressEffect : public Component {
 public:
  int Layer = 5;  // of what can be pressed
  float ScaleHover = 1.3f, PressScale = 0.9f;
  bool HowerTop = false;   // touched, it comes to the very front
  Ref<Object> HeaderText;  // hidden while it is pressed

  void enabled() override;
  void started() override;
  void frame() override;

 private:
  Ref<Object> pressedAt(Vec2 screen) const;

  Vec3 scaleTmp_{1, 1, 1};
  bool clicked_ = false;
};
