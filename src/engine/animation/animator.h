#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

class AnimatorMachine;
class Figure;
struct AnimatorState;
struct AnimatorTest;
struct Motion;

// Plays the movements of the figure on this object or below it, or, without one, of the children that its own file
// names. data/animations/NAME.json holds its states: which movement belongs to what the game tells in parameters, and
// which methods of this object are called at its marked moments. What a file doesn't know is ignored, so every figure
// can be sent every parameter. Two more it measures itself, in units a second: "Pace" over the ground and "Rise"
// upwards.
class Animator : public Component {
 public:
  std::string Machine;  // the file
  float Speed = 1;

  void SetFloat(std::string_view name, float value);
  void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
  void SetBool(std::string_view name, bool value);
  void SetTrigger(std::string_view name);  // stays set until a state takes it or it is reset
  void ResetTrigger(std::string_view name);
  float GetFloat(std::string_view name) const;

  // A state or, when there is none of that name, a movement: once, or round and round, until another is asked for. at:
  // share of it.
  void Play(std::string_view state, float at = 0);
  void Restart();  // the present state from its beginning; an action is over
  const std::string& State() const;
  const std::string& StateTag() const;  // "action", "pick", ...
  const std::string& ClipName() const;
  float StateTime() const;      // in lengths of the clip: 1.5 = in the middle of the second round
  bool IsInTransition() const;  // into an action; walking after standing is none that anybody need wait for

  void created() override;
  void enabled() override;
  void frame() override;

 private:
  struct Parameter {
    float value = 0;
    bool fired = false;  // a trigger, or a bool that has just become true
  };
  struct Joint {  // a child that the machine's own movements change, as it is at rest
    Ref<Object> object;
    Vec3 at, scale;
    float turn = 0;
  };

  void load();
  int parameter(std::string_view name) const;  // -1: the machine doesn't know it
  bool holds(const AnimatorTest& test) const;
  bool holdAll(const std::vector<AnimatorTest>& tests) const;
  bool isStopped() const;
  bool takeTriggers();
  void chooseState();
  void begin(const AnimatorState* state, const Motion* motion, bool acting);
  void leave(const AnimatorState* next);
  const Motion* findMotion(const std::string& name) const;
  const std::string& seat() const;
  void advance(float seconds);
  void endRound();
  void callMarks(float from, float to);
  void call(const std::string& mark);
  void measurePace(float seconds);
  float rate() const;
  void pose();
  void moveJoints();
  void findJoints();
  void changePictures();

  const AnimatorMachine* machine_ = nullptr;
  std::string loaded_;
  Ref<Figure> figure_;
  std::vector<Parameter> parameters_;
  std::vector<Joint> joints_;

  const AnimatorState* state_ = nullptr;
  const Motion* motion_ = nullptr;
  bool acting_ = false, ended_ = false, asked_ = false;
  int rounds_ = 0;
  float time_ = 0, blend_ = 0, blendLeft_ = 0;
  std::vector<float> values_, from_;
  Vec2 last_;
  float pace_ = 0, rise_ = 0;
  mutable Ref<Object> mount_;
  mutable std::string seat_;
};
