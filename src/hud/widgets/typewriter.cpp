#include "hud/widgets/typewriter.h"

#include "engine/base/texts.h"
#include "engine/ui/graphics.h"

void Typewriter::Begin(Label& label, std::string_view text) {
  label.SetText(text);
  label.VisibleCharacters = text.empty() ? -1 : 0;
  waited_ = 0;
}

bool Typewriter::IsDone(const Label& label) { return label.VisibleCharacters < 0; }

bool Typewriter::Step(Label& label, float seconds, float perLetter) {
  if (IsDone(label)) return false;
  waited_ += seconds;
  if (waited_ < perLetter) return false;
  waited_ = 0;
  const size_t letters = Texts::Length(label.Rich ? Texts::WithoutTags(label.Text) : label.Text);
  if (++label.VisibleCharacters >= static_cast<int>(letters)) label.VisibleCharacters = -1;
  return true;
}
