#pragma once
#include <string>
#include <string_view>

#include "engine/ui/graphics.h"

class ToolTips;

// The one box of short explanations. It waits a moment before it shows, then follows the pointer.
class GUIToolTip : public Component {
 public:
  Ref<UiRect> BGRect;
  Ref<Label> ToolTipsText;
  float TimeShow = 1;
  bool IsShow = false;
  Ref<ToolTips> CurrentTooltips;  // what it explains

  void SetText(std::string_view text);
  void SetText(Ref<ToolTips> tooltip, std::string_view text, float x, float y);
  void SkipWait() { timeShowTmp_ = TimeShow; }
  void ResetShow();
  void DisableToolTip();

  void started() override;
  void lateFrame() override;

 private:
  void showOrWait();
  void place();

  float timeShowTmp_ = 0;
  Vec2 about_;  // where the pointer last was on what is explained
};

// An element that has something to explain: hold the pointer or a finger on it.
class ToolTips : public Component {
 public:
  std::string Text, TextENG;
  bool AnswersTaps = false;  // on what is no button: a tap shows the text for a while

  void pointerEntered() override;
  void pointerLeft() override;
  void pointerClicked(const PointerPress& press) override;

 private:
  void show(Vec2 at);
  void hide();

  Running answering_;
};

// Grows a little under the pointer.
class OnHover : public Component {
 public:
  void started() override { scaleTmp_ = object().Scale(); }
  void frame() override;
  void pointerEntered() override;
  void pointerLeft() override { hover_ = false; }

 private:
  Vec3 scaleTmp_{1, 1, 1};
  bool hover_ = false;
};
