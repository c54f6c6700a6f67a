#include "world/placed/state_text.h"

#include <algorithm>

#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/time/clock.h"

namespace {
constexpr int32_t kLargestValue = 1'000'000'000;
constexpr int64_t kLatestSecond = int64_t{1} << 40;
}  // namespace

StateText::StateText(std::string_view text, char separator) {
  if (!text.empty()) fields_ = Texts::Split(text, separator);
}

void StateText::Read(size_t field, float& value) const {
  if (field < Size()) value = std::clamp<float>(Numbers::FloatOr0(fields_[field]), -kLargestValue, kLargestValue);
}
void StateText::Read(size_t field, int32_t& value) const {
  if (field < Size()) value = std::clamp(Numbers::IntOr0(fields_[field]), -kLargestValue, kLargestValue);
}
void StateText::Read(size_t field, int64_t& seconds) const {
  if (field < Size()) seconds = std::clamp(Numbers::Int64Or0(fields_[field]), int64_t{0}, kLatestSecond);
}

int64_t StateText::SecondsSince(size_t field) const {
  int64_t then = GameNow();
  Read(field, then);
  return std::clamp(GameNow() - then, int64_t{0}, kLatestSecond);
}

int64_t GameNow() { return Quorvel.timer ? Quorvel.timer->GameTime : 0; }

bool SecondTick::IsDue() {
  if (Clock::SceneTime() <= last_ + 1) return false;
  last_ = Clock::SceneTime();
  return true;
}
