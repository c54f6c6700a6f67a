#include "engine/animation/motion.h"

#include <algorithm>

#include "engine/objects/component.h"

RECORD(KeyPose) { FIELDS(ms, mark, root, size, turn, fade, move, scale, picture, eyes, mouth, face, hide) }
RECORD(MotionData) { FIELDS(ms, stride, breath, loop, off, frames) }

int Motion::KeyAt(float time) const {
  auto next = std::ranges::upper_bound(starts, time);
  return std::max(0, static_cast<int>(next - starts.begin()) - 1);
}

int MotionSet::channel(const std::string& part, Channel::Kind kind) {
  Channel wanted{part, kind};
  auto found = std::ranges::find(channels_, wanted);
  if (found == channels_.end()) found = channels_.insert(channels_.end(), wanted);
  return static_cast<int>(found - channels_.begin());
}

static void addBreath(Motion& motion, float share) {
  constexpr float kBreathMs = 950;
  motion.loops = true;
  motion.keys[0].ms = kBreathMs;
  KeyPose full = motion.keys[0];
  full.size.y *= 1 + share;
  full.mark.clear();
  motion.keys.push_back(full);
}

void MotionSet::Build(const std::map<std::string, MotionData>& motions, const Followers& followers) {
  using Kind = Channel::Kind;
  for (Kind kind : {Kind::MoveX, Kind::MoveY, Kind::ScaleX, Kind::ScaleY}) channel("", kind);
  for (const auto& [part, leaders] : followers) channel(part, Kind::Turn);
  for (const auto& [name, data] : motions) {
    Motion& motion = motions_.emplace_back();
    motion.name = name;
    motion.loops = data.loop;
    motion.stride = data.stride;
    motion.off = data.off;
    motion.keys = data.frames;
    if (motion.keys.empty()) motion.keys.emplace_back();
    if (data.breath > 0) addBreath(motion, data.breath);
    for (KeyPose& key : motion.keys) {
      if (key.ms == 0) key.ms = data.ms;
      motion.starts.push_back(motion.length);
      motion.length += key.ms / 1000;
      for (const auto& [part, value] : key.turn) channel(part, Kind::Turn);
      for (const auto& [part, value] : key.fade) channel(part, Kind::Fade);
      for (const auto& [part, value] : key.move) channel(part, Kind::MoveX), channel(part, Kind::MoveY);
      for (const auto& [part, value] : key.scale) channel(part, Kind::ScaleX), channel(part, Kind::ScaleY);
    }
  }
  for (Motion& motion : motions_) compile(motion, followers);
}

template <class T>
static T at(const std::map<std::string, T>& map, const std::string& name, T rest) {
  auto found = map.find(name);
  return found == map.end() ? rest : found->second;
}

static float keyValue(const KeyPose& key, const Channel& c, const MotionSet::Followers& followers) {
  bool whole = c.part.empty();
  switch (c.kind) {
    case Channel::Kind::Turn: {
      float turn = at(key.turn, c.part, 0.0f);
      if (auto found = followers.find(c.part); found != followers.end())
        for (const auto& [leader, share] : found->second) turn += share * at(key.turn, leader, 0.0f);
      return -turn;
    }
    case Channel::Kind::MoveX:
      return kDrawnUnit * (whole ? key.root : at(key.move, c.part, Vec2{})).x;
    case Channel::Kind::MoveY:
      return -kDrawnUnit * (whole ? key.root : at(key.move, c.part, Vec2{})).y;
    case Channel::Kind::ScaleX:
      return (whole ? key.size : at(key.scale, c.part, Vec2{1, 1})).x;
    case Channel::Kind::ScaleY:
      return (whole ? key.size : at(key.scale, c.part, Vec2{1, 1})).y;
    case Channel::Kind::Fade:
      return at(key.fade, c.part, 1.0f);
  }
  return 0;
}

// The curve through the key poses never swings beyond them: feet stay on the ground.
void MotionSet::compile(Motion& motion, const Followers& followers) const {
  size_t count = motion.keys.size(), width = channels_.size();
  for (const KeyPose& key : motion.keys)
    for (const Channel& c : channels_) motion.values.push_back(keyValue(key, c, followers));
  motion.slopes.assign(count * width, 0);
  for (size_t key = 0; key < count; ++key) {
    if (!motion.loops && (key == 0 || key + 1 == count)) continue;
    size_t before = (key + count - 1) % count, after = (key + 1) % count;
    float in = motion.keys[before].ms / 1000, out = motion.keys[key].ms / 1000;
    if (in <= 0 || out <= 0) continue;
    for (size_t c = 0; c < width; ++c) {
      float value = motion.values[key * width + c];
      float a = (value - motion.values[before * width + c]) / in, b = (motion.values[after * width + c] - value) / out;
      if (a * b > 0) motion.slopes[key * width + c] = 2 * a * b / (a + b);
    }
  }
}

const Motion* MotionSet::Find(std::string_view name) const {
  auto found = std::ranges::find_if(motions_, [&](const Motion& m) { return m.name == name; });
  return found == motions_.end() ? nullptr : &*found;
}

void MotionSet::Sample(const Motion& motion, float time, std::vector<float>& values) const {
  size_t count = motion.keys.size(), width = channels_.size();
  values.resize(width);
  size_t key = static_cast<size_t>(motion.KeyAt(time));
  size_t next = key + 1 < count ? key + 1 : motion.loops ? 0 : key;
  const float *from = &motion.values[key * width], *to = &motion.values[next * width];
  float span = motion.keys[key].ms / 1000;
  if (next == key || span <= 0) {
    std::copy(from, from + width, values.begin());
    return;
  }
  const float *leaving = &motion.slopes[key * width], *arriving = &motion.slopes[next * width];
  float u = std::clamp((time - motion.starts[key]) / span, 0.0f, 1.0f), v = 1 - u;
  float a = v * v * (1 + 2 * u), b = u * u * (3 - 2 * u), c = u * v * v * span, d = -u * u * v * span;
  for (size_t i = 0; i < width; ++i) values[i] = a * from[i] + b * to[i] + c * leaving[i] + d * arriving[i];
}
