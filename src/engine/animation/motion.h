#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/vec.h"
#include "engine/data/value.h"

inline constexpr float kDrawnUnit = 0.01f;  // of a drawing, in the world

// One key pose as data writes it (data/figures/person.json explains the words). Parts that aren't named are at rest.
struct KeyPose {
  float ms = 0;
  std::string mark;
  Vec2 root, size{1, 1};
  std::map<std::string, float> turn, fade;  // fade: opacity
  std::map<std::string, Vec2> move, scale;
  std::map<std::string, std::string> picture;
  std::string eyes, mouth, face;
  std::vector<std::string> hide;
};
struct MotionData {
  float ms = 0, stride = 0, breath = 0;
  bool loop = false;
  std::vector<std::string> off;
  std::vector<KeyPose> frames;
};

// A number that motions change. The part "" is the whole body.
struct Channel {
  enum class Kind { Turn, MoveX, MoveY, ScaleX, ScaleY, Fade };
  std::string part;
  Kind kind = Kind::Turn;
  bool operator==(const Channel&) const = default;
};

// A movement ready to be played: smooth curves through its key poses.
struct Motion {
  std::string name;
  float length = 0, stride = 0;  // 0: held for as long as one likes; way of one round
  bool loops = false;
  std::vector<std::string> off;
  std::vector<KeyPose> keys;          // for what changes at once: faces, pictures, marks
  std::vector<float> starts;          // of each key, in seconds
  std::vector<float> values, slopes;  // of key 0, key 1, ..., each with all channels of the set

  int KeyAt(float time) const;
};

// The movements of one kind of body. They share their channels, so that any two can be blended. Lengths are in units of
// the world, y up, and turns counter-clockwise, as everywhere in the engine.
class MotionSet {
 public:
  // share: what a part that follows others takes of their turns.
  using Followers = std::map<std::string, std::map<std::string, float>>;
  void Build(const std::map<std::string, MotionData>& motions, const Followers& followers = {});

  const std::vector<Channel>& Channels() const { return channels_; }
  const Motion* Find(std::string_view name) const;
  const std::vector<Motion>& All() const { return motions_; }
  void Sample(const Motion& motion, float time, std::vector<float>& values) const;

 private:
  int channel(const std::string& part, Channel::Kind kind);
  void compile(Motion& motion, const Followers& followers) const;

  std::vector<Channel> channels_;
  std::vector<Motion> motions_;
};
