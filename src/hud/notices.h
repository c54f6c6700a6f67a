#pragma once
#include <string>
#include <string_view>

#include "engine/base/color.h"
#include "engine/drawing/picture.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Animator;
class Image;
class ItemData;
class Label;
class Sprite;
class Toggle;
class UiRect;
class WorldText;

// The feed: short lines that tell what just happened.
class GUIActionTextManager : public Component {
 public:
  void AddActionText(std::string_view text, const Picture& icon, std::string_view stackid, float lifeTime,
                     bool permanent);
  void AddActionItemAddedTarget(Ref<ItemData> item, int num, Ref<Object> target, Vec3 offset, float lifeTime,
                                bool textAction = true);
  void ClearActionTexts();
};

// A tip that types itself and can be silenced for good.
class PopupText : public Component {
 public:
  bool Always = false;  // can't be silenced

  void StartPop(std::string_view text, std::string_view header, float size, std::string_view key);
  void Close(bool sfx);
};

// A warning across the screen that fades.
class WarningBadge : public Component {
 public:
  void ShowText(std::string_view text, float time);
  void Close();
};

// The headline that flies in.
class BadgeShowing : public Component {
 public:
  void ShowText(std::string_view text);
};

// A warning in a bubble, somewhere in the world.
class MiniWarningObject : public Component {
 public:
  void ApplyText(std::string_view text, float duration);
};

// The banner of a new day.
class GUIBoardcast : public Component {
 public:
  void ShowText(std::string_view texts, Color color, float time);
};

// The sign that the game is busy (menus/preloader.cpp).
class PreloadGUI : public Component {
 public:
  Color PreloadColor;
  Ref<Image> MainPreloader;

  void enabled() override;
};
