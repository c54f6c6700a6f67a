#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/motion.h"

// "Speed > 0.1", "ActionType = 7|8", "Fly", "!Fly"
struct AnimatorTest {
  enum class Sign { Is, IsNot, Equal, Above, Below };
  int parameter = -1;
  Sign sign = Sign::Is;
  std::vector<float> values;
};

// data/animations/player.json explains the words.
struct AnimatorState {
  std::string name, motion, on, tag, next;
  std::vector<std::string> when, until;
  std::map<std::string, std::string> calls;
  float blend = 0.1f, speed = 1;
  float lasts = 0.3f;  // seconds, where the movement is a held pose
  int rounds = 1;
  bool stays = false, yields = false, ends = false;

  std::vector<AnimatorTest> needs, stops;
  int trigger = -1;
};

class AnimatorMachine {
 public:
  static const AnimatorMachine* Load(const std::string& name);  // none, and a line in the log, when there is none

  std::vector<AnimatorState> states;
  std::map<std::string, MotionData> motions;
  MotionSet moves;
  std::vector<std::string> parameters;
  std::vector<int> goneTriggers;  // by parameter: the trigger "!Name" that fires when it becomes false, -1: none

  int Parameter(std::string_view name) const;  // -1: this machine doesn't know it
  const AnimatorState* Find(std::string_view state) const;

 private:
  void prepare(const std::string& file);
  int parameter(const std::string& name);
  std::vector<AnimatorTest> tests(const std::vector<std::string>& texts, const std::string& file);
};
