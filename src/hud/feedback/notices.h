#pragma once
#include <string>
#include <string_view>

#include "engine/drawing/shapes.h"
#include "engine/sound/sound.h"
#include "engine/ui/controls.h"
#include "hud/widgets/typewriter.h"

class Animator;

// A tip that types itself and can be silenced for good, under a key of the save.
class PopupText : public Component {
 public:
  static constexpr float kUsualSize = 16;  // of the letters

  Ref<Label> TextContent, HeaderText;
  Ref<UiRect> ContentRect;  // as high as the text
  Ref<UiRect> BG;
  float TypeDelay = 0.3f;
  Ref<Toggle> ToggleSwitch;  // "don't show again"
  bool Always = false;       // can't be silenced

  void StartPop(std::string_view text, std::string_view header, float size, std::string_view key);
  void Close(bool sfx);
  void ToggleNotShowAnymore();
  static void setStretchAnchorToSide(UiRect& t, Vec2 stretch);

  void enabled() override;
  void frame() override;
  void disabled() override;

 private:
  std::string showKey_;
  int showed_ = 0;  // 1: never again
  Typewriter typewriter_;
};

// Shows a note to read. A golden part of it is the address of a page.
class NoteDialog : public Component {
 public:
  Ref<Label> NoteText;
  Ref<UiRect> Paper, Lines;  // as high as the text, as far as the screen allows
  Ref<Button> ButtonLink, Done;
  std::string URL;

  void ShowDialog(std::string_view text);
  void Close();
  void OpenLink();

  void enabled() override;

 private:
  void fitPaper();
  Routine findLink();
};

// A short text in a window.
class TextDialog : public Component {
 public:
  Ref<Label> Texts;

  void ShowText(std::string_view text);
  void Close();
};

// A warning across the screen that fades.
class WarningBadge : public Component {
 public:
  Ref<Image> Badge, Icon;
  Ref<Label> Texts;

  void ShowText(std::string_view text, float time);
  void Close() { showTimeTmp_ = 0; }

  void created() override;
  void lateFrame() override;

 private:
  float showTimeTmp_ = 0;
  Color colorBadegeStart_;
};

// The headline that flies in.
class BadgeShowing : public Component {
 public:
  Ref<Image> BG;
  Ref<Label> BadgeText;
  Ref<Animator> AnimationThis;
  Ref<SoundSource> AudioList;
  Sound SoundFx;

  void ShowText(std::string_view text);
};

// A warning in a bubble, somewhere in the world. It stays while the game is paused.
class MiniWarningObject : public Component {
 public:
  Ref<Sprite> BG;
  Ref<WorldText> ChatText;
  float Duration = 3;

  void ApplyText(std::string_view text, float duration);

  void frame() override;

 private:
  void keepInView();
  float timeTmp_ = 0;
};

// The banner of a new day.
class GUIBoardcast : public Component {
 public:
  Ref<Image> BG;
  Ref<Label> text;

  void ShowText(std::string_view texts, Color color, float time);

  void created() override;
  void frame() override;

 private:
  float alphatmp_ = 1, duration_ = 0;
  double timeTmp_ = 0;
};

// The sign that the game is busy (menus/start/preloader.cpp).
class PreloadGUI : public Component {
 public:
  Color PreloadColor;
  Ref<Image> MainPreloader;

  void enabled() override;
};
