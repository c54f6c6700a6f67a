#include "engine/animation/animator.h"

#include <algorithm>

#include "engine/animation/animator_machine.h"
#include "engine/animation/figure.h"
#include "engine/animation/figure_data.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"

DESCRIBE(Animator, Component) {
  FIELDS(Machine, Speed)
  METHODS(SetTrigger, ResetTrigger, Restart)
  ORDER(20)  // after the game has set its parameters
}

static const std::string kNothing;

void Animator::created() { load(); }

// Whoever adds an animator may tell it things before its first frame.
void Animator::load() {
  if (loaded_ == Machine) return;
  loaded_ = Machine;
  machine_ = AnimatorMachine::Load(Machine);
  parameters_.assign(machine_ ? machine_->parameters.size() : 0, {});
}

void Animator::enabled() {
  figure_ = object().GetBelow<Figure>();
  last_ = object().Position().xy();
  state_ = nullptr;
  motion_ = nullptr;
  acting_ = false;
}

// --- parameters

int Animator::parameter(std::string_view name) const { return machine_ ? machine_->Parameter(name) : -1; }

void Animator::SetFloat(std::string_view name, float value) {
  load();
  int i = parameter(name);
  if (i >= 0) parameters_[static_cast<size_t>(i)].value = value;
}
void Animator::SetBool(std::string_view name, bool value) {
  load();
  int i = parameter(name);
  if (i < 0) return;
  Parameter& parameter = parameters_[static_cast<size_t>(i)];
  if (int gone = machine_->goneTriggers[static_cast<size_t>(i)]; gone >= 0 && value != (parameter.value != 0))
    parameters_[static_cast<size_t>(gone)].fired = !value;
  parameter.fired = value && (parameter.fired || parameter.value == 0);
  parameter.value = value;
}
void Animator::SetTrigger(std::string_view name) {
  load();
  int i = parameter(name);
  if (i >= 0) parameters_[static_cast<size_t>(i)].fired = true;
}
void Animator::ResetTrigger(std::string_view name) {
  int i = parameter(name);
  if (i >= 0) parameters_[static_cast<size_t>(i)].fired = false;
}
float Animator::GetFloat(std::string_view name) const {
  int i = parameter(name);
  return i < 0 ? 0 : parameters_[static_cast<size_t>(i)].value;
}

bool Animator::holds(const AnimatorTest& test) const {
  float value = parameters_[static_cast<size_t>(test.parameter)].value;
  switch (test.sign) {
    case AnimatorTest::Sign::Is:
      return value != 0;
    case AnimatorTest::Sign::IsNot:
      return value == 0;
    case AnimatorTest::Sign::Equal:
      return std::ranges::find(test.values, value) != test.values.end();
    case AnimatorTest::Sign::Above:
      return value > test.values[0];
    case AnimatorTest::Sign::Below:
      return value < test.values[0];
  }
  return false;
}
bool Animator::holdAll(const std::vector<AnimatorTest>& tests) const {
  return std::ranges::all_of(tests, [&](const AnimatorTest& test) { return holds(test); });
}
bool Animator::isStopped() const {
  return std::ranges::any_of(state_->stops, [&](const AnimatorTest& test) { return holds(test); });
}

// --- states

const Motion* Animator::findMotion(const std::string& name) const {
  if (machine_)
    if (const Motion* own = machine_->moves.Find(name)) return own;
  if (!figure_) return nullptr;
  return figure_->FindMotion(name == "seat" ? seat() : name);
}

// Whoever sits on something sits as it asks for.
const std::string& Animator::seat() const {
  if (mount_ == object().Parent()) return seat_;
  mount_ = object().Parent();
  seat_ = "sit";
  for (Ref<Object> up = mount_; up; up = up->Parent())
    for (const Ref<Figure>& mount : up->GetAllBelow<Figure>())
      if (std::string pose = mount->RiderPose(); mount != figure_ && !pose.empty()) {
        seat_ = pose;
        return seat_;
      }
  return seat_;
}

void Animator::frame() {
  load();
  if (!machine_) return;
  float seconds = Clock::FrameTime();
  measurePace(seconds);
  if (!takeTriggers() && !acting_) chooseState();
  advance(seconds * Speed);
  pose();
}

// The first state whose trigger has fired and whose tests hold begins an action.
bool Animator::takeTriggers() {
  for (const AnimatorState& state : machine_->states) {
    if (state.trigger < 0 || !parameters_[static_cast<size_t>(state.trigger)].fired || !holdAll(state.needs)) continue;
    const Motion* motion = findMotion(state.motion);
    if (!motion && !state.ends) continue;
    parameters_[static_cast<size_t>(state.trigger)].fired = false;
    if (state.yields && acting_) continue;
    if (state.ends) {
      leave(nullptr);
      acting_ = false;
      return false;
    }
    begin(&state, motion, true);
    return true;
  }
  return false;
}

// Otherwise the first state that needs no trigger and whose tests hold goes on.
void Animator::chooseState() {
  for (const AnimatorState& state : machine_->states) {
    if (state.trigger >= 0 || !holdAll(state.needs)) continue;
    const Motion* motion = findMotion(state.motion);
    if (!motion) continue;
    if (&state != state_ || motion != motion_) begin(&state, motion, false);
    return;
  }
}

void Animator::begin(const AnimatorState* state, const Motion* motion, bool acting) {
  if (!motion) return;
  leave(state);
  // From walking into running and back, the legs go on where they are.
  bool goesOn = !acting && motion_ && motion_->stride > 0 && motion->stride > 0 && motion_->length > 0;
  float phase = goesOn ? time_ / motion_->length : 0;
  state_ = state;
  motion_ = motion;
  acting_ = acting;
  ended_ = asked_ = false;
  time_ = phase * motion->length;
  rounds_ = 0;
  from_ = values_;
  blend_ = blendLeft_ = values_.empty() ? 0 : state ? state->blend : 0.1f;
}

// Whoever waits for the end of an action hears of it also when something else cuts it short, unless the next state will
// tell the same.
void Animator::leave(const AnimatorState* next) {
  if (!acting_ || ended_ || !state_) return;
  auto end = state_->calls.find("end");
  if (end == state_->calls.end()) return;
  bool toldLater = next && std::ranges::any_of(next->calls, [&](const auto& c) { return c.second == end->second; });
  if (!toldLater) call("end");
}

void Animator::Play(std::string_view name, float at) {
  load();
  const AnimatorState* state = machine_ ? machine_->Find(name) : nullptr;
  const Motion* motion = findMotion(state ? state->motion : std::string(name));
  if (!motion) return;
  begin(state, motion, true);
  asked_ = true;
  time_ = std::clamp(at, 0.0f, 1.0f) * motion->length;
}

void Animator::Restart() {
  acting_ = ended_ = false;
  time_ = 0;
  rounds_ = 0;
}

const std::string& Animator::State() const { return state_ ? state_->name : motion_ ? motion_->name : kNothing; }
const std::string& Animator::StateTag() const { return state_ ? state_->tag : kNothing; }
const std::string& Animator::ClipName() const { return motion_ ? motion_->name : kNothing; }
float Animator::StateTime() const {
  if (!motion_ || motion_->length <= 0) return time_;
  return static_cast<float>(rounds_) + (ended_ ? 0 : time_ / motion_->length);
}
bool Animator::IsInTransition() const { return acting_ && blendLeft_ > 0; }

// --- time

void Animator::measurePace(float seconds) {
  Vec2 at = object().Position().xy(), way = at - last_;
  last_ = at;
  if (seconds <= 0 || way.Length() > 2) return;         // it was put elsewhere
  pace_ += (std::abs(way.x) / seconds - pace_) * 0.2f;  // bodies move in steps of their own
  rise_ += (way.y / seconds - rise_) * 0.35f;
  SetFloat("Pace", pace_);
  SetFloat("Rise", rise_);
}

// Feet that walk stay where they touch the ground: the faster the way, the faster the steps.
float Animator::rate() const {
  float rate = state_ ? state_->speed : 1;
  if (motion_->stride <= 0 || motion_->length <= 0) return rate;
  float size = std::abs(object().WorldScale().x), natural = motion_->stride * size / motion_->length;
  return natural > 0 ? rate * std::clamp(pace_ / natural, 0.5f, 2.5f) : rate;
}

void Animator::advance(float seconds) {
  if (!motion_) return;
  blendLeft_ = std::max(0.0f, blendLeft_ - seconds);
  if (ended_) return;
  const Motion* playing = motion_;
  float before = time_, length = motion_->length;
  time_ += seconds * rate();
  bool isHeld = length <= 0;
  if (!isHeld) callMarks(before, std::min(time_, length));
  if (motion_ != playing) return;  // a call has begun another
  if (isHeld ? acting_ && state_ && !asked_ && time_ >= state_->lasts : time_ >= length) endRound();
  if (acting_ && motion_ == playing && state_ && isStopped()) {
    leave(nullptr);
    acting_ = false;
  }
}

void Animator::endRound() {
  ++rounds_;
  bool goesOn = motion_->loops && (!acting_ || asked_ || (state_ && (state_->stays || rounds_ < state_->rounds)));
  if (goesOn) {
    time_ = std::fmod(time_, motion_->length);
    callMarks(-1, time_);
    return;
  }
  if (motion_->length > 0) time_ = motion_->length;
  ended_ = true;
  if (!acting_ || !state_) {
    acting_ = false;
    return;
  }
  if (state_->stays) return;
  const AnimatorState* ending = state_;
  call("end");
  if (state_ != ending || !ended_) return;  // the call has begun something else
  const AnimatorState* next = ending->next.empty() ? nullptr : machine_->Find(ending->next);
  acting_ = false;
  if (next) begin(next, findMotion(next->motion), true);
}

void Animator::callMarks(float from, float to) {
  if (!state_ || state_->calls.empty()) return;
  const Motion* playing = motion_;
  for (size_t i = 0; i < playing->keys.size() && motion_ == playing; ++i)
    if (float at = playing->starts[i];
        !playing->keys[i].mark.empty() && at <= to && (at > from || (from == 0 && at == 0)))
      call(playing->keys[i].mark);
}

void Animator::call(const std::string& mark) {
  if (!state_) return;
  auto found = state_->calls.find(mark);
  if (found != state_->calls.end()) object().Send(found->second);
}

// --- the pose

void Animator::pose() {
  if (!motion_) return;
  bool isOwn = machine_->moves.Find(motion_->name) == motion_;
  if (!isOwn && (!figure_ || !figure_->Body() || !figure_->IsNearView())) return;
  const MotionSet& moves = isOwn ? machine_->moves : figure_->Body()->moves;
  moves.Sample(*motion_, time_, values_);
  if (blendLeft_ > 0 && from_.size() == values_.size()) {
    float t = 1 - blendLeft_ / blend_, share = t * t * (3 - 2 * t);
    for (size_t i = 0; i < values_.size(); ++i) values_[i] = from_[i] + (values_[i] - from_[i]) * share;
  }
  if (isOwn)
    moveJoints();
  else
    figure_->Pose(*motion_, time_, values_);
}

// Things without a figure: a badge that pops up, a wall that rises.
void Animator::findJoints() {
  for (const Channel& channel : machine_->moves.Channels()) {
    Joint& joint = joints_.emplace_back();
    joint.object = channel.part.empty() ? Ref<Object>(object()) : object().Child(channel.part);
    if (!joint.object) continue;
    joint.at = joint.object->LocalPosition();
    if (Ref<UiRect> rect = joint.object->Get<UiRect>()) joint.at = rect->At;
    joint.scale = joint.object->Scale();
    joint.turn = joint.object->LocalRotation();
  }
}

void Animator::moveJoints() {
  const std::vector<Channel>& channels = machine_->moves.Channels();
  if (joints_.size() != channels.size()) findJoints();
  for (size_t i = 0; i < channels.size(); ++i) {
    const Joint& joint = joints_[i];
    if (!joint.object) continue;
    Object& part = *joint.object;
    Ref<UiRect> rect = part.Get<UiRect>();
    Vec3 at = rect ? Vec3(rect->At) : part.LocalPosition(), scale = part.Scale();
    float unit = rect ? 100 : 1;  // lengths of the interface are pixels, as those of the file are
    switch (channels[i].kind) {
      case Channel::Kind::Turn:
        part.SetLocalRotation(joint.turn + values_[i]);
        continue;
      case Channel::Kind::MoveX:
        at.x = joint.at.x + unit * values_[i];
        break;
      case Channel::Kind::MoveY:
        at.y = joint.at.y + unit * values_[i];
        break;
      case Channel::Kind::ScaleX:
        scale.x = joint.scale.x * values_[i];
        break;
      case Channel::Kind::ScaleY:
        scale.y = joint.scale.y * values_[i];
        break;
      case Channel::Kind::Fade:
        if (Ref<UiGroup> group = part.Get<UiGroup>()) group->Alpha = values_[i];
        if (Ref<Sprite> sprite = part.Get<Sprite>()) sprite->Tint.a = values_[i];
        continue;
    }
    if (channels[i].kind >= Channel::Kind::ScaleX)
      part.SetScale(scale);
    else if (rect)
      rect->At = at.xy();
    else
      part.SetLocalPosition(at);
  }
  changePictures();
}

void Animator::changePictures() {
  for (const auto& [name, path] : motion_->keys[static_cast<size_t>(motion_->KeyAt(time_))].picture) {
    Ref<Object> part = name.empty() ? Ref<Object>(object()) : object().Child(name);
    if (!part) continue;
    if (Ref<Sprite> sprite = part->Get<Sprite>()) sprite->Image = Picture::Load(path);
    if (Ref<Image> image = part->Get<Image>()) image->Shown = Picture::Load(path);
  }
}
