#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/ui/graphics.h"
#include "hud/widgets/typewriter.h"

class Sprite;

// A picture that goes with the pointer.
class InGameCursor : public Component {
 public:
  Vec3 Offset;

  void enabled() override;
  void lateFrame() override;
};

// Tells the log what a click meets in the world.
class MouseTest : public Component {
 public:
  void frame() override;
};

// One letter drawn as a picture.
struct FontSprite {
  std::string Font;
  Picture Image;
  float LeftSpace = 0, RightSpace = 0;
};

// A table of letters that are pictures.
class FontFXRenderer : public Component {
 public:
  std::vector<FontSprite> FontS;
  std::vector<Ref<Sprite>> FontsPlate;
  std::string Text;

  const FontSprite* GetFont(std::string_view text) const;
};

// Marks the object that holds the calendar.
class CalendarSystem : public Component {};

// A picture that takes on another colour, as fast as a curve of its age says.
class ImageTimeLerpFade : public Component {
 public:
  float Delay = 0.5f;  // a factor of the speed
  Color StartColor, EndColor;
  Ref<Image> Img;
  std::vector<float> Curve{1};  // at each full second; the last holds on

  void created() override;
  void lateFrame() override;

 private:
  float time_ = 0;
};

// A text that types itself, with clicks, whenever it is shown.
class RunText : public Component {
 public:
  std::string TargetText;
  float Speed = 0.2f;   // seconds a letter
  Ref<Label> TextShow;  // none: that of its own object
  bool finished = false;

  void enabled() override;
  void lateFrame() override;

 private:
  Typewriter typewriter_;
};

// One page of a tutorial.
class PageTutorial : public Component {
 public:
  Ref<RunText> TutorialText;
  Ref<Image> Picture;

  void Skip() {}
};
