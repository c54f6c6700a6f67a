#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/objects/component.h"

// Moves the parts of a figure. data/animations/NAME.json holds its clips (parts that move, turn, scale and change their
// picture, and methods to call at a moment) and its states with the transitions between them. What a file doesn't know is
// ignored here, so every figure can be sent every parameter.
class Animator : public Component {
 public:
  std::string Machine;  // the file
  float Speed = 1;

  void SetFloat(std::string_view name, float value);
  void SetInt(std::string_view name, int value);
  void SetBool(std::string_view name, bool value);
  void SetTrigger(std::string_view name);  // stays set until a transition takes it or it is reset
  void ResetTrigger(std::string_view name);
  float GetFloat(std::string_view name) const;
  int GetInt(std::string_view name) const;
  bool GetBool(std::string_view name) const;

  void Play(std::string_view state, float at = 0);  // at: share of the clip
  void Restart();                                   // the present state from its beginning
  const std::string& State() const;
  const std::string& StateTag() const;  // "action", "pick", ...
  const std::string& ClipName() const;
  float StateTime() const;  // in lengths of the clip: 1.5 = in the middle of the second round
  bool IsInTransition() const;
  float ClipLength(std::string_view clip) const;

  void created() override;
  void enabled() override;
  void frame() override;

 private:
  struct Play_;
  std::shared_ptr<Play_> play_;
};
