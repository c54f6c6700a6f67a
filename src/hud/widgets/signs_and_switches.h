#pragma once
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/ui/graphics.h"

class NPCQuestList;

// The sign over somebody who is about to ask the player something: its pictures count down.
class WaitingAsk : public Component {
 public:
  Ref<NPCQuestList> MyQuest;
  std::vector<Picture> ProcessImg;
  Ref<Sprite> MyRenderer;

  void SetEnabled(bool ena);

  void lateFrame() override;

 private:
  void show(int index);

  bool isEnabled_ = true;
};

// Makes room while something else is shown.
class PositionIfDisable : public Component {
 public:
  Vec2 PositionDisable, PositionEnable;
  Ref<UiRect> Target, Self;
  Ref<UiRect> Above;  // PositionEnable leads from the lower left corner of this one, wherever that is

  void frame() override;
};

// A thing in the world that opens a panel when it is touched: MethodName is an operation of the HUD.
class UIEventTrigger : public Component {
 public:
  std::string MethodName;

  void Select();
};

// Throbs.
class UISplingFX : public Component {
 public:
  Ref<UiRect> Rect;
  float SpeedUp = 10, SpeedDown = 20, Min = 0.5f, Max = 1;

  void started() override;
  void frame() override;

 private:
  float size_ = 1;
  Vec2 baseSize_;
  bool up_ = false;
};

// What a row of a list tells those who go through it by keys.
class VisibleChecker : public Component {
 public:
  bool IsVisible = false;
  Ref<UiRect> VisibleObject, CanvasInside;
  float SeeYOffset = 0;

  bool Check();  // sets IsVisible: the row lies within the view of its list
  void RestoreOffsetToStart() { SeeYOffset = seeOffsetTmp_; }

  void created() override { seeOffsetTmp_ = SeeYOffset; }

 private:
  float seeOffsetTmp_ = 0;
};
