#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Image;
class Sprite;

// While any of SeeObjects is hidden, FollowObjects are hidden (Hide) or shown (not Hide).
class EnableChecker : public Component {
 public:
  std::vector<Ref<Object>> SeeObjects, FollowObjects;
  bool Hide = true;
  void lateFrame() override;
};

// There only for a player of one name.
class EnabledByName : public Component {
 public:
  Ref<Object> Target;
  bool Enabled = true;
  std::string Name;
  void frame() override;
};

// Each of PairObjects is shown with its partner, or all of them with any.
class EnablePair : public Component {
 public:
  std::vector<Ref<Object>> TargetObjects, PairObjects;
  Ref<Object> DisableTarget;  // with AnyVisible: must be shown as well
  bool AnyVisible = false;
  void lateFrame() override;
};

class KeepSameAlphaImage : public Component {
 public:
  Ref<Image> Target, Self;
  void frame() override;
};

// Away while the player looks at the equipment's preview.
class HideWhenPreview : public Component {
 public:
  Ref<Sprite> PreviewObject;
  void lateFrame() override;
};

class ShowOnUnderwater : public Component {
 public:
  std::vector<Ref<Object>> Objects;
  void frame() override;
};

// Keeps one child before all others, whatever is added.
class OnChildChanged : public Component {
 public:
  std::string AlwaysBottomName = "Black";
  Ref<Object> AlwaysButtomObject;
  void childrenChanged() override;
};

class Fadein : public Component {
 public:
  Ref<Image> Picture;
  float Speed = 0.3f, EndAlpha = 1;
  void enabled() override;
  void frame() override;

 private:
  float alpha_ = 1;
};

// A sprite whose clearness others ask for; it isn't drawn until they do.
class SpriteFader : public Component {
 public:
  Ref<Sprite> SpriteRender;
  float FadeLevel = 0, FadeTime = 3;
  float Fade() const { return fade_; }
  void Fade(float level) { fade_ = FadeLevel = level; }
  void Show(float show, bool blend);
  void Show(float show) { Show(show, true); }  // as animations and controls call it
  void created() override;
  void frame() override;

 private:
  float fade_ = 0, highest_ = 1;
};
