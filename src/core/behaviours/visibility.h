#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Image;
class Sprite;

// Small things that tie what is shown, and how clearly, to something else.

// What opens a page of whoever publishes the game: away while the settings name none. In a list, what follows moves up.
class OnlyWithSetting : public Component {
 public:
  std::string Setting;
  float Room = 0;  // so much
  void created() override;
};

// Hides its pairs while any of the targets is shown.
class DisabledPair : public Component {
 public:
  std::vector<Ref<Object>> Targets, Pairs;
  bool Active = true;
  void frame() override;
};

class KeepSameVisible : public Component {
 public:
  Ref<Object> Peer1, Peer2;  // the second does as the first
  void frame() override;
};

// A puff where something comes into view, or has left it.
class BecomeVisibleFX : public Component {
 public:
  Ref<Object> Point;
  bool Visible = false, Disable = false;
  void seen() override;
  void unseen() override { spawning_ = true; }
  void frame() override;
  void appQuitting() override { spawning_ = false; }

 private:
  bool spawning_ = false;
};

// A sprite that fades in when the watched object appears, and out when it goes.
class EnableFader : public Component {
 public:
  Ref<Object> ObjectChecker;
  Ref<Sprite> SpriteRender;
  float Speed = 0.01f;  // share of the way a frame
  void lateFrame() override;

 private:
  bool fadeIn_ = false;
};

// Fades faster and faster.
class FadeIcon : public Component {
 public:
  Ref<Image> Icon;
  float Speed = 0.5f, StartAlpha = 0, EndAlpha = 1;
  void enabled() override;
  void frame() override;

 private:
  float time_ = 0, speedAdd_ = 0;
};
