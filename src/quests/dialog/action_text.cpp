#include "quests/dialog/action_text.h"

#include "engine/base/numbers.h"
#include "engine/base/texts.h"

static std::optional<ActionText> withNumber(std::string_view text, char separator) {
  const std::vector<std::string> parts = Texts::Split(text, separator);
  if (parts.size() < 2) return {};
  return ActionText{parts[0], Numbers::IntOr0(parts[1])};
}

ActionText ActionText::OfAnswer(std::string_view text) {
  if (std::optional<ActionText> numbered = withNumber(text, '_')) return *numbered;
  const std::vector<std::string> parts = Texts::Split(text, '^');
  return parts.size() < 2 ? ActionText{std::string(text), {}} : ActionText{parts[0], parts[1]};
}

ActionText ActionText::OfReward(std::string_view text) {
  return withNumber(text, '#').value_or(ActionText{std::string(text), {}});
}

std::optional<ActionText> ActionText::OfCall(std::string_view text) {
  const std::vector<std::string> parts = Texts::Split(text, ',');
  if (parts.size() < 2) return {};
  if (const std::optional<int32_t> whole = Numbers::ParseInt(parts[1])) return ActionText{parts[0], *whole};
  if (const std::optional<float> number = Numbers::ParseFloat(parts[1])) return ActionText{parts[0], *number};
  return ActionText{parts[0], parts[1]};
}
